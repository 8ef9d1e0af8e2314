export interface ScrollState {
  /** How much of the content shows at once. */
  viewportExtent: number;
  /** How far it can be scrolled. */
  maxExtent: number;
  /** How far it is. */
  pixels: number;
}

const shortestThumb = 60;

/** Where the thumb lies in its track, or null when everything shows without scrolling. */
export function thumbOf({ viewportExtent, maxExtent, pixels }: ScrollState) {
  if (maxExtent <= 0 || viewportExtent <= 0) return null;
  const share = viewportExtent / (maxExtent + viewportExtent);
  const length = Math.min(viewportExtent, Math.max(shortestThumb, viewportExtent * share));
  const fraction = Math.max(0, Math.min(1, pixels / maxExtent));
  return { length, start: fraction * (viewportExtent - length) };
}

/** Where the content is after the thumb has been dragged by `delta`. */
export function scrolledByThumb({ viewportExtent, maxExtent, pixels }: ScrollState, delta: number): number {
  const moved = pixels + ((maxExtent + viewportExtent) / viewportExtent) * delta;
  return Math.max(0, Math.min(maxExtent, moved));
}
