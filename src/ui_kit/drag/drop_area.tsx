import {
  type Announcements,
  type CollisionDetection,
  closestCenter,
  DndContext,
  type DragMoveEvent,
  type KeyboardCoordinateGetter,
  type Modifier,
  pointerWithin,
} from '@dnd-kit/core';
import { createContext, type ReactNode, useMemo, useRef, useState } from 'react';
import { giveHaptic } from '~/platform/haptics.ts';
import { t } from '../translations/index.ts';
import { hangBesideFinger } from './beside_finger.ts';
import { useDragSensors } from './drag_sensors.ts';
import { type DropZone, dropZoneAt } from './drop_zone.ts';
import { useEdgeScrolling } from './edge_scrolling.ts';
import { Lifted } from './lifted.tsx';

/** What a thing tells the area that can be dragged; the functions are those of its latest drawing. */
export interface DragData {
  readonly value: unknown;
  readonly name: string;
  readonly feedback?: () => ReactNode;
  readonly onDragging?: ((isDragging: boolean) => void) | undefined;
}

/** The same of what takes others. A row of a tree is both. */
export interface DropTargetData extends DragData {
  readonly hasBefore?: boolean;
  /** Stands for all the room below the rows. */
  readonly isEnd?: boolean;
  readonly accepts: (dragged: never, zone: DropZone) => boolean;
  readonly onDropped: (dragged: never, zone: DropZone) => void;
}

interface Hover {
  readonly id: string;
  readonly zone: DropZone;
}

/** Tells each row when a dragged one would land on it, and no other row. */
class HoverStore {
  #hover: Hover | undefined;
  readonly #listeners = new Set<() => void>();

  get hover(): Hover | undefined {
    return this.#hover;
  }

