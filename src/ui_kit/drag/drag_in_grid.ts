import { type KeyboardCoordinateGetter, useDraggable, useDroppable } from '@dnd-kit/core';
import { type ReactNode, useMemo } from 'react';
import { isReversed } from '../elements/is_reversed.ts';
import type { DragData, DropRules, DropTargetData } from './drop_area.tsx';
import { useDropZone } from './use_drop_zone.ts';

const arrows: Record<string, { across?: number; down?: number }> = {
  ArrowLeft: { across: -1 },
  ArrowRight: { across: 1 },
  ArrowUp: { down: -1 },
  ArrowDown: { down: 1 },
};

/** The arrow keys go from place to place, at the end of a line on to the next, and hold the thing over its middle. */
const stepToPlace: KeyboardCoordinateGetter = (event, { context }) => {
  const { collisionRect, over, droppableContainers, droppableRects } = context;
  const arrow = arrows[event.code];
  if (!arrow || !over || !collisionRect) return undefined;
  event.preventDefault();
  const side = isReversed() ? -1 : 1;
  const places = droppableContainers
    .getEnabled()
    .flatMap(({ id }) => droppableRects.get(id) ?? [])
    .sort((a, b) => a.top - b.top || (a.left - b.left) * side);
  const columns = places.filter(({ top }) => top === places[0]!.top).length;
  const at = places.findIndex(({ top, left }) => top === over.rect.top && left === over.rect.left);
  const next = places[at + (arrow.across ?? 0) * side + (arrow.down ?? 0) * columns];
  if (!next) return undefined;
  return {
    x: next.left + (next.width - collisionRect.width) / 2,
    y: next.top + (next.height - collisionRect.height) / 2,
  };
};

/** For a `DropArea` that is a grid: its places take things as a whole, and what is lifted stays as it was taken. */
export const gridRules: DropRules = {
  zoneAt: () => 'inside',
  stepWithKeys: stepToPlace,
  modifiers: [],
  describe: (_, place) => place,
};

interface DragOptions<Value> {
  id: string;
  value: Value;
  /** What a screen reader calls it. */
  name: string;
  /** What follows the pointer. */
  feedback: () => ReactNode;
}

/** What a button needs to be dragged in a `DropArea` that is a grid. A press or Enter still does what it does. */
export function useDragInGrid<Value>({ id, ...thing }: DragOptions<Value>) {
  const data: DragData = thing;
  const { attributes, listeners, setNodeRef, setActivatorNodeRef } = useDraggable({ id, data: { ...data } });
  const howTo = attributes['aria-describedby'];
  return useMemo(() => {
    const ref = (button: HTMLButtonElement | null) => {
      setNodeRef(button);
      setActivatorNodeRef(button);
    };
    return { ref, 'aria-describedby': howTo, ...listeners };
  }, [howTo, listeners, setNodeRef, setActivatorNodeRef]);
}

interface PlaceOptions<Value> {
  id: string;
  name: string;
  /** A place that is out of sight takes nothing. */
  disabled: boolean;
  onDropped: (dragged: Value) => void;
}

/** Makes an element a place of the grid. `isOver` says whether what is dragged would land there. */
export function useGridPlace<Value>({ id, name, disabled, onDropped }: PlaceOptions<Value>) {
  const data: DropTargetData = { value: undefined, name, accepts: () => true, onDropped };
  const { setNodeRef } = useDroppable({ id, disabled, data: { ...data } });
  return { ref: setNodeRef, isOver: useDropZone(id) !== undefined };
}
