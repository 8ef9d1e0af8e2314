import { ErrorCode } from '~proto/envelope_pb.ts';
import { type OrderObjectPositionPB, OrderObjectPositionTypePB } from '~proto/field_pb.ts';
import { refuse } from '../../engine/refusal.ts';
import { type OrderedList, placeAtEnd, placeBehind } from '../../store/ordered_list.ts';
import type { Store } from '../../store/store.ts';
import { type DatabaseView, viewsOf } from '../views/database_view.ts';
import { findRow, type Row } from './row.ts';

type Side = 'before' | 'after';

/** Puts a new row into every view: as asked in one of them, at the end of the others. */
export function placeNewRow(
  store: Store,
  asker: DatabaseView,
  row: number,
  position: OrderObjectPositionPB | undefined,
): void {
  for (const view of viewsOf(store, asker.database)) {
    put(store, view, row, placeAt(store, view, view.key === asker.key ? position : undefined));
  }
}

/**
 * Puts a deleted row back into every view: at its old place, or right before the row that has this now. In a view that
 * was made since, it comes last.
 */
export function placeAgain(store: Store, database: number, row: Row): void {
  for (const view of viewsOf(store, database)) {
    const former = store.row<FormerPlace>(
      `SELECT place, previous, moves FROM deleted_places JOIN deleted_rows ON number = row
       WHERE id = ? AND view = ?`,
      row.id,
      view.id,
    );
    if (!former) {
      put(store, view, row.key, placeAtEnd(store, rowsOf(view)));
      continue;
    }
    const behindPrevious = placeBehindPrevious(store, view, former);
    put(store, view, row.key, behindPrevious ?? freePlace(store, view, former.place));
    if (behindPrevious !== undefined) noteMove(store, view, row);
  }
}

interface FormerPlace {
  readonly place: number;
  /** The id of the row before it. */
  readonly previous: string | null;
  /** The number of the last move before it was deleted. */
  readonly moves: number;
}

/**
 * The place right behind the row that stood before, when nothing but rows that were moved since parts it from the old place:
 * those that came back from elsewhere may be on the wrong side of that.
 */
function placeBehindPrevious(
  store: Store,
  view: DatabaseView,
  { place, previous, moves }: FormerPlace,
): number | undefined {
  const before = store.row<{ row: number; place: number }>(
    'SELECT row, place FROM row_order JOIN rows ON key = row WHERE view = ? AND id = ?',
    view.key,
    previous,
  );
  if (previous !== null && !before) return undefined;
  const between = `SELECT 1 FROM row_order JOIN rows ON key = row
     WHERE view = ?1 AND place BETWEEN min(?2, ?3) AND max(?2, ?3) AND (row IS NOT ?4 OR place >= ?2)`;
  const isPast = store.value<number>(
    `SELECT EXISTS (${between}) AND NOT EXISTS (
       ${between} AND NOT EXISTS (SELECT 1 FROM moved_rows WHERE view = ?5 AND row = rows.id AND number > ?6)
     )`,
    view.key,
    place,
    before?.place ?? Number.NEGATIVE_INFINITY,
    before?.row,
    view.id,
    moves,
  );
  return isPast ? placeBehind(store, rowsOf(view), before?.row) : undefined;
}

/** The place itself if it is free, or one before it that is still behind the previous row, also a deleted one. */
function freePlace(store: Store, view: DatabaseView, place: number): number {
  const there = store.value<number>(
    'SELECT row FROM row_order WHERE view = ? AND place = ?',
    view.key,
    place,
  );
  if (there === undefined) return place;
  const previous = store.value<number | null>(
    `SELECT max(place) FROM (
       SELECT max(place) AS place FROM row_order WHERE view = ?1 AND place < ?3
       UNION ALL SELECT max(place) FROM deleted_places WHERE view = ?2 AND place < ?3)`,
    view.key,
    view.id,
    place,
  );
  if (typeof previous !== 'number') return place - 1;
  const before = (previous + place) / 2;
  return before > previous && before < place ? before : placeBeside(store, view, there, 'before');
}

/** Puts a new row right behind another one, in every view. */
export function placeRowBehind(store: Store, database: number, row: number, neighbour: number): void {
  for (const view of viewsOf(store, database)) {
    put(store, view, row, placeBehind(store, rowsOf(view), neighbour));
  }
}

