/*
 * Lets the arrow keys carry a lifted item from place to place. The getter gathers the boxes of
 * places of the item's own kind, `findNeighbor` picks the nearest one ahead by its middle, and the
 * getter turns that into a new corner for the item.
 */
import type { KeyboardCoordinateGetter } from '@dnd-kit/core';

interface Box {
  readonly left: number;
  readonly top: number;
  readonly width: number;
  readonly height: number;
}

const middle = ({ left, top, width, height }: Box) => ({ x: left + width / 2, y: top + height / 2 });

const steps: Record<string, readonly [x: number, y: number]> = {
  ArrowUp: [0, -1],
  ArrowDown: [0, 1],
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
};

/** The place that lies next in the arrow's direction; what lies aside counts as twice as far. */
export function findNeighbor(from: Box, places: readonly Box[], key: string): Box | undefined {
  const step = steps[key];
  if (!step) return undefined;
  const start = middle(from);
  const away = (place: Box) => {
    const { x, y } = middle(place);
    const [across, down] = [x - start.x, y - start.y];
    const ahead = across * step[0] + down * step[1];
    const aside = Math.abs(across * step[1]) + Math.abs(down * step[0]);
    // 100 ahead and 30 aside counts as 160, so a place 150 straight ahead wins. Up to one pixel
    // ahead doesn't count, which rules out the place it lies on.
    return ahead > 1 ? ahead + 2 * aside : Infinity;
  };
  // Strictly less: `Infinity` is never picked, and of equals the earlier stays.
  const nearest = places.reduce<Box | undefined>(
    (best, place) => (away(place) < (best ? away(best) : Infinity) ? place : best),
    undefined,
  );
  return nearest;
}

/** Moves what the keyboard has lifted to the next place where it may go. */
export const stepToNeighbor: KeyboardCoordinateGetter = (event, { context }) => {
  const { active, collisionRect, droppableContainers, droppableRects } = context;
  // Other keys leave here, before their default is prevented.
  if (!active || !collisionRect || !steps[event.code]) return undefined;
  event.preventDefault();
  const kind = active.data.current?.kind;
  // A place without `isStep` counts as a step; one not measured yet drops out.
  const places = droppableContainers
    .getEnabled()
    .filter(({ data }) => data.current?.kind === kind && data.current?.isStep !== false)
    .flatMap(({ id }) => droppableRects.get(id) ?? []);
  const next = findNeighbor(collisionRect, places, event.code);
  if (!next) return undefined;
  // Middle on middle: for a middle at 300, an item 100 wide gets x 250.
  const { x, y } = middle(next);
  return { x: x - collisionRect.width / 2, y: y - collisionRect.height / 2 };
};