  set(hover: Hover | undefined): void {
    if (hover?.id === this.#hover?.id && hover?.zone === this.#hover?.zone) return;
    this.#hover = hover;
    if (hover) giveHaptic('impact');
    for (const listener of [...this.#listeners]) listener();
  }

  readonly subscribe = (listener: () => void): (() => void) => {
    this.#listeners.add(listener);
    return () => this.#listeners.delete(listener);
  };
}

export const HoverContext = createContext(new HoverStore());

const dataOf = (thing: { data: { current?: object } } | null | undefined) =>
  thing?.data.current as DropTargetData | undefined;

/** How things land on each other. */
export interface DropRules {
  /** Where on a target, when the upper edge of what is lifted lies so far below the target's. */
  readonly zoneAt: (offset: number, height: number, target: DropTargetData) => DropZone;
  readonly stepWithKeys: KeyboardCoordinateGetter;
  /** Where what is lifted stands beside the finger. */
  readonly modifiers: Modifier[];
  /** What a screen reader says of a place. */
  readonly describe: (zone: DropZone, target: string) => string;
}

interface DropAreaProps {
  /** Those of a tree, unless others are given. */
  rules?: DropRules;
  children: ReactNode;
}

/** Holds things that can be dragged onto each other, such as the rows of a tree: before, into and behind one. */
export function DropArea({ rules = treeRules, children }: DropAreaProps) {
  const [store] = useState(() => new HoverStore());
  const [lifted, setLifted] = useState<ReactNode>(null);
  const [hasLanded, setHasLanded] = useState(false);
  // New ones each time would draw everything again that can be dragged.
  const { current: sensors } = useRef(useDragSensors(rules.stepWithKeys));
  const autoScroll = useEdgeScrolling();
  const announcements = useMemo(() => announce(store, rules.describe), [store, rules]);

  const follow = ({ active, over }: DragMoveEvent) => {
    const target = dataOf(over);
    const top = active.rect.current.translated?.top;
    if (!over || !target || top === undefined) {
      store.set(undefined);
      return;
    }
    const id = String(over.id);
    const zone = rules.zoneAt(top - over.rect.top, over.rect.height, target);
    if (over.id !== active.id && target.accepts(dataOf(active)!.value as never, zone))
      store.set({ id, zone });
    // A place that is refused leaves the one that the same row already shows.
    else if (store.hover?.id !== id) store.set(undefined);
  };
  const end = (event: DragMoveEvent | { active: DragMoveEvent['active'] }) => {
    dataOf(event.active)?.onDragging?.(false);
    store.set(undefined);
    setLifted(null);
  };

  return (
    <DndContext
      sensors={sensors}
      autoScroll={autoScroll}
      collisionDetection={findRow}
      modifiers={rules.modifiers}
      accessibility={{ announcements, screenReaderInstructions: { draggable: t('drag.howTo') } }}
      onDragStart={({ active }) => {
        const data = dataOf(active)!;
        setLifted(data.feedback?.());
        setHasLanded(false);
        data.onDragging?.(true);
        giveHaptic('impact');
      }}
      onDragMove={follow}
      onDragOver={follow}
      onDragCancel={end}
      onDragEnd={(event) => {
        const { hover } = store;
        const dragged = dataOf(event.active)!.value as never;
        end(event);
        if (!hover || event.over?.id !== hover.id) return;
        setHasLanded(true);
        dataOf(event.over)!.onDropped(dragged, hover.zone);
      }}
    >
      <HoverContext value={store}>{children}</HoverContext>
      <Lifted isCopy glidesBack={!hasLanded}>
        {lifted}
      </Lifted>
    </DndContext>
  );
}

/** The row under the finger, or the end below them all. The keyboard has no finger, and takes the nearest row. */
const findRow: CollisionDetection = (args) => {
  const { pointerCoordinates: finger, droppableContainers, droppableRects } = args;
  const rows = droppableContainers.filter((row) => !dataOf(row)?.isEnd);
  if (!finger) return closestCenter({ ...args, droppableContainers: rows });
  const end = droppableContainers.find((row) => dataOf(row)?.isEnd);
  const isBelow = end && finger.y >= (droppableRects.get(end.id)?.top ?? Infinity);
  return isBelow ? [{ id: end.id }] : pointerWithin({ ...args, droppableContainers: rows });
};

/** The arrow keys go from place to place that takes the lifted row: into a row, behind it, into the next. */
const stepToZone: KeyboardCoordinateGetter = (event, { context, currentCoordinates }) => {
  const { active, droppableContainers, droppableRects } = context;
  const direction = { ArrowDown: 1, ArrowUp: -1 }[event.code];
  if (!active || !direction) return undefined;
  event.preventDefault();
  const dragged = dataOf(active)!.value as never;
  const stops = droppableContainers.getEnabled().flatMap((row) => {
    const box = droppableRects.get(row.id);
    const target = dataOf(row);
    if (!box || !target || target.isEnd || row.id === active.id) return [];
    const zones: [DropZone, number][] = [
      ['before', -6],
      ['inside', 0],
      ['after', box.height * 0.3],
    ];
    return zones
      .filter(([zone]) => (zone !== 'before' || target.hasBefore) && target.accepts(dragged, zone))
      .map(([, offset]) => ({ x: currentCoordinates.x, y: box.top + offset }));
  });
  return stops
    .filter(({ y }) => (y - currentCoordinates.y) * direction > 1)
    .sort((a, b) => (a.y - b.y) * direction)[0];
};

const treeRules: DropRules = {
  zoneAt: (offset, height, { isEnd, hasBefore }) => (isEnd ? 'after' : dropZoneAt(offset, height, hasBefore)),
  stepWithKeys: stepToZone,
  modifiers: [hangBesideFinger],
  describe: (zone, target) => t(`drag.${zone}`, { target }),
};

function announce(store: HoverStore, describe: DropRules['describe']): Announcements {
  let said: Hover | undefined;
  const place = (over: DragMoveEvent['over']) => {
    const { hover } = store;
    if (!hover || hover === said) return undefined;
    said = hover;
    return describe(hover.zone, dataOf(over)?.name ?? '');
  };
  return {
    onDragStart: ({ active }) => {
      said = undefined;
      return t('drag.raised', { name: dataOf(active)!.name });
    },
    onDragMove: ({ over }) => place(over),
    onDragOver: ({ over }) => place(over),
    onDragEnd: ({ active }) => t(said ? 'drag.put' : 'drag.cancelled', { name: dataOf(active)!.name }),
    onDragCancel: ({ active }) => t('drag.cancelled', { name: dataOf(active)!.name }),
  };
}
