import type { Store } from '../../store/store.ts';
import type { DatabaseView } from '../views/database_view.ts';
import { rowsInGroups } from './groups.ts';

/** Where a row stands on a board. A row with several choices has several places. */
export interface Place {
  group: string;
  /** The row's id. */
  row: string;
  /** The row's place in the view. */
  place: number;
  /** The key of the row before it in the group, where that was asked for. */
  previous?: number | undefined;
}

/** The places of some rows, whose keys are given. */
export function placesOf(
  store: Store,
  view: DatabaseView,
  rows: readonly number[],
  withPrevious = false,
): Place[] {
  if (rows.length === 0) return [];
  // The plus makes SQLite look up the few rows in place of reading all.
  const asked = '+row_order.view = ?1 AND row_order.row IN (SELECT value FROM json_each(?2))';
  const places = store.rows<Place>(
    `SELECT group_id AS "group", rows.id AS row, place
     FROM (${rowsInGroups(asked)}) AS places JOIN rows ON rows.key = places.row ORDER BY place`,
    view.key,
    JSON.stringify(rows),
  );
  if (withPrevious)
    for (const place of places) place.previous = lastInGroup(store, view, place.group, place.place);
  return places;
}

/** The key of a group's last row, or of its last one before a place. */
export function lastInGroup(
  store: Store,
  view: DatabaseView,
  group: string,
  before = Number.POSITIVE_INFINITY,
): number | undefined {
  return store.value<number>(
    `SELECT row FROM (${rowsInGroups('row_order.view = ?1 AND row_order.place < ?3')})
     WHERE group_id = ?2 ORDER BY place DESC LIMIT 1`,
    view.key,
    group,
    before,
  );
}

/** The indexes of some places of one group, which are given in order. */
export function indexesOf(store: Store, view: DatabaseView, places: readonly Place[]): number[] {
  let index = -1;
  let last = Number.NEGATIVE_INFINITY;
  return places.map(({ group, place }) => {
    const between = 'row_order.view = ?1 AND row_order.place > ?3 AND row_order.place < ?4';
    const sql = `SELECT count(*) FROM (${rowsInGroups(between)}) WHERE group_id = ?2`;
    index += 1 + store.value<number>(sql, view.key, group, last, place)!;
    last = place;
    return index;
  });
}

/** The places that are in the first list and not in the second. */
export function withoutPlaces(places: readonly Place[], others: readonly Place[]): Place[] {
  const isSame = (a: Place, b: Place) => a.group === b.group && a.row === b.row && a.previous === b.previous;
  return places.filter((place) => !others.some((other) => isSame(place, other)));
}
