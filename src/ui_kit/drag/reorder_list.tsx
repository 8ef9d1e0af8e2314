import {
  type CSSProperties,
  type ReactNode,
  type RefObject,
  useContext,
  useId,
  useLayoutEffect,
  useMemo,
  useReducer,
  useRef,
  useState,
} from 'react';
import { animate } from '~/platform/animate.ts';
import { classes } from '../elements/classes.ts';
import { gap, indexAt, LineLengths } from '../long_list/line_lengths.ts';
import type { Pace } from '../long_list/stretch.ts';
import { useSight } from '../long_list/use_sight.ts';
import css from './drag.module.css';
import { HandleContext } from './drag_handle.tsx';
import { HandContext, ReorderArea, useHeld } from './reorder_area.tsx';
import { orderDuring } from './reorder_move.ts';
import { useReorderItem } from './use_reorder_item.ts';
import { useReorderLine } from './use_reorder_line.ts';

interface ReorderListProps<Item> {
  items: readonly Item[];
  /** Never empty. */
  idOf: (item: Item) => string;
  /** What a screen reader calls the item. */
  nameOf: (item: Item) => string;
  /** For items whose content says by itself what they are: the name is then told only while they are moved. */
  isNamedByContent?: boolean;
  /** Draws an item. Give it a stable function: then a drag draws no item again. */
  children: (item: Item) => ReactNode;
  /** Called with the item's place and the one it takes. Not needed inside a `ReorderArea`, which has its own. */
  onMoved?: (from: number, to: number) => void;
  canMove?: (item: Item) => boolean;
  /** For items that are written in: they are held by the `DragHandle` that each of them draws, and all are drawn. */
  hasHandles?: boolean;
  /** Draws also what is out of sight, where the list is as high as its highest item. */
  drawsAll?: boolean;
  /** Selects the part of an item by which a mouse lifts it, where the rest has a use of its own. */
  mouseHold?: string | undefined;
  grows?: boolean;
  direction?: 'vertical' | 'horizontal';
  /** Tells the lists of an area apart. */
  listId?: string;
  /** What a screen reader calls the list when something comes into it. */
  listName?: string;
  /** Lists of one kind exchange items. */
  kind?: string;
  className?: string | undefined;
  itemClassName?: string | undefined;
  style?: CSSProperties | undefined;
}

/**
 * A list whose items are put in order by hand: by a long press, the mouse or the keyboard. It may be as long as it
 * likes and its items of any length: only those in sight are drawn. It lies in any element that scrolls, and what
 * keeps items apart belongs to the items.
 */
export function ReorderList<Item>({ onMoved, grows, ...list }: ReorderListProps<Item>) {
  if (useContext(HandContext) && !onMoved) return <Items {...list} />;
  return (
    <ReorderArea keepsLists grows={grows} onMoved={({ from, to }) => onMoved?.(from.index, to.index)}>
      <Items {...list} />
    </ReorderArea>
  );
}

/** What an item counts as until the first ones have been measured. */
const usualLength = 60;

const paces: Record<'x' | 'y', Pace> = { x: { spare: 200, step: 100 }, y: { spare: 400, step: 200 } };

