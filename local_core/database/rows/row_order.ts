import { ErrorCode } from '~proto/envelope_pb.ts';
import { type OrderObjectPositionPB, OrderObjectPositionTypePB } from '~proto/field_pb.ts';
import { refuse } from '../../engine/refusal.ts';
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
    put(store, view, row, view.key === asker.key ? placeAt(store, view, position) : endOf(store, view));
  }
}

/** Puts a new row right behind another one, in every view. */
export function placeBehind(store: Store, database: number, row: number, neighbour: number): void {
  for (const view of viewsOf(store, database)) {
    put(store, view, row, placeBeside(store, view, neighbour, 'after'));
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
  row: Pick<Row, 'key'>,
  neighbour: Pick<Row, 'key'>,
  side: Side,
): void {
  if (row.key === neighbour.key) return;
  const place = placeBeside(store, view, neighbour.key, side);
  store.run('UPDATE row_order SET place = ? WHERE view = ? AND row = ?', place, view.key, row.key);
}

/** How many rows of the view stand before this one. */
export function indexOfRow(store: Store, view: DatabaseView, row: number): number {
  const place = placeOf(store, view, row);
  // Most new rows go to the end, and every row of the database is in the view.
  if (place === lastPlace(store, view)) {
    return store.value<number>('SELECT row_count - 1 FROM databases WHERE key = ?', view.database)!;
  }
  return store.value<number>('SELECT count(*) FROM row_order WHERE view = ? AND place < ?', view.key, place)!;
}

function placeAt(store: Store, view: DatabaseView, position: OrderObjectPositionPB | undefined): number {
  const neighbour = () => findRow(store, view, position?.objectId ?? '').key;
  switch (position?.position) {
    case OrderObjectPositionTypePB.Start:
      return (store.value<number>('SELECT min(place) FROM row_order WHERE view = ?', view.key) ?? 0) - 1;
    case OrderObjectPositionTypePB.Before:
      return placeBeside(store, view, neighbour(), 'before');
    case OrderObjectPositionTypePB.After:
      return placeBeside(store, view, neighbour(), 'after');
    case OrderObjectPositionTypePB.End:
    case undefined:
      return endOf(store, view);
    default:
      return refuse(ErrorCode.InvalidParams, 'There is no such place for a row.');
  }
}

const endOf = (store: Store, view: DatabaseView) => lastPlace(store, view) + 1;

function lastPlace(store: Store, view: DatabaseView): number {
  return store.value<number>('SELECT max(place) FROM row_order WHERE view = ?', view.key) ?? 0;
}

function placeOf(store: Store, view: DatabaseView, row: number): number {
  return store.value<number>('SELECT place FROM row_order WHERE row = ? AND view = ?', row, view.key)!;
}

/** A free place between a row and its neighbour on that side. */
function placeBeside(store: Store, view: DatabaseView, row: number, side: Side): number {
  const own = placeOf(store, view, row);
  const next =
    side === 'after'
      ? store.value<number | null>(
          'SELECT min(place) FROM row_order WHERE view = ? AND place > ?',
          view.key,
          own,
        )
      : store.value<number | null>(
          'SELECT max(place) FROM row_order WHERE view = ? AND place < ?',
          view.key,
          own,
        );
  if (typeof next !== 'number') return side === 'after' ? own + 1 : own - 1;
  const middle = (own + next) / 2;
  if (middle !== own && middle !== next) return middle;
  spread(store, view);
  return placeBeside(store, view, row, side);
}

/** Makes room between all rows, after some fifty were put between the same two. */
function spread(store: Store, view: DatabaseView): void {
  // Behind the present ones, since no two rows may share a place on the way.
  store.run(
    `UPDATE row_order SET place = spread.place
     FROM (
       SELECT row, row_number() OVER (ORDER BY place) + (SELECT max(place) FROM row_order WHERE view = ?1) AS place
       FROM row_order WHERE view = ?1
     ) AS spread
     WHERE row_order.view = ?1 AND row_order.row = spread.row`,
    view.key,
  );
}

function put(store: Store, view: DatabaseView, row: number, place: number): void {
  store.run('INSERT INTO row_order (view, place, row) VALUES (?, ?, ?)', view.key, place, row);
}
