/*
 * Works the core's reports of deleted, inserted, changed and reordered rows into the list a view
 * holds. Rows are matched by id alone, and ids the list doesn't know are passed over when
 * deleting, ordering or moving.
 */
import { moveTo } from '~/base/move_to.ts';
import type { InsertedRowPB, ReorderSingleRowPB, RowMetaPB, RowsChangePB } from '~proto/row_pb.ts';
import type { RowInfo } from './row_info.ts';

type Rows = readonly RowInfo[];

export const rowOf = (rowMeta: RowMetaPB): RowInfo => ({ rowId: rowMeta.id, rowMeta });

export function changeRows(rows: Rows, { deletedRows, insertedRows, updatedRows }: RowsChangePB): Rows {
  // A later update of the same row wins over an earlier one.
  const changed = new Map(updatedRows.flatMap(({ rowMeta }) => (rowMeta ? [[rowMeta.id, rowMeta]] : [])));
  // Deleting comes first, so the indexes of inserted rows count in a list without the deleted
  // ones.
  const left = insertRows(deleteRows(rows, deletedRows), insertedRows);
  return changed.size === 0
    ? left
    : left.map((row) => {
        const rowMeta = changed.get(row.rowId);
        // An unchanged row stays the same object.
        return rowMeta ? rowOf(rowMeta) : row;
      });
}

export function deleteRows(rows: Rows, rowIds: readonly string[]): Rows {
  if (rowIds.length === 0) return rows;
  // One row is mostly all, and in a long table a look into the set takes longer than comparing.
  if (rowIds.length === 1) return rows.filter(({ rowId }) => rowId !== rowIds[0]);
  const deleted = new Set(rowIds);
  return rows.filter(({ rowId }) => !deleted.has(rowId));
}

/** A row that is known already goes to its new place; none is ever there twice. */
export function insertRows(rows: Rows, inserted: readonly InsertedRowPB[]): Rows {
  if (inserted.length === 0) return rows;
  const metas = inserted.flatMap(({ rowMeta }) => rowMeta ?? []);
  const list = [
    ...deleteRows(
      rows,
      metas.map(({ id }) => id),
    ),
  ];
  // Inserted one after another, so each index counts the rows put in before it.
  for (const { rowMeta, index = 0 } of inserted) if (rowMeta) list.splice(index, 0, rowOf(rowMeta));
  return list;
}

export function orderRows(rows: Rows, rowIds: readonly string[]): Rows {
  const byId = new Map(rows.map((row) => [row.rowId, row]));
  // A row that `rowIds` doesn't name drops out of the list.
  return rowIds.flatMap((rowId) => byId.get(rowId) ?? []);
}

export function moveRow(rows: Rows, { rowId, newIndex }: ReorderSingleRowPB): Rows {
  const index = rows.findIndex((row) => row.rowId === rowId);
  return index < 0 ? rows : moveTo(rows, index, newIndex);
}
