import { isReversed } from '../elements/is_reversed.ts';
import { gap, type LineLengths, placeAt } from '../long_list/line_lengths.ts';

export interface Place {
  readonly list: string;
  readonly index: number;
}

/** An item that is being dragged: where it comes from, and the place that it would take. */
export interface Move {
  /** Things of one kind change places with each other; others don't notice. */
  readonly kind: string;
  readonly id: string;
  readonly from: Place;
  readonly to: Place;
  readonly width: number;
  readonly height: number;
}

/** A list as the area sees it. What it draws of its items is its own affair. */
export interface ReorderLine {
  readonly kind: string;
  readonly list: string;
  /** What a screen reader calls it when something comes into it. */
  readonly name?: string | undefined;
  readonly isHorizontal: boolean;
  readonly element: HTMLElement;
  readonly ids: readonly string[];
  readonly lengths: LineLengths;
  /** So many at its start keep their places. */
  readonly fixed: number;
}

/** The ids of a list in the order that it would have after the move. */
export function orderDuring(move: Move, { kind, list, ids }: Pick<ReorderLine, 'kind' | 'list' | 'ids'>) {
  const [isFrom, isTo] = [move.from.list === list, move.to.list === list];
  if (kind !== move.kind || !(isFrom || isTo)) return ids;
  const order = isFrom ? ids.filter((id) => id !== move.id) : [...ids];
  if (isTo) order.splice(move.to.index, 0, isFrom ? move.id : gap);
  return order;
}

/**
 * Where an item stands once one of its list has gone from one place to another. With the two turned round it says
 * which item has come to stand there.
 */
export function placeAfter(place: number, from: number, to: number): number {
  if (place === from) return to;
  if (place > from && place <= to) return place - 1;
  return place < from && place >= to ? place + 1 : place;
}

/** Where the same item then begins. `starts` has them as they were before. */
export function startDuring(index: number, starts: Float64Array, from: number, to: number): number {
  if (from === to) return starts[index]!;
  const length = starts[from + 1]! - starts[from]!;
  if (index === from) return to > from ? starts[to + 1]! - length : starts[to]!;
  const place = placeAfter(index, from, to);
  return starts[index]! + (place - index) * length;
}

/** Where something lies on the screen. */
interface Edges {
  readonly left: number;
  readonly right: number;
  readonly top: number;
}

interface Point {
  readonly x: number;
  readonly y: number;
}

/** The list that lies under a point, or nearest to it. */
export function lineUnder({ x, y }: Point, lines: readonly ReorderLine[]): ReorderLine | undefined {
  const away = ({ element }: ReorderLine) => {
    const { left, right, top, bottom } = element.getBoundingClientRect();
    return Math.max(left - x, 0, x - right) + Math.max(top - y, 0, y - bottom);
  };
  return lines.reduce<ReorderLine | undefined>(
    (nearest, line) => (nearest && away(nearest) <= away(line) ? nearest : line),
    undefined,
  );
}

/** The place that something takes in a list, when it lies on it with these edges. */
export function placeOn(line: ReorderLine, move: Move, edges: Edges): Place {
  const all = line.element.getBoundingClientRect();
  const offset = line.isHorizontal
    ? isReversed()
      ? all.right - edges.right
      : edges.left - all.left
    : edges.top - all.top;
  const own = move.from.list === line.list ? line.ids.indexOf(move.id) : -1;
  const index = placeAt(line.lengths.startsOf(line.ids), offset, own < 0 ? undefined : own);
  return { list: line.list, index: Math.max(line.fixed, index) };
}

const arrows: Record<string, Point> = {
  ArrowUp: { x: 0, y: -1 },
  ArrowDown: { x: 0, y: 1 },
  ArrowLeft: { x: -1, y: 0 },
  ArrowRight: { x: 1, y: 0 },
};

/** Where an arrow key takes a lifted item: to the next place of its list, or over to the next list. */
export function stepWith(
  key: string,
  move: Move,
  lines: readonly ReorderLine[],
  edges: Edges,
): Place | undefined {
  const arrow = arrows[key];
  const line = lines.find(({ list }) => list === move.to.list);
  if (!arrow || !line) return undefined;
  const along = line.isHorizontal ? arrow.x * (isReversed() ? -1 : 1) : arrow.y;
  if (along) {
    const last = line.ids.length - (move.from.list === line.list ? 1 : 0);
    const index = move.to.index + along;
    return index >= line.fixed && index <= last ? { list: line.list, index } : undefined;
  }
  const middle = ({ element }: ReorderLine) => {
    const { left, top, width, height } = element.getBoundingClientRect();
    return (left + width / 2) * arrow.x + (top + height / 2) * arrow.y;
  };
  const from = middle(line);
  const next = lineUnder(
    { x: edges.left, y: edges.top },
    lines.filter((other) => middle(other) > from + 1),
  );
  return next && placeOn(next, move, edges);
}
