import {
  type Active,
  type Announcements,
  DndContext,
  type KeyboardCoordinateGetter,
  useDraggable,
} from '@dnd-kit/core';
import { type CSSProperties, type ReactNode, type SyntheticEvent, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { giveHaptic } from '~/platform/haptics.ts';
import { inLine, useDragSensors } from '~/ui_kit/drag/drag_sensors.ts';
import { useEdgeScrolling } from '~/ui_kit/drag/edge_scrolling.ts';
import { glideFrom } from '~/ui_kit/drag/glide_from.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { isInOpenText } from '../open_text.ts';
import type { Lift } from './lift.ts';

type Axis = 'x' | 'y';

interface Line {
  /** Rows lie along y, columns along x. */
  axis: Axis;
  /** The room that each item takes along the line. */
  size: number;
  count: number;
  /** Items before this place are fixed. */
  firstPlace?: number;
  lift: Lift | undefined;
  /** Undefined once the item is let go. */
  onLift: (lift: Lift | undefined) => void;
  /** The item is put down at another place. */
  onMoved: (lift: Lift) => void;
}

/** A finger that rests trembles by so much. */
const tremble = 8;

/**
 * Lets the items of a long line change places. All are of one size, so their places are known without
 * measuring them: only those in sight need to be drawn.
 */
export function LineDrag({ children, ...line }: Line & { children: ReactNode }) {
  const latest = useRef(line);
  latest.current = line;
  const [parts] = useState(() => ({
    step: stepAlong(() => latest.current),
    announcements: announce(() => latest.current),
    modifiers: [inLine[line.axis]],
  }));
  const autoScroll = useEdgeScrolling(line.axis);
  // New ones each time would draw every item again.
  const { current: sensors } = useRef(useDragSensors(parts.step));

  return (
    <DndContext
      sensors={sensors}
      modifiers={parts.modifiers}
      autoScroll={autoScroll}
      accessibility={{
        announcements: parts.announcements,
        screenReaderInstructions: { draggable: t('drag.howTo') },
        container: document.body,
      }}
      onDragStart={({ active }) => {
        const { place } = dataOf(active);
        giveHaptic('impact');
        line.onLift({ id: String(active.id), from: place, to: place });
      }}
      onDragMove={({ active }) => {
        const { lift } = latest.current;
        const to = lift && placeUnder(dataOf(active).element.current, latest.current);
        if (lift && to !== undefined && to !== lift.to) line.onLift({ ...lift, to });
      }}
      onDragCancel={({ active }) => glide(dataOf(active).element.current, () => line.onLift(undefined))}
      onDragEnd={({ active, activatorEvent, delta }) => {
        const { lift } = latest.current;
        glide(dataOf(active).element.current, () => {
          line.onLift(undefined);
          if (!lift) return;
          // Items may have gone meanwhile.
          const to = within(latest.current, lift.to);
          if (to !== lift.from) line.onMoved({ ...lift, to });
        });
        const isHeld = activatorEvent.type === 'touchstart' && Math.abs(delta[line.axis]) <= tremble;
        if (isHeld) dataOf(active).onHeld?.(activatorEvent.target as Element);
      }}
    >
      {children}
    </DndContext>
  );
}

interface Item {
  readonly id: string;
  readonly place: number;
  /** What a screen reader calls the item. */
  readonly nameOf: () => string;
  readonly isFixed: boolean;
  /** A finger has rested on the item, there, and let go of it without moving it. */
  readonly onHeld?: (place: Element) => void;
}

interface ItemData extends Item {
  readonly element: { readonly current: HTMLElement | null };
}

/** What an item of the line needs: put `ref` and `listeners` on it, and `handleRef` on what the keyboard lifts it by. */
export function useLineItem(item: Item) {
  const { id, isFixed } = item;
  const element = useRef<HTMLElement>(null);
  const data: ItemData = { ...item, element };
  const { setNodeRef, setActivatorNodeRef, listeners, transform, attributes } = useDraggable({
    id,
    data: { ...data },
    disabled: isFixed,
  });
  const style: CSSProperties | undefined = transform
    ? { transform: `translate(${transform.x}px, ${transform.y}px)` }
    : undefined;
  return {
    ref: (node: HTMLElement | null) => {
      element.current = node;
      setNodeRef(node);
    },
    handleRef: setActivatorNodeRef,
    listeners: listeners && unlessTyping(listeners),
    /** Where the finger has taken it. */
    style,
    /** Names the text that tells how to move it. */
    describedBy: isFixed ? undefined : attributes['aria-describedby'],
  };
}

type Listeners = NonNullable<ReturnType<typeof useDraggable>['listeners']>;

const unlessTyping = (listeners: Listeners): Listeners =>
  Object.fromEntries(
    Object.entries(listeners).map(([name, listener]) => [
      name,
      (event: SyntheticEvent) => {
        if (!isInOpenText(event)) listener(event);
      },
    ]),
  );

/** Lets go of an element, which then takes its way to the place that the change gives it. */
function glide(element: HTMLElement | null, change: () => void): void {
  const from = element?.getBoundingClientRect();
  flushSync(change);
  if (element && from) glideFrom(from, element);
}

const dataOf = (active: Active) => active.data.current as ItemData;

/** Columns are numbered the way people read. */
const forward = (axis: Axis) => (axis === 'x' && document.documentElement.dir === 'rtl' ? -1 : 1);

/** The place that a lifted element has come to lie on. */
function placeUnder(element: HTMLElement | null, line: Line): number | undefined {
  const [item, all] = [element?.getBoundingClientRect(), element?.parentElement?.getBoundingClientRect()];
  if (!item || !all) return undefined;
  const start = forward(line.axis) < 0 ? all.right - item.right : item[line.axis] - all[line.axis];
  return within(line, Math.round(start / line.size));
}

const within = ({ count, firstPlace = 0 }: Line, place: number) =>
  Math.min(count - 1, Math.max(firstPlace, place));

const arrows: Record<Axis, Record<string, number>> = {
  x: { ArrowLeft: -1, ArrowRight: 1 },
  y: { ArrowUp: -1, ArrowDown: 1 },
};

/** The arrow keys take a lifted item from place to place. */
const stepAlong =
  (line: () => Line): KeyboardCoordinateGetter =>
  (event, { currentCoordinates }) => {
    const { axis, size, lift } = line();
    const step = arrows[axis][event.code];
    if (!step || !lift) return undefined;
    event.preventDefault();
    const next = lift.to + step * forward(axis);
    if (next !== within(line(), next)) return undefined;
    return { ...currentCoordinates, [axis]: currentCoordinates[axis] + step * size };
  };

function announce(line: () => Line): Announcements {
  let from: number | undefined;
  let said: number | undefined;
  const say = (text: 'drag.lifted' | 'drag.moved' | 'drag.dropped', active: Active, place: number) => {
    said = place;
    return t(text, { name: dataOf(active).nameOf(), place: place + 1, count: line().count });
  };
  return {
    onDragStart: ({ active }) => {
      from = dataOf(active).place;
      return say('drag.lifted', active, from);
    },
    onDragMove: ({ active }) => {
      const to = line().lift?.to;
      return to === undefined || to === said ? undefined : say('drag.moved', active, to);
    },
    onDragOver: () => undefined,
    onDragEnd: ({ active }) =>
      said === undefined || said === from
        ? t('drag.cancelled', { name: dataOf(active).nameOf() })
        : say('drag.dropped', active, said),
    onDragCancel: ({ active }) => t('drag.cancelled', { name: dataOf(active).nameOf() }),
  };
}
