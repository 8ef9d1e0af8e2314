import { type CSSProperties, useLayoutEffect, useRef } from 'react';
import { Scrim } from '../stack/scrim.tsx';
import { useMotion } from '../stack/use_motion.ts';
import { usePlace } from '../stack/use_page.ts';
import { type Insets, type Point, type PopoverDirection, placePopover } from './place_popover.ts';
import css from './popover.module.css';

interface PopoverLayerProps {
  target: () => Element | null;
  direction: PopoverDirection;
  offset: Point;
  windowPadding: Insets;
  surface: CSSProperties | undefined;
  label: string | undefined;
  onTapOutside: (tap: Point) => void;
  /** Where the popover's owner draws the content. */
  onSlot: (slot: HTMLElement | null) => void;
}

export function PopoverLayer({
  target,
  direction,
  offset,
  windowPadding,
  surface,
  label,
  onTapOutside,
  onSlot,
}: PopoverLayerProps) {
  const popup = useRef<HTMLDivElement>(null);
  const { phase } = usePlace();
  useMotion(popup);

  useLayoutEffect(() => {
    const element = popup.current!;
    const place = () => {
      const window = element.offsetParent?.getBoundingClientRect();
      const box = target()?.getBoundingClientRect();
      if (!window || !box) return;
      const { x, y } = placePopover(
        direction,
        {
          x: box.left - window.left + offset.x,
          y: box.top - window.top + offset.y,
          width: box.width,
          height: box.height,
        },
        { width: element.offsetWidth, height: element.offsetHeight },
        window,
        windowPadding,
      );
      element.style.translate = `${Math.round(x)}px ${Math.round(y)}px`;
    };
    place();
    const sizes = new ResizeObserver(place);
    sizes.observe(element);
    if (element.offsetParent) sizes.observe(element.offsetParent);
    return () => sizes.disconnect();
  }, [target, direction, offset, windowPadding]);

  return (
    <>
      <Scrim color="transparent" onTap={onTapOutside} />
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
        aria-modal="true"
        aria-label={label}
      >
        <div ref={onSlot} className={css.surface} style={surface} />
      </div>
    </>
  );
}
