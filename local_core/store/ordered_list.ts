import type { Bindable, Store } from './store.ts';

/**
 * Rows that stand in an order of their own, such as the children of one page. Their order is that of the
 * column `place`, a number with gaps: a newcomer goes between two others without moving them.
 */
export interface OrderedList {
  table: string;
  /** The column that names a member. */
  id: 'id' | 'row';
  /** Which rows belong to the list, with `values` for its `?`. */
  where: string;
  values: Bindable[];
  /** Called before all members get new places: 1, 2, 3 … behind the last place that there was. */
  beforeSpread?(store: Store): void;
}

/** Newcomers that follow each other into one gap lie this close, so that it has room for thousands. */
const closest = 2 ** -14;

/** The place behind all others. */
export function placeAtEnd(store: Store, { table, where, values }: OrderedList): number {
  const last = store.value<number | null>(`SELECT max(place) FROM ${table} WHERE ${where}`, ...values);
  return (last ?? 0) + 1;
}

/** The place right behind the member with that id, or before all others when it is undefined. */
export function placeBehind(store: Store, list: OrderedList, id: string | number | undefined): number {
  const { table, id: column, where, values } = list;
  const previous =
    id === undefined
      ? undefined
      : store.value<number>(`SELECT place FROM ${table} WHERE ${where} AND ${column} = ?`, ...values, id);
  const next = store.value<number | null>(
    `SELECT min(place) FROM ${table} WHERE ${where} AND place > ?`,
    ...values,
    previous ?? Number.NEGATIVE_INFINITY,
  );
  if (next === undefined || next === null) return (previous ?? 0) + 1;
  if (previous === undefined) return next - 1;
  const place = previous + Math.min((next - previous) / 2, closest);
  if (place > previous && place < next) return place;
  spread(store, list);
  return placeBehind(store, list, id);
}

/** Makes equal room between all members, behind the present places: no two may share one on the way. */
function spread(store: Store, { table, id, where, values, beforeSpread }: OrderedList): void {
  beforeSpread?.(store);
  store.run(
    `WITH spread AS MATERIALIZED (
       SELECT ${id} AS member, row_number() OVER (ORDER BY place) + max(place) OVER () AS position
       FROM ${table} WHERE ${where}
     )
     UPDATE ${table} SET place = position FROM spread WHERE ${where} AND ${id} = member`,
    ...values,
    ...values,
  );
}
