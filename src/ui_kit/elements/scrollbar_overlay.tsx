/*
 * Lays a slim draggable bar over a natively scrolling element. Scroll events and size changes are
 * measured into one state, from which the bar's length and place are worked out at each render.
 * Dragging the bar takes the opposite way: it only sets the element's scroll position, and the
 * scroll event that follows brings the state and the bar up to date. Distances are kept positive
 * in both reading directions, so the sign is turned only where the element is read or written.
 */
import {
  type PointerEvent,
  type ReactNode,
  type Ref,
  useEffect,
  useImperativeHandle,
  useRef,
  useState,
} from 'react';
import { classes } from './classes.ts';
import css from './scrollbar_overlay.module.css';
import { type ScrollState, scrolledByThumb, thumbOf } from './scrollbar_thumb.ts';

interface ScrollbarOverlayProps {
  axis: 'horizontal' | 'vertical';
  children: ReactNode;
  className?: string;
  /** The scrolling element itself, to read or set how far it is scrolled. */
  ref?: Ref<HTMLDivElement>;
}

const thickness = 6;
const idleTime = 2000;

/** Scrolls its content, with a slim bar over it that goes two seconds after the scrolling stops. */
export function ScrollbarOverlay({ axis, children, className, ref }: ScrollbarOverlayProps) {
  const scroller = useRef<HTMLDivElement>(null);
  // With zeros the thumb is null, so no bar is drawn until the resize observer has reported for
  // the first time.
  const [state, setState] = useState<ScrollState>({ viewportExtent: 0, maxExtent: 0, pixels: 0 });
  const [isIdle, setIdle] = useState(false);
  const isHorizontal = axis === 'horizontal';
  useImperativeHandle(ref, () => scroller.current!);

  useEffect(() => {
    const element = scroller.current!;
    let hiding: ReturnType<typeof setTimeout> | undefined;
    const measure = () => {
      const viewportExtent = isHorizontal ? element.clientWidth : element.clientHeight;
      const contentExtent = isHorizontal ? element.scrollWidth : element.scrollHeight;
      // In right-to-left text scrollLeft runs from 0 down to negative values.
      const pixels = Math.abs(isHorizontal ? element.scrollLeft : element.scrollTop);
      setState({ viewportExtent, maxExtent: contentExtent - viewportExtent, pixels });
    };
    const scrolled = () => {
      measure();
      setIdle(false);
      // Each scroll event starts the wait afresh, so the bar goes idle only 2000 ms after the last
      // one.
      clearTimeout(hiding);
      hiding = setTimeout(() => setIdle(true), idleTime);
    };
    const sizes = new ResizeObserver(measure);
    sizes.observe(element);
    for (const child of element.children) sizes.observe(child);
    element.addEventListener('scroll', scrolled, { passive: true });
    return () => {
      clearTimeout(hiding);
      sizes.disconnect();
      element.removeEventListener('scroll', scrolled);
    };
  }, [isHorizontal]);

  const drag = (event: PointerEvent<HTMLElement>) => {
    // The press on the thumb captures the pointer; a mouse that merely passes over it moves
    // nothing.
    if (!event.currentTarget.hasPointerCapture(event.pointerId)) return;
    const element = scroller.current!;
    // Read anew: several moves may come before the next drawing.
    const pixels = Math.abs(isHorizontal ? element.scrollLeft : element.scrollTop);
    const isTurned = isHorizontal && getComputedStyle(element).direction === 'rtl';
    // In right-to-left text a move of 10 to the left has movementX -10 and becomes +10, further
    // into the content; the result is negated again when it is written.
    const delta = isHorizontal ? event.movementX * (isTurned ? -1 : 1) : event.movementY;
    const next = scrolledByThumb({ ...state, pixels }, delta);
    if (isHorizontal) element.scrollLeft = isTurned ? -next : next;
    else element.scrollTop = next;
  };

  const thumb = thumbOf(state);
  return (
    <div className={classes(css.overlay, className)}>
      <div ref={scroller} className={classes(css.scroller, css[axis])}>
        {children}
      </div>
      {thumb && (
        <div
          aria-hidden
          className={classes(css.thumb, isIdle && css.idle)}
          style={
            isHorizontal
              ? {
                  insetBlockEnd: 0,
                  insetInlineStart: thumb.start,
                  inlineSize: thumb.length,
                  blockSize: thickness,
                }
              : {
                  insetInlineEnd: 0,
                  insetBlockStart: thumb.start,
                  blockSize: thumb.length,
                  inlineSize: thickness,
                }
          }
          onPointerDown={(event) => event.currentTarget.setPointerCapture(event.pointerId)}
          onPointerMove={drag}
        />
      )}
    </div>
  );
}
