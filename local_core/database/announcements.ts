import type { MessageInitShape } from '@bufbuild/protobuf';
import { FieldType } from '~proto/field_pb.ts';
import type { RowsChangePBSchema } from '~proto/row_pb.ts';
import type { Context } from '../engine/context.ts';
import { fieldMessage, fieldsOf, findField } from './fields/field.ts';
import type { Row } from './rows/row.ts';
import { indexOfRow } from './rows/row_order.ts';
import { type DatabaseView, openViewsOf } from './views/database_view.ts';

/** Field ids. */
interface FieldsChange {
  inserted?: readonly string[];
  deleted?: readonly string[];
  updated?: readonly string[];
}

/** Tells every open view of changed fields, with the place that each has there. */
export function postFields(
  context: Context,
  database: number,
  { inserted = [], deleted = [], updated = [] }: FieldsChange,
): void {
  if (inserted.length + deleted.length + updated.length === 0) return;
  for (const view of openViewsOf(context.store, database)) {
    const fields = fieldsOf(context.store, view);
    context.post('DidUpdateFields', view.id, {
      viewId: view.id,
      insertedFields: fields.flatMap((field, index) =>
        inserted.includes(field.id) ? { field: fieldMessage(field), index } : [],
      ),
      deletedFields: deleted.map((fieldId) => ({ fieldId })),
      updatedFields: fields.filter(({ id }) => updated.includes(id)).map(fieldMessage),
    });
  }
}

/** Tells of a field that has changed. The screens then read all of its cells again. */
export function postField(context: Context, asker: DatabaseView, id: string): void {
  postFields(context, asker.database, { updated: [id] });
  context.post('DidUpdateField', id, fieldMessage(findField(context.store, asker, id)));
}

/** Tells every open view of changed rows. */
export function postRows(
  context: Context,
  database: number,
  changeIn: (view: DatabaseView) => MessageInitShape<typeof RowsChangePBSchema>,
): void {
  for (const view of openViewsOf(context.store, database)) {
    context.post('DidUpdateViewRows', view.id, changeIn(view));
  }
}

/**
 * Tells of changed cells in a row, among them the time of its last change. The list of rows learns of it
 * first, since it keeps the cells; `postOrder` then tells of a new place of the row.
 */
export function postCells(
  context: Context,
  asker: DatabaseView,
  row: Row,
  changed: readonly string[],
  postOrder?: () => void,
): void {
  const times = fieldsOf(context.store, asker).filter(
    ({ fieldType }) => fieldType === FieldType.LastEditedTime,
  );
  const fieldIds = [...new Set([...changed, ...times.map(({ id }) => id)])];
  postRows(context, asker.database, () => ({ updatedRows: [{ rowId: row.id, fieldIds }] }));
  postOrder?.();
  for (const fieldId of fieldIds) context.post('DidUpdateCell', `${row.id}:${fieldId}`);
}

/** Moves a row and tells the view. */
export function postRowMove(context: Context, view: DatabaseView, row: Row, move: () => void): void {
  const oldIndex = indexOfRow(context.store, view, row.key);
  move();
  const newIndex = indexOfRow(context.store, view, row.key);
  context.post('DidReorderSingleRow', view.id, { rowId: row.id, oldIndex, newIndex });
}
