import type { Modifier } from '@dnd-kit/core';
import { isReversed } from '../elements/is_reversed.ts';

/** From the middle of the finger to the copy. */
const besideFinger = 12;
/** From the copy to the edge of the screen, at least. */
const toEdge = 8;

/**
 * Hangs a small copy of what is dragged beside the finger, wherever it was taken. The keyboard has no finger:
 * there the copy stands at the end of its row, whose start stays in sight.
 */
export const hangBesideFinger: Modifier = ({
  activatorEvent,
  activeNodeRect: row,
  draggingNodeRect: copy,
  transform,
  windowRect,
}) => {
  if (!activatorEvent || !row || !copy) return transform;
  const start = pointOf(activatorEvent);
  if (!start) return { ...transform, x: transform.x + (isReversed() ? 0 : row.width - copy.width) };
  const [x, y] = [start.clientX + transform.x, start.clientY + transform.y];
  const wanted = isReversed() ? x - besideFinger - copy.width : x + besideFinger;
  const furthest = (windowRect?.width ?? window.innerWidth) - toEdge - copy.width;
  const left = Math.max(toEdge, Math.min(wanted, furthest));
  return { ...transform, x: left - copy.left, y: y - copy.height / 2 - copy.top };
};

function pointOf(event: Event): { clientX: number; clientY: number } | undefined {
  if (event instanceof MouseEvent) return event;
  return 'touches' in event ? (event as TouchEvent).touches[0] : undefined;
}
