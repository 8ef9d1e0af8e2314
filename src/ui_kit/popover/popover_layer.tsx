import { type ReactNode, type RefObject, useLayoutEffect, useRef } from 'react';
import { Scrim } from '../stack/scrim.tsx';
import { useMotion } from '../stack/use_motion.ts';
import { usePlace } from '../stack/use_page.ts';
import type { PopoverLook, PopoverTarget } from './open_popover.tsx';
import { type Insets, type Point, placePopover } from './place_popover.ts';
import css from './popover.module.css';

interface PopoverLayerProps extends PopoverLook {
  readonly target: () => PopoverTarget | null;
  readonly surfaceRef: RefObject<HTMLDivElement | null>;
  readonly onTapOutside: (tap: Point) => void;
  /** Set when the page beneath can still be pressed. */
  readonly onPressBeneath: (() => void) | undefined;
  readonly children: ReactNode;
}

const usualPadding: Insets = { left: 8, top: 8, right: 8, bottom: 8 };
const inPlace: Point = { x: 0, y: 0 };

export function PopoverLayer({
  target,
  direction = 'bottomWithLeftAligned',
  offset = inPlace,
  windowPadding = usualPadding,
  surface,
  label,
  surfaceRef,
  onTapOutside,
  onPressBeneath,
  children,
}: PopoverLayerProps) {
  const popup = useRef<HTMLDivElement>(null);
  const { phase, isOnTop } = usePlace();
  const isInReach = onPressBeneath !== undefined;
  useMotion(popup);

  useLayoutEffect(() => {
    const element = popup.current!;
    let box: DOMRect | undefined;
    let height = 0;
    const place = () => {
      const window = element.offsetParent?.getBoundingClientRect();
      // Beside a target that has gone it stays, as far as the window reaches.
      box = target()?.getBoundingClientRect() ?? box;
      if (!window || !box) return;
      // Where one reads from the right, all is placed as in a mirror.
      const isMirrored = getComputedStyle(element).direction === 'rtl';
      const left = isMirrored ? window.right - box.right : box.left - window.left;
      const top = box.top - window.top;
      // The field that somebody writes in stays where it is when the list below it gets shorter.
      const isWritten = element.querySelector(':read-write') !== null;
      const highest = window.height - windowPadding.top - windowPadding.bottom;
      height = Math.min(highest, Math.max(isWritten ? height : 0, element.offsetHeight));
      const { x, y } = placePopover(
        direction,
        { x: left, y: top, width: box.width, height: box.height },
        offset,
        { width: element.offsetWidth, height },
        window,
        windowPadding,
      );
      // Otherwise it would leave a gap above its target.
      element.style.minBlockSize = isWritten && y < top ? `${height}px` : '';
      const across = isMirrored ? window.width - element.offsetWidth - x : x;
      element.style.translate = `${Math.round(across)}px ${Math.round(y)}px`;
    };
    place();
    const sizes = new ResizeObserver(place);
    sizes.observe(element);
    if (element.offsetParent) sizes.observe(element.offsetParent);
    // Then the page beneath can be scrolled, too.
    if (isInReach) document.addEventListener('scroll', place, { capture: true, passive: true });
    return () => {
      sizes.disconnect();
      document.removeEventListener('scroll', place, { capture: true });
    };
  }, [target, direction, offset, windowPadding, isInReach]);

  // A layout effect, so that it ends before something that opens on top takes the focus.
  useLayoutEffect(() => {
    if (!onPressBeneath || !isOnTop) return;
    // Keys lead on into the page, too.
    const focused = ({ target }: FocusEvent) =>
      !popup.current!.contains(target as Element) && onPressBeneath();
    document.addEventListener('focusin', focused);
    return () => document.removeEventListener('focusin', focused);
  }, [onPressBeneath, isOnTop]);

  return (
    <>
      {!isInReach && <Scrim color="transparent" onTap={onTapOutside} />}
      <div
        ref={popup}
        className={css.popup}
        data-phase={phase}
        style={{
          maxInlineSize: `calc(100% - ${windowPadding.left + windowPadding.right}px)`,
          maxBlockSize: `calc(100% - ${windowPadding.top + windowPadding.bottom}px)`,
        }}
        role="dialog"
        tabIndex={-1}
        aria-modal={!isInReach || undefined}
        aria-label={label}
      >
        <div ref={surfaceRef} className={css.surface} style={surface}>
          {children}
        </div>
      </div>
    </>
  );
}
