/*
 * Keeps the order of the fields in a view. A screen's wish becomes an index through indexAt, and
 * moveField writes that index as places in view_fields, for one view at a time.
 */
import { ErrorCode } from '~proto/envelope_pb.ts';
import { type OrderObjectPositionPB, OrderObjectPositionTypePB } from '~proto/field_pb.ts';
import { refuse } from '../../engine/refusal.ts';
import type { Store } from '../../store/store.ts';
import type { DatabaseView } from '../views/database_view.ts';
import { type Field, fieldsOf, findField } from './field.ts';

/** Moves a field of the view to an index. Nothing ever stands before the primary field. */
export function moveField(store: Store, view: DatabaseView, field: Pick<Field, 'key'>, index: number): void {
  // The field is taken out first, so the index counts among the others only.
  const order = fieldsOf(store, view)
    .map(({ key }) => key)
    .filter((key) => key !== field.key);
  // An index of 0 becomes 1, which keeps the primary field first. One beyond the end appends.
  order.splice(Math.max(index, 1), 0, field.key);
  const sql = 'UPDATE view_fields SET place = ? WHERE view = ? AND field = ?';
  // All places are written anew, from 0 without gaps.
  for (const [place, key] of order.entries()) store.run(sql, place, view.key, key);
}

/** The index at which a new field goes. */
export function indexAt(
  store: Store,
  view: DatabaseView,
  position: OrderObjectPositionPB | undefined,
): number {
  // Refuses when the view has no field with that id, also when the position names none.
  const indexOfNeighbour = () => {
    const neighbour = findField(store, view, position?.objectId ?? '');
    return fieldsOf(store, view).findIndex(({ key }) => key === neighbour.key);
  };
  switch (position?.position) {
    case OrderObjectPositionTypePB.Start:
      // The primary field is at 0, so moveField turns this into 1.
      return 0;
    case OrderObjectPositionTypePB.Before:
      return indexOfNeighbour();
    case OrderObjectPositionTypePB.After:
      return indexOfNeighbour() + 1;
    case OrderObjectPositionTypePB.End:
    case undefined:
      return fieldsOf(store, view).length;
    default:
      return refuse(ErrorCode.InvalidParams, 'There is no such place for a field.');
  }
}
