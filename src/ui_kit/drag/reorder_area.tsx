import { type Active, DndContext, type DragEndEvent, type Modifier } from '@dnd-kit/core';
import { createContext, type ReactNode, useContext, useEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { giveHaptic } from '~/platform/haptics.ts';
import { t } from '../translations/index.ts';
import { announceMove } from './announce_move.ts';
import { ColumnSteps } from './column_steps.ts';
import { useDragSensors } from './drag_sensors.ts';
import { useEdgeScrolling } from './edge_scrolling.ts';
import { glideFrom } from './glide_from.ts';
import { Hand, type ItemData, type Moved } from './hand.ts';
import { Lifted } from './lifted.tsx';
import type { Move } from './reorder_move.ts';

const MoveContext = createContext<Move | undefined>(undefined);
export const HandContext = createContext<Hand | undefined>(undefined);

/** What is being moved in the area around, if it is of this kind. */
export function useMove(kind: string): Move | undefined {
  const move = useContext(MoveContext);
  return move?.kind === kind ? move : undefined;
}

/** The element that was lifted in the area around, while it is being moved. */
export function useHeld(): Element | undefined {
  const hand = useContext(HandContext);
  return useContext(MoveContext) && hand?.held;
}

const dataOf = (active: Active) => active.data.current as ItemData;

interface ReorderAreaProps {
  /**
   * Called when an item is put down at another place. `to` is the place that it will have. Show the new
   * order at once, and put the old one back if it can't be stored.
   */
  onMoved: (moved: Moved) => void;
  /** Whether things move to and fro in their lists only, not from one into another. */
  keepsLists?: boolean;
  /** For rows as wide as the screen: what is lifted grows over its edges, where a card stays as it is. */
  grows?: boolean | undefined;
  children: ReactNode;
}

/** Holds several lists whose items can be dragged from one into another. */
export function ReorderArea({ onMoved, keepsLists = false, grows, children }: ReorderAreaProps) {
  const [move, setMove] = useState<Move>();
  const [lifted, setLifted] = useState<ReactNode>(null);
  const [hand] = useState(() => new Hand(setMove, keepsLists));
  // New ones each time would draw every item again.
  const [steady] = useState(() => ({
    modifiers: [inLineOf(hand)],
    accessibility: {
      announcements: announceMove(hand),
      screenReaderInstructions: { draggable: t('drag.howTo') },
    },
  }));
  const { current: sensors } = useRef(useDragSensors(hand.step, true));
  const autoScroll = useEdgeScrolling(() => (hand.columns ? 'y' : hand.axis));
  const [columnSteps] = useState(() => new ColumnSteps());
  useEffect(() => () => columnSteps.end(), [columnSteps]);

  /** From under the finger it glides to the place that the change gives it. */
  const letGo = (
    { active, activatorEvent }: Pick<DragEndEvent, 'active' | 'activatorEvent'>,
    change?: () => Moved | undefined,
  ) => {
    const from = active.rect.current.translated;
    let moved: Moved | undefined;
    columnSteps.end();
    flushSync(() => {
      setMove(undefined);
      setLifted(null);
      moved = change?.();
    });
    const { kind, id, list } = dataOf(active);
    const line = hand.lineOf({ kind }, hand.move?.to.list ?? list);
    const item = line?.element.querySelector<HTMLElement>(`:scope > [data-id="${CSS.escape(id)}"]`);
    // At the edge it lay over what covers the list there.
    if (moved && keepsLists && !line?.isHorizontal) item?.scrollIntoView({ block: 'nearest' });
    if (from && item) glideFrom(from, item);
    // Another list draws the item anew. When it was moved there by keys, it gets the focus back.
    if (line?.list !== list && activatorEvent instanceof KeyboardEvent) item?.focus({ preventScroll: true });
  };

  return (
    <DndContext
      sensors={sensors}
      autoScroll={autoScroll}
      collisionDetection={hand.findLine}
      modifiers={steady.modifiers}
      accessibility={steady.accessibility}
      onDragStart={({ active }) => {
        hand.lift(dataOf(active));
        setLifted(dataOf(active).draw?.());
        giveHaptic('impact');
      }}
      onDragMove={(event) => {
        hand.follow(event);
        const finger = event.collisions?.[0]?.data?.finger;
        if (finger && hand.columns) columnSteps.follow(hand.columns, finger.x);
      }}
      onDragCancel={(event) => {
        hand.cancel();
        letGo(event);
      }}
      onDragEnd={(event) => {
        letGo(event, () => {
          const moved = hand.putDown();
          if (moved) onMoved(moved);
          return moved;
        });
        if (wasHeld(event)) dataOf(event.active).onHeld?.(event.activatorEvent.target as Element);
      }}
    >
      <HandContext value={hand}>
        <MoveContext value={move}>{children}</MoveContext>
      </HandContext>
      {lifted && (
        <Lifted glidesBack={false} grows={grows}>
          {lifted}
        </Lifted>
      )}
    </DndContext>
  );
}

/**
 * Keeps things to their line. What has no copy that follows the finger also stays between the line's ends: beyond them
 * it would make the page longer, which then scrolls on for as long as it is held at the edge.
 */
const inLineOf =
  (hand: Hand): Modifier =>
  ({ active, draggingNodeRect: from, transform: { x, y, ...scale } }) => {
    const line = hand.ownLine;
    if (!line) return { x, y, ...scale };
    const ends = from && active && !dataOf(active).draw && line.element.getBoundingClientRect();
    if (line.isHorizontal) {
      return { x: ends ? within(x, ends.left - from.left, ends.right - from.right) : x, y: 0, ...scale };
    }
    return { x: 0, y: ends ? within(y, ends.top - from.top, ends.bottom - from.bottom) : y, ...scale };
  };

const within = (value: number, least: number, greatest: number): number =>
  Math.max(least, Math.min(value, greatest));

/** A finger that rests trembles by so much. */
const tremble = 8;

const wasHeld = ({ activatorEvent, delta }: DragEndEvent) =>
  activatorEvent.type === 'touchstart' && Math.hypot(delta.x, delta.y) <= tremble;