function Items<Item>({
  items,
  idOf,
  nameOf,
  isNamedByContent = false,
  children,
  canMove = () => true,
  hasHandles = false,
  drawsAll = hasHandles,
  mouseHold,
  direction = 'vertical',
  listId = 'list',
  listName,
  kind = 'item',
  className,
  itemClassName,
  style,
}: Omit<ReorderListProps<Item>, 'onMoved' | 'grows'>) {
  const isHorizontal = direction === 'horizontal';
  const element = useRef<HTMLUListElement>(null);
  const [lengths] = useState(() => new LineLengths(usualLength));
  const ids = useMemo(() => items.map(idOf), [items, idOf]);
  const places = useMemo(() => new Map(ids.map((id, index) => [id, index])), [ids]);
  const line = { kind, list: listId, name: listName, isHorizontal, ids, lengths, fixed: 0 };
  const move = useReorderLine(line, element);
  const order = useMemo(
    () => (move ? orderDuring(move, { kind, list: listId, ids }) : ids),
    [move, kind, listId, ids],
  );
  const gapLength = (isHorizontal ? move?.width : move?.height) ?? 0;
  const starts = lengths.startsOf(order, gapLength);
  const axis = isHorizontal ? 'x' : 'y';
  const sight = useSight(element, { [axis]: paces[axis] })[axis];
  // An item with a text field is drawn out of sight, too: somebody may write in it and scroll it away.
  const isWhole = drawsAll || order.length === 0;
  const first = isWhole ? 0 : indexAt(starts, sight.from);
  const end = isWhole ? order.length : indexAt(starts, sight.to) + 1;

  const drawn = order.slice(first, end).map((id, index) => ({ id, order: first + index }));
  // The finger belongs to the item that it has lifted, wherever that goes, and so to the one which that was in.
  const kept = useKeptItem(element);
  const isAway = kept !== undefined && places.has(kept) && !drawn.some(({ id }) => id === kept);
  if (isAway) drawn.push({ id: kept, order: 0 });
  const awayFrom = isAway ? starts[places.get(kept)!] : undefined;
  const away = !isAway
    ? undefined
    : move
      ? { inlineSize: move.width, blockSize: move.height }
      : isHorizontal
        ? { insetInlineStart: awayFrom, blockSize: '100%' }
        : { insetBlockStart: awayFrom, inlineSize: '100%' };
  // While an item is dragged, the order of the elements stays: one that is moved in the page loses the focus.
  if (move || kept !== undefined) drawn.sort((a, b) => (places.get(a.id) ?? -1) - (places.get(b.id) ?? -1));

  useMeasuredItems(element, lengths, isHorizontal);
  useGliding(element, move && order, isHorizontal);

  const before = starts[first] ?? 0;
  const after = starts.at(-1)! - (starts[end] ?? 0);
  return (
    <ul
      ref={element}
      className={classes(css.line, isHorizontal && css.horizontal, move && css.inMotion, className)}
      style={{
        ...style,
        ...(isHorizontal
          ? { paddingInlineStart: before, paddingInlineEnd: after }
          : { paddingBlockStart: before, paddingBlockEnd: after }),
      }}
    >
      {drawn.map(({ id, order }) => {
        const place = places.get(id);
        if (place === undefined) {
          const room = isHorizontal ? { inlineSize: gapLength } : { blockSize: gapLength };
          return <li key={gap} role="presentation" data-room="" style={{ ...room, order }} />;
        }
        const item = items[place]!;
        return (
          <ListItem
            key={id}
            kind={kind}
            list={listId}
            id={id}
            nameOf={nameOf}
            label={isNamedByContent ? undefined : nameOf(item)}
            item={item}
            draw={children}
            canMove={canMove(item)}
            hasHandle={hasHandles}
            mouseHold={mouseHold}
            place={place}
            count={items.length}
            order={move && order}
            away={id === kept ? away : undefined}
            className={itemClassName}
          />
        );
      })}
    </ul>
  );
}

const itemsOf = (list: HTMLElement) => list.querySelectorAll<HTMLElement>(':scope > [data-id]');

/** The item that has been lifted, or that holds what has been. */
function useKeptItem(list: RefObject<HTMLElement | null>): string | undefined {
  const held = useHeld();
  return useMemo(() => {
    // A list that comes into sight meanwhile has nothing in it yet.
    if (!held || !list.current) return undefined;
    return [...itemsOf(list.current)].find((item) => item.contains(held))?.dataset.id;
  }, [held, list]);
}

/** Remembers how long the drawn items are, for when they are out of sight. */
function useMeasuredItems(
  list: RefObject<HTMLElement | null>,
  lengths: LineLengths,
  isHorizontal: boolean,
): void {
  const [, drawAgain] = useReducer((count: number) => count + 1, 0);
  useLayoutEffect(() => {
    // In a hidden tab nothing has a size.
    if (list.current!.offsetParent === null) return;
    const measured = [...itemsOf(list.current!)]
      .filter(({ dataset }) => dataset.away === undefined)
      .map((item): [string, number] => [
        item.dataset.id!,
        // Columns may be wider by a part of a pixel. Over twenty of them that is a finger's breadth.
        isHorizontal ? Number.parseFloat(getComputedStyle(item).inlineSize) : item.offsetHeight,
      ]);
    if (lengths.measure(new Map(measured))) drawAgain();
  });
}

