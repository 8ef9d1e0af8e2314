import {
  type Active,
  type Announcements,
  type CollisionDetection,
  DndContext,
  type DragMoveEvent,
  type KeyboardCoordinateGetter,
} from '@dnd-kit/core';
import { createContext, type ReactNode, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { giveHaptic } from '~/platform/haptics.ts';
import { t } from '../translations/index.ts';
import { inLine, useDragSensors } from './drag_sensors.ts';
import { useEdgeScrolling } from './edge_scrolling.ts';
import { glideFrom } from './glide_from.ts';
import { Lifted } from './lifted.tsx';
import { lineUnder, type Move, type Place, placeOn, type ReorderLine, stepWith } from './reorder_move.ts';

/** What an item tells the area when it is lifted. */
export interface ItemData {
  readonly kind: string;
  readonly list: string;
  readonly id: string;
  readonly nameOf: () => string;
  readonly draw: () => ReactNode;
  readonly element: { readonly current: HTMLElement | null };
}

/** An item that has been put down. */
export interface Moved {
  readonly kind: string;
  readonly id: string;
  readonly from: Place;
  readonly to: Place;
  /** The item whose place it takes; undefined behind the last one. */
  readonly insteadOf: string | undefined;
}

export const MoveContext = createContext<Move | undefined>(undefined);
/** All lists of the area, which enter themselves. */
export const LinesContext = createContext<Set<{ readonly current: ReorderLine }> | undefined>(undefined);

const dataOf = (active: Active) => active.data.current as ItemData;

interface ReorderAreaProps {
  /**
   * Called when an item is put down at another place. `to` is the place that it will have. Show the new
   * order at once, and put the old one back if it can't be stored.
   */
  onMoved: (moved: Moved) => void;
  /** Keeps what is lifted in line with its list. */
  axis?: 'x' | 'y';
  /** For rows as wide as the screen: what is lifted grows over its edges, where a card stays as it is. */
  grows?: boolean | undefined;
  children: ReactNode;
}

/** Holds several lists whose items can be dragged from one into another. */
export function ReorderArea({ onMoved, axis, grows, children }: ReorderAreaProps) {
  const [entered] = useState(() => new Set<{ readonly current: ReorderLine }>());
  const linesOf = (kind: string) =>
    [...entered].flatMap(({ current }) => (current.kind === kind ? current : []));
  const [move, setMove] = useState<Move>();
  /** The newest move, before it is drawn and after it has ended: the announcements come late. */
  const latest = useRef<Move>(undefined);
  const [lifted, setLifted] = useState<ReactNode>(null);

  const change = (next: Move) => {
    latest.current = next;
    setMove(next);
  };
  const end = () => {
    setMove(undefined);
    setLifted(null);
  };
  const moveTo = (to: Place | undefined) => {
    const before = latest.current;
    if (!before || !to || (to.list === before.to.list && to.index === before.to.index)) return;
    change({ ...before, to });
  };

  const follow = ({ active, collisions }: DragMoveEvent) => {
    const edges = active.rect.current.translated;
    const line = linesOf(dataOf(active).kind).find((line) => droppableId(line) === collisions?.[0]?.id);
    if (line && edges && latest.current) moveTo(placeOn(line, latest.current, edges));
  };

  const findLine: CollisionDetection = ({ active, pointerCoordinates, collisionRect }) => {
    const { left, top, width, height } = collisionRect;
    const point = pointerCoordinates ?? { x: left + width / 2, y: top + height / 2 };
    const line = lineUnder(point, linesOf(dataOf(active).kind));
    return line ? [{ id: droppableId(line) }] : [];
  };

  const step: KeyboardCoordinateGetter = (event) => {
    const { current } = latest;
    const from = current && roomOf(current);
    const to = from && stepWith(event.code, current, linesOf(current.kind), from.getBoundingClientRect());
    if (!to) return undefined;
    event.preventDefault();
    flushSync(() => moveTo(to));
    const room = roomOf({ ...current, to });
    room?.scrollIntoView({ block: 'center', inline: 'center' });
    const edges = room?.getBoundingClientRect();
    return edges && { x: edges.left, y: edges.top };
  };
  /** The room that the others make for what is lifted. */
  const roomOf = ({ kind, to }: Move) =>
    linesOf(kind)
      .find(({ list }) => list === to.list)
      ?.element.querySelector(':scope > [data-room]');

  // New ones each time would draw every item again.
  const parts = useRef({ findLine, step });
  parts.current = { findLine, step };
  const [steady] = useState(() => ({
    findLine: (...args: Parameters<CollisionDetection>) => parts.current.findLine(...args),
    step: (...args: Parameters<KeyboardCoordinateGetter>) => parts.current.step(...args),
    announcements: announce(
      () => latest.current,
      (move) => linesOf(move.kind).find(({ list }) => list === move.to.list)?.ids.length ?? 0,
    ),
    modifiers: axis && [inLine[axis]],
  }));
  const { current: sensors } = useRef(useDragSensors(steady.step));
  const autoScroll = useEdgeScrolling(axis);

  /** From under the finger it glides to the place that the change gives it. */
  const letGo = (active: Active, change: () => void) => {
    const from = active.rect.current.translated;
    flushSync(change);
    const { kind, id, list } = dataOf(active);
    const place = latest.current?.to.list ?? list;
    const line = linesOf(kind).find((line) => line.list === place);
    const item = line?.element.querySelector(`:scope > [data-id="${CSS.escape(id)}"]`);
    if (from && item) glideFrom(from, item);
  };

  const putDown = ({ kind, id, from, to }: Move) => {
    const idsOf = (list: string) => linesOf(kind).find((line) => line.list === list)?.ids ?? [];
    const index = idsOf(from).indexOf(id);
    // Somebody has taken it away meanwhile.
    if (index < 0) return;
    const others = idsOf(to.list);
    const place = Math.min(to.index, from === to.list ? others.length - 1 : others.length);
    if (from === to.list && place === index) return;
    onMoved({
      kind,
      id,
      from: { list: from, index },
      to: { list: to.list, index: place },
      insteadOf: others[place],
    });
  };

  return (
    <DndContext
      sensors={sensors}
      autoScroll={autoScroll}
      collisionDetection={steady.findLine}
      {...(steady.modifiers && { modifiers: steady.modifiers })}
      accessibility={{
        announcements: steady.announcements,
        screenReaderInstructions: { draggable: t('drag.howTo') },
      }}
      onDragStart={({ active }) => {
        const { kind, list, id, draw, element } = dataOf(active);
        const index = linesOf(kind)
          .find((line) => line.list === list)!
          .ids.indexOf(id);
        // It may still be gliding to where it was put down before.
        for (const animation of element.current!.getAnimations()) animation.finish();
        const { width, height } = element.current!.getBoundingClientRect();
        change({ kind, id, from: list, to: { list, index }, width, height });
        setLifted(draw());
        giveHaptic('impact');
      }}
      onDragMove={follow}
      onDragCancel={({ active }) =>
        letGo(active, () => {
          latest.current = undefined;
          end();
        })
      }
      onDragEnd={({ active }) =>
        letGo(active, () => {
          end();
          if (latest.current) putDown(latest.current);
        })
      }
    >
      <LinesContext value={entered}>
        <MoveContext value={move}>{children}</MoveContext>
      </LinesContext>
      <Lifted glidesBack={false} grows={grows}>
        {lifted}
      </Lifted>
    </DndContext>
  );
}

export const droppableId = ({ kind, list }: Pick<ReorderLine, 'kind' | 'list'>) => `${kind} list ${list}`;

function announce(move: () => Move | undefined, countOf: (move: Move) => number): Announcements {
  let said: Place | undefined;
  let count = 0;
  const place = (active: Active, text: 'drag.lifted' | 'drag.moved' | 'drag.dropped') => {
    const now = move();
    // A lifted item lies over its own place first, which is no news.
    if (!now || (text === 'drag.moved' && now.to === said)) return undefined;
    // Once it is put down, its list may have it already.
    if (text !== 'drag.dropped') count = countOf(now) + (now.from === now.to.list ? 0 : 1);
    said = now.to;
    return t(text, { name: dataOf(active).nameOf(), place: now.to.index + 1, count });
  };
  return {
    onDragStart: ({ active }) => place(active, 'drag.lifted'),
    onDragMove: ({ active }) => place(active, 'drag.moved'),
    onDragOver: () => undefined,
    onDragEnd: ({ active }) => place(active, 'drag.dropped'),
    onDragCancel: ({ active }) => t('drag.cancelled', { name: dataOf(active).nameOf() }),
  };
}
