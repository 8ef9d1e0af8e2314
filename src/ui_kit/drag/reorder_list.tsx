import { useDndContext, useDraggable, useDroppable } from '@dnd-kit/core';
import { type CSSProperties, type ReactNode, useContext, useMemo } from 'react';
import { classes } from '../elements/classes.ts';
import css from './drag.module.css';
import { type Gap, makeRoom, type Span } from './make_room.ts';
import { AreaContext, MoveContext, type PlaceData, ReorderArea } from './reorder_area.tsx';

interface ReorderListProps<Item> {
  items: readonly Item[];
  idOf: (item: Item) => string;
  /** What a screen reader calls the item. */
  nameOf: (item: Item) => string;
  /** Draws an item. Give it a stable function: then a drag draws no item again. */
  children: (item: Item) => ReactNode;
  /** Called with the item's place and the one it takes. Not needed inside a `ReorderArea`, which has its own. */
  onMoved?: (from: number, to: number) => void;
  canMove?: (item: Item) => boolean;
  direction?: 'vertical' | 'horizontal';
  /** Tells the lists of an area apart. */
  listId?: string;
  /** Lists of one kind exchange items. */
  kind?: string;
  className?: string;
  itemClassName?: string;
  style?: CSSProperties;
}

/** A list whose items are put in order by hand: by a long press, the mouse or the keyboard. */
export function ReorderList<Item>({ onMoved, ...list }: ReorderListProps<Item>) {
  if (useContext(AreaContext) && !onMoved) return <Items {...list} />;
  return (
    <ReorderArea
      axis={list.direction === 'horizontal' ? 'x' : 'y'}
      onMoved={(from, to) => onMoved?.(from.index, to.index)}
    >
      <Items {...list} />
    </ReorderArea>
  );
}

function Items<Item>({
  items,
  idOf,
  nameOf,
  children,
  canMove = () => true,
  direction = 'vertical',
  listId = 'list',
  kind = 'item',
  className,
  itemClassName,
  style,
}: Omit<ReorderListProps<Item>, 'onMoved'>) {
  const move = useContext(MoveContext);
  const { droppableRects, activeNodeRect } = useDndContext();
  const place = { kind, list: listId, count: items.length };
  const listData: PlaceData = { ...place, index: items.length, name: '', isStep: items.length === 0 };
  const { setNodeRef } = useDroppable({ id: `${kind} list ${listId}`, data: listData });

  const isHorizontal = direction === 'horizontal';
  const isReversed = isHorizontal && document.documentElement.dir === 'rtl';
  const shifts = useMemo(() => {
    if (move?.kind !== kind) return undefined;
    const gap: Gap = {
      from: move.from.list === listId ? move.from.index : undefined,
      to: move.to.list === listId ? move.to.index : undefined,
      length: (isHorizontal ? activeNodeRect?.width : activeNodeRect?.height) ?? 0,
    };
    const spans = items.map((item): Span => {
      const box = droppableRects.get(`${kind} ${idOf(item)}`);
      if (!box) return { start: 0, end: 0 };
      if (isReversed) return { start: -box.right, end: -box.left };
      return isHorizontal ? { start: box.left, end: box.right } : { start: box.top, end: box.bottom };
    });
    return items.map((_, index) => makeRoom(index, spans, gap) * (isReversed ? -1 : 1));
  }, [move, kind, listId, items, idOf, droppableRects, activeNodeRect, isHorizontal, isReversed]);

  return (
    <ul ref={setNodeRef} className={classes(isHorizontal && css.horizontal, className)} style={style}>
      {items.map((item, index) => (
        <ListItem
          key={idOf(item)}
          id={`${kind} ${idOf(item)}`}
          place={{ ...place, index, name: nameOf(item) }}
          item={item}
          draw={children}
          canMove={canMove(item)}
          shift={shifts?.[index]}
          isHorizontal={isHorizontal}
          className={itemClassName}
        />
      ))}
    </ul>
  );
}

interface ListItemProps<Item> {
  id: string;
  place: Omit<PlaceData, 'draw'>;
  item: Item;
  draw: (item: Item) => ReactNode;
  canMove: boolean;
  /** How far it makes room; undefined while nothing is dragged. */
  shift: number | undefined;
  isHorizontal: boolean;
  className: string | undefined;
}

function ListItem<Item>(props: ListItemProps<Item>) {
  const { id, place, item, draw, canMove, shift, isHorizontal, className } = props;
  const content = useMemo(() => draw(item), [draw, item]);
  const data: PlaceData = { ...place, draw: () => draw(item) };
  const drag = useDraggable({ id, data, disabled: !canMove, attributes: { role: 'listitem' } });
  const drop = useDroppable({ id, data });
  return (
    <li
      ref={(element) => {
        drag.setNodeRef(element);
        drag.setActivatorNodeRef(element);
        drop.setNodeRef(element);
      }}
      className={classes(
        css.item,
        shift !== undefined && css.yielding,
        drag.isDragging && css.taken,
        className,
      )}
      style={shift ? { transform: `translate${isHorizontal ? 'X' : 'Y'}(${shift}px)` } : undefined}
      {...(canMove ? { ...drag.attributes, ...drag.listeners } : {})}
      aria-label={place.name}
    >
      {content}
    </li>
  );
}
