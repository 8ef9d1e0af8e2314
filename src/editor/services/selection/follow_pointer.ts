import type { Point } from '../geometry/editor_geometry.ts';

interface Following {
  readonly moved: (point: Point, isDragged: boolean) => void;
  /** The finger or button is up; or the page has taken the gesture to scroll by it, and nothing was meant. */
  readonly ended: (isTaken: boolean) => void;
  /** Scrolls a step when something is dragged to the screen's edge, and says whether it did. */
  readonly scrollAtEdge: (point: Point) => boolean;
  /** Captures the pointer only once it is dragged, or has left this button, so that a click still gets through. */
  readonly leavesClicks?: boolean | Element;
}

/** A hand on a mouse is never quite still. */
const stillWithin = 3;

/**
 * Follows a pointer that has just gone down until it is lifted. At the edge of the screen the text comes
 * along. The element that takes the pointer must outlast the gesture: what is dragged may go meanwhile.
 */
export function followPointer(
  { pointerId, clientX, clientY }: PointerEvent,
  element: Element,
  { moved, ended, scrollAtEdge, leavesClicks = false }: Following,
): void {
  const following = new AbortController();
  let point = { x: clientX, y: clientY };
  let isDragged = false;
  const listen = (name: 'pointermove' | 'pointerup' | 'pointercancel', hear: (event: PointerEvent) => void) =>
    window.addEventListener(name, (event) => event.pointerId === pointerId && hear(event), {
      capture: true,
      signal: following.signal,
    });
  const end = (isTaken: boolean) => {
    cancelAnimationFrame(frame);
    following.abort();
    ended(isTaken);
  };
  let frame = requestAnimationFrame(function scroll() {
    if (!element.isConnected) return end(true);
    if (isDragged && scrollAtEdge(point)) moved(point, isDragged);
    frame = requestAnimationFrame(scroll);
  });
  if (!leavesClicks) element.setPointerCapture(pointerId);
  listen('pointermove', (event) => {
    point = { x: event.clientX, y: event.clientY };
    isDragged ||=
      leavesClicks instanceof Element
        ? !isWithin(leavesClicks.getBoundingClientRect(), point)
        : Math.hypot(point.x - clientX, point.y - clientY) > stillWithin;
    if (isDragged) element.setPointerCapture(pointerId);
    moved(point, isDragged);
  });
  listen('pointerup', () => end(false));
  listen('pointercancel', () => end(true));
}

const isWithin = ({ left, right, top, bottom }: DOMRect, { x, y }: Point): boolean =>
  left <= x && x < right && top <= y && y < bottom;
