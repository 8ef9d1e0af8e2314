import type { Point } from '../geometry/editor_geometry.ts';

interface Following {
  readonly moved: (point: Point) => void;
  /** The finger or button is up, or the system has taken the gesture away. */
  readonly ended: () => void;
  /** Scrolls a step when the point is at the screen's edge, and says whether it did. */
  readonly scrollAtEdge: (point: Point) => boolean;
}

/** Follows a pointer that has just gone down until it is lifted. At the edge of the screen the text comes along. */
export function followPointer(
  { pointerId, clientX, clientY }: PointerEvent,
  element: HTMLElement,
  { moved, ended, scrollAtEdge }: Following,
): void {
  let point = { x: clientX, y: clientY };
  const move = (event: PointerEvent) => {
    if (event.pointerId !== pointerId) return;
    point = { x: event.clientX, y: event.clientY };
    moved(point);
  };
  let frame = requestAnimationFrame(function scroll() {
    if (scrollAtEdge(point)) moved(point);
    frame = requestAnimationFrame(scroll);
  });
  const end = (event: PointerEvent) => {
    if (event.pointerId !== pointerId) return;
    cancelAnimationFrame(frame);
    element.removeEventListener('pointermove', move);
    element.removeEventListener('lostpointercapture', end);
    ended();
  };
  element.setPointerCapture(pointerId);
  element.addEventListener('pointermove', move);
  element.addEventListener('lostpointercapture', end);
}
