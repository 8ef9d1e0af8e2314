import type { Store } from '../../store/store.ts';
import type { DatabaseView } from '../database_view.ts';
import { rowsInGroups } from './groups.ts';

/** Where a row stands on a board. A row with several choices has several places. */
export interface Place {
  group: string;
  /** The row's id. */
  row: string;
  /** The row's place in the group; 0 where only the group was asked for. */
  index: number;
}

/** The places of some rows, whose keys are given. To know their index takes a look at the whole board. */
export function placesOf(
  store: Store,
  view: DatabaseView,
  rows: readonly number[],
  withIndex: boolean,
): Place[] {
  if (rows.length === 0) return [];
  const isAsked = 'row IN (SELECT value FROM json_each(?2))';
  // The plus makes SQLite look up the few rows in place of reading all.
  const places = withIndex
    ? `SELECT row, group_id, row_number() OVER (PARTITION BY group_id ORDER BY place) - 1 AS "index"
       FROM (${rowsInGroups()})`
    : `SELECT row, group_id, 0 AS "index" FROM (${rowsInGroups(`+row_order.view = ?1 AND row_order.${isAsked}`)})`;
  return store.rows<Place>(
    `SELECT group_id AS "group", rows.id AS row, "index"
     FROM (${places}) AS places JOIN rows ON rows.key = places.row
     WHERE places.${isAsked} ORDER BY "index"`,
    view.key,
    JSON.stringify(rows),
  );
}

/** The places that are in the first list and not in the second. */
export function withoutPlaces(places: readonly Place[], others: readonly Place[]): Place[] {
  const isSame = (a: Place, b: Place) => a.group === b.group && a.row === b.row && a.index === b.index;
  return places.filter((place) => !others.some((other) => isSame(place, other)));
}