/** Lets items glide to where a change of the order has put them. */
function useGliding(
  list: RefObject<HTMLElement | null>,
  order: readonly string[] | undefined,
  isHorizontal: boolean,
): void {
  const before = useRef({ order, places: new Map<string, number>() });
  useLayoutEffect(() => {
    const places = new Map<string, number>();
    if (order || before.current.order) {
      for (const item of itemsOf(list.current!)) {
        places.set(item.dataset.id!, isHorizontal ? item.offsetLeft : item.offsetTop);
      }
    }
    const isMoved = order && before.current.order && order !== before.current.order;
    if (isMoved && !matchMedia('(prefers-reduced-motion: reduce)').matches) {
      for (const item of itemsOf(list.current!)) glide(item, before.current.places, places, isHorizontal);
    }
    before.current = { order, places };
  });
}

function glide(
  item: HTMLElement,
  from: ReadonlyMap<string, number>,
  to: ReadonlyMap<string, number>,
  isHorizontal: boolean,
): void {
  const id = item.dataset.id!;
  const [start, end] = [from.get(id), to.get(id)];
  // The next arrow key measures the room of what is lifted, which must be in its place by then.
  const isLifted = item.dataset.room !== undefined || item.dataset.away !== undefined;
  if (start === undefined || end === undefined || start === end || isLifted) return;
  const away = `${start - end}px`;
  animate(
    item,
    { translate: [isHorizontal ? `${away} 0px` : `0px ${away}`, '0px 0px'] },
    // On top of what still moves, so that a quick finger makes nothing jump.
    { duration: 200, easing: 'cubic-bezier(0.2, 0, 0, 1)', composite: 'add' },
  );
}

interface ListItemProps<Item> {
  kind: string;
  list: string;
  id: string;
  nameOf: (item: Item) => string;
  label: string | undefined;
  item: Item;
  draw: (item: Item) => ReactNode;
  canMove: boolean;
  hasHandle: boolean;
  mouseHold: string | undefined;
  place: number;
  count: number;
  /** Its place on the screen while something is dragged. */
  order: number | undefined;
  /** Where it lies that is drawn out of sight, or has been dragged to another list. */
  away: CSSProperties | undefined;
  className: string | undefined;
}

function ListItem<Item>(props: ListItemProps<Item>) {
  const { kind, list, id, nameOf, label, item, draw, canMove, hasHandle } = props;
  const { place, count, order, away, className } = props;
  const content = useMemo(() => draw(item), [draw, item]);
  const nameId = useId();
  const drag = useReorderItem({
    kind,
    list,
    id,
    nameOf: () => nameOf(item),
    draw: () => draw(item),
    canMove,
    mouseHold: props.mouseHold,
  });
  return (
    <li
      ref={(node) => {
        drag.ref(node);
        if (!hasHandle) drag.handleRef(node);
        // What it does when it is tapped is called as the item is.
        const button = label === undefined && !hasHandle && node?.querySelector('button');
        if (button) button.id ||= nameId;
      }}
      className={classes(css.item, hasHandle && css.written, drag.isLifted && css.taken, className)}
      style={{ order, ...(away && { position: 'absolute', ...away }) }}
      {...(canMove && !hasHandle ? { ...drag.attributes, ...drag.listeners } : {})}
      aria-label={label}
      aria-labelledby={label === undefined && !hasHandle ? nameId : undefined}
      aria-posinset={place + 1}
      aria-setsize={count}
      data-id={id}
      data-away={away && ''}
      data-room={drag.isLifted && !away ? '' : undefined}
    >
      {hasHandle ? <HandleContext value={canMove ? drag : undefined}>{content}</HandleContext> : content}
    </li>
  );
}