/** Moves a row to the place of another one. That one goes to the side from which the row has come. */
export function moveTo(store: Store, view: DatabaseView, row: Row, target: Row): void {
  const isBefore = placeOf(store, view, row.key) < placeOf(store, view, target.key);
  moveBeside(store, view, row, target, isBefore ? 'after' : 'before');
}

/** Moves a row beside another one. */
export function moveBeside(
  store: Store,
  view: DatabaseView,
  row: Pick<Row, 'key' | 'id'>,
  neighbour: Pick<Row, 'key'>,
  side: Side,
): void {
  if (row.key === neighbour.key) return;
  const place = placeBeside(store, view, neighbour.key, side);
  store.run('UPDATE row_order SET place = ? WHERE view = ? AND row = ?', place, view.key, row.key);
  noteMove(store, view, row);
}

/** So that deleted rows come back on the right side of this one. */
function noteMove(store: Store, view: DatabaseView, { id }: Pick<Row, 'id'>): void {
  store.run(
    `INSERT INTO moved_rows (view, row)
     SELECT ?1, ?2 WHERE EXISTS (SELECT 1 FROM deleted_places WHERE view = ?1)`,
    view.id,
    id,
  );
}

/** How many rows of the view stand before this one. */
export function indexOfRow(store: Store, view: DatabaseView, row: number): number {
  const place = placeOf(store, view, row);
  // Most new rows go to the end, and every row of the database is in the view.
  if (place === store.value<number>('SELECT max(place) FROM row_order WHERE view = ?', view.key)) {
    return store.value<number>('SELECT row_count - 1 FROM databases WHERE key = ?', view.database)!;
  }
  return store.value<number>('SELECT count(*) FROM row_order WHERE view = ? AND place < ?', view.key, place)!;
}

const rowsOf = (view: DatabaseView): OrderedList => ({
  table: 'row_order',
  id: 'row',
  where: 'view = ?',
  values: [view.key],
  beforeSpread: (store) => spreadDeletedRows(store, view),
});

/** Renumbers the places of deleted rows along with the others, so that each still belongs between the same rows. */
function spreadDeletedRows(store: Store, view: DatabaseView): void {
  store.run(
    `WITH
       both (deleted, place) AS (
         SELECT NULL, place FROM row_order WHERE view = ?1
         UNION ALL SELECT row, place FROM deleted_places WHERE view = ?2
       ),
       spread AS MATERIALIZED (
         SELECT deleted, count(*) FILTER (WHERE deleted IS NULL) OVER before
           + row_number() OVER before / (count(*) OVER () + 1.0)
           + max(place) FILTER (WHERE deleted IS NULL) OVER () AS position
         FROM both WINDOW before AS (ORDER BY place, deleted ROWS UNBOUNDED PRECEDING)
       )
     UPDATE deleted_places SET place = position FROM spread WHERE view = ?2 AND row = deleted`,
    view.key,
    view.id,
  );
}

function placeAt(store: Store, view: DatabaseView, position: OrderObjectPositionPB | undefined): number {
  const neighbour = () => findRow(store, view, position?.objectId ?? '').key;
  switch (position?.position) {
    case OrderObjectPositionTypePB.Start:
      return placeBehind(store, rowsOf(view), undefined);
    case OrderObjectPositionTypePB.Before:
      return placeBeside(store, view, neighbour(), 'before');
    case OrderObjectPositionTypePB.After:
      return placeBeside(store, view, neighbour(), 'after');
    case OrderObjectPositionTypePB.End:
    case undefined:
      return placeAtEnd(store, rowsOf(view));
    default:
      return refuse(ErrorCode.InvalidParams, 'There is no such place for a row.');
  }
}

function placeOf(store: Store, view: DatabaseView, row: number): number {
  return store.value<number>('SELECT place FROM row_order WHERE row = ? AND view = ?', row, view.key)!;
}

/** A free place between a row and its neighbour on that side. */
function placeBeside(store: Store, view: DatabaseView, row: number, side: Side): number {
  if (side === 'after') return placeBehind(store, rowsOf(view), row);
  const sql = 'SELECT row FROM row_order WHERE view = ? AND place < ? ORDER BY place DESC LIMIT 1';
  return placeBehind(store, rowsOf(view), store.value<number>(sql, view.key, placeOf(store, view, row)));
}

function put(store: Store, view: DatabaseView, row: number, place: number): void {
  store.run('INSERT INTO row_order (view, place, row) VALUES (?, ?, ?)', view.key, place, row);
}
