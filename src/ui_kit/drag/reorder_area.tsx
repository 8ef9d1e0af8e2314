import {
  type Active,
  type Announcements,
  type CollisionDetection,
  closestCenter,
  DndContext,
  type DragMoveEvent,
  pointerWithin,
} from '@dnd-kit/core';
import { createContext, type ReactNode, useMemo, useRef, useState } from 'react';
import { giveHaptic } from '~/platform/haptics.ts';
import { t } from '../translations/index.ts';
import { inLine, useDragSensors } from './drag_sensors.ts';
import { useEdgeScrolling } from './edge_scrolling.ts';
import { Lifted } from './lifted.tsx';
import { stepToNeighbor } from './step_to_neighbor.ts';

export interface Place {
  readonly list: string;
  readonly index: number;
}

/** What every item and every list tells the area. */
export interface PlaceData extends Place {
  /** Things of one kind change places with each other; others don't notice. */
  readonly kind: string;
  readonly name: string;
  readonly count: number;
  readonly draw?: () => ReactNode;
  /** False for a list that has items: the keyboard steps to those. */
  readonly isStep?: boolean;
}

export interface Move {
  readonly kind: string;
  readonly from: Place;
  readonly to: Place;
}

export const MoveContext = createContext<Move | undefined>(undefined);
export const AreaContext = createContext(false);

const dataOf = (thing: { data: { current?: object } } | null | undefined) =>
  thing?.data.current as PlaceData | undefined;

interface ReorderAreaProps {
  /**
   * Called when an item is put down at another place. `to` is the place that it will have. Show the new
   * order at once, and put the old one back if it can't be stored.
   */
  onMoved: (from: Place, to: Place, kind: string) => void;
  /** Keeps what is lifted in line with its list. */
  axis?: 'x' | 'y';
  children: ReactNode;
}

/** Holds several lists whose items can be dragged from one into another. */
export function ReorderArea({ onMoved, axis, children }: ReorderAreaProps) {
  const sensors = useDragSensors(stepToNeighbor);
  const autoScroll = useEdgeScrolling();
  const [move, setMove] = useState<Move>();
  /** The newest move, before it is drawn and after it has ended: the announcements come late. */
  const latest = useRef<Move>(undefined);
  const [lifted, setLifted] = useState<ReactNode>(null);
  const announcements = useMemo(() => announce(() => latest.current), []);

  const change = (next: Move) => {
    latest.current = next;
    setMove(next);
  };
  const end = () => {
    setMove(undefined);
    setLifted(null);
  };
  const follow = (event: DragMoveEvent) => {
    const before = latest.current;
    const to = findPlace(event);
    if (!before || !to || (to.list === before.to.list && to.index === before.to.index)) return;
    change({ ...before, to });
  };

  return (
    <DndContext
      sensors={sensors}
      autoScroll={autoScroll}
      collisionDetection={findTarget}
      modifiers={axis && [inLine[axis]]}
      accessibility={{ announcements, screenReaderInstructions: { draggable: t('drag.howTo') } }}
      onDragStart={({ active }) => {
        const { kind, list, index, draw } = dataOf(active)!;
        change({ kind, from: { list, index }, to: { list, index } });
        setLifted(draw?.());
        giveHaptic('impact');
      }}
      onDragMove={follow}
      onDragOver={follow}
      onDragCancel={end}
      onDragEnd={() => {
        const done = latest.current;
        end();
        if (done && (done.from.list !== done.to.list || done.from.index !== done.to.index)) {
          onMoved(done.from, done.to, done.kind);
        }
      }}
    >
      <AreaContext value={true}>
        <MoveContext value={move}>{children}</MoveContext>
      </AreaContext>
      <Lifted>{lifted}</Lifted>
    </DndContext>
  );
}

/** The item nearest to the lifted one, in the list under the pointer; an empty list stands for itself. */
const findTarget: CollisionDetection = (args) => {
  const kind = dataOf(args.active)?.kind;
  const places = args.droppableContainers.filter((place) => dataOf(place)?.kind === kind);
  const isList = (place: (typeof places)[number]) => dataOf(place)?.draw === undefined;
  const under = pointerWithin({ ...args, droppableContainers: places.filter(isList) })[0];
  const list = places.find(({ id }) => id === under?.id);
  const within = places.filter((place) =>
    list ? dataOf(place)?.list === dataOf(list)?.list : dataOf(place)?.isStep !== false,
  );
  const items = within.filter((place) => !isList(place));
  return closestCenter({ ...args, droppableContainers: items.length > 0 && list ? items : within });
};

/** The place that the lifted item would take. */
function findPlace({ active, over }: DragMoveEvent): Place | undefined {
  const from = dataOf(active);
  const target = dataOf(over);
  if (!over || !from || !target) return undefined;
  const { list, index } = target;
  if (list === from.list || target.draw === undefined) return { list, index };
  const box = active.rect.current.translated;
  const isBehind = box && box.top + box.height / 2 > over.rect.top + over.rect.height / 2;
  return { list, index: isBehind ? index + 1 : index };
}

function announce(move: () => Move | undefined): Announcements {
  let said: Place | undefined;
  const place = (active: Active, text: 'drag.lifted' | 'drag.moved' | 'drag.dropped') => {
    const { name, count } = dataOf(active)!;
    const to = move()?.to;
    // A lifted item lies over its own place first, which is no news.
    if (text === 'drag.moved' && to === said) return undefined;
    said = to;
    return t(text, { name, place: (to?.index ?? 0) + 1, count });
  };
  return {
    onDragStart: ({ active }) => place(active, 'drag.lifted'),
    onDragOver: ({ active }) => place(active, 'drag.moved'),
    onDragEnd: ({ active }) => place(active, 'drag.dropped'),
    onDragCancel: ({ active }) => t('drag.cancelled', { name: dataOf(active)!.name }),
  };
}
