/*
 * Keeps deleted rows in temporary tables for as long as there is room, so that they can come back
 * whole. A deletion copies the row, its places and its cells under one number before it takes them
 * away. The way back has a fixed order: returnRow makes the row and its key, returnCells fills it,
 * and forgetRow drops the copy last, because the steps before it read from there. The copies name
 * fields and views by id and not by key, and what no longer has its field is left out on return.
 */
import { ErrorCode } from '~proto/envelope_pb.ts';
import type { FieldType } from '~proto/field_pb.ts';
import { refuse } from '../../engine/refusal.ts';
import type { Store } from '../../store/store.ts';
import { turnCell } from '../fields/change_type.ts';
import { findField } from '../fields/field.ts';
import type { DatabaseView } from '../views/database_view.ts';
import { decodeMeta, type Row } from './row.ts';

/** Deletes a row, and remembers what it was: it may be asked back. */
export function removeRow(store: Store, { key, meta }: Row): void {
  // This number ties the copies below to the row. The page's id is taken out of the encoded meta,
  // since SQL can't look into that.
  const number = store.value<number>(
    `INSERT INTO deleted_rows (id, database, page_id, meta, create_time, edit_time)
     SELECT id, database, ?, meta, create_time, edit_time FROM rows WHERE key = ? RETURNING number`,
    decodeMeta(meta).documentId,
    key,
  );
  const ofFields = 'FROM rows JOIN fields USING (database)';
  // The places remember the row right before: with A at 1, B at 2 and C at 3, deleting C keeps
  // place 3 and the id of B. A field without a cell is kept too, as an empty text with its type,
  // so that a later change of type is still noticed.
  const copies = [
    `deleted_places (row, view, place, previous, moves)
     SELECT ?1, id, place, (
       SELECT rows.id FROM row_order AS others JOIN rows ON rows.key = others.row
       WHERE others.view = own.view AND others.place < own.place ORDER BY others.place DESC LIMIT 1
     ), (SELECT ifnull(max(number), 0) FROM moved_rows)
     FROM row_order AS own JOIN database_views ON key = view WHERE row = ?2`,
    `deleted_cells (row, field, type, content)
     SELECT ?1, fields.id, fields.type, ifnull(content, '') ${ofFields}
     LEFT JOIN cells ON cells.field = fields.key AND cells.row = ?2 WHERE rows.key = ?2`,
    `deleted_former_cells (row, field, type, content, is_written)
     SELECT ?1, fields.id, type_options.type, content, written_types.type IS NOT NULL ${ofFields}
     JOIN type_options ON type_options.field = fields.key
     LEFT JOIN former_cells AS former
       ON former.field = fields.key AND former.row = ?2 AND former.type = type_options.type
     LEFT JOIN written_types
       ON written_types.field = fields.key AND written_types.row = ?2 AND written_types.type = type_options.type
     WHERE rows.key = ?2
       AND EXISTS (SELECT 1 FROM type_options AS other WHERE other.field = fields.key AND other.type <> fields.type)`,
  ];
  for (const copy of copies) store.run(`INSERT INTO ${copy}`, number, key);
  // This has to come before the row itself goes: the inner query finds the fields through it, and
  // would find none afterwards.
  for (const table of ['cells', 'former_cells', 'written_types']) {
    store.run(
      `DELETE FROM ${table}
       WHERE row = ?1 AND field IN (SELECT fields.key FROM rows JOIN fields USING (database) WHERE rows.key = ?1)`,
      key,
    );
  }
  store.run('DELETE FROM rows WHERE key = ?', key);
}

/** How many bytes the temporary tables may take. They hold little but deleted rows, without the rows' pages. */
const mostKept = 2 ** 25;

/** Forgets the oldest deleted rows when there are too many to keep. Says whether any are forgotten now. */
export function forgetOldRows(store: Store): boolean {
  const pageSize = store.value<number>('PRAGMA temp.page_size')!;
  // Free pages still count in page_count, so they are taken off; otherwise deleting would not seem
  // to help. With pages of 4096 bytes the limit is 8192 pages: 9000 pages of which 1000 are free
  // are still few enough.
  const isTooMuch = () =>
    (store.value<number>('PRAGMA temp.page_count')! - store.value<number>('PRAGMA temp.freelist_count')!) *
      pageSize >
    mostKept;
  let isAnyForgotten = false;
  const sql = 'DELETE FROM deleted_rows WHERE number = (SELECT min(number) FROM deleted_rows)';
  // Measures again after each row. The count of deleted rows ends the loop when none is left, even
  // if the tables are still too big.
  while (isTooMuch() && store.run(sql) > 0) isAnyForgotten = true;
  return isAnyForgotten;
}

export const forgetRow = (store: Store, { id }: Row) =>
  store.run('DELETE FROM deleted_rows WHERE id = ?', id);

/** Puts a deleted row into its table again. It has no cells yet, and stands in no view. */
export function returnRow(store: Store, { database }: DatabaseView, id: string): Row {
  // The key is not copied but given anew, so whatever refers to the row by key has to use the
  // returned one. A row of another database is refused like an unknown one.
  return (
    store.row<Row>(
      `INSERT INTO rows (id, database, meta, create_time, edit_time)
       SELECT id, database, meta, create_time, edit_time FROM deleted_rows WHERE id = ? AND database = ?
       RETURNING key, id, meta`,
      id,
      database,
    ) ?? refuse(ErrorCode.RecordNotFound, "This row can't be brought back any more.")
  );
}

/**
 * Gives a restored row its cells back. Where the field has another type by now, the cell is converted. Returns the ids
 * of the fields that have got new options by this.
 */
export function returnCells(store: Store, view: DatabaseView, row: Row): string[] {
  const number = store.value<number>('SELECT number FROM deleted_rows WHERE id = ?', row.id);
  const copies = [
    `cells (field, row, content)
     SELECT key, ?1, content FROM deleted_cells JOIN fields ON id = field WHERE row = ?2 AND content <> ''`,
    `former_cells (field, row, type, content)
     SELECT key, ?1, deleted.type, content FROM deleted_former_cells AS deleted JOIN fields ON id = field
     WHERE row = ?2 AND content IS NOT NULL`,
    `written_types (field, row, type, database)
     SELECT key, ?1, deleted.type, database FROM deleted_former_cells AS deleted JOIN fields ON id = field
     WHERE row = ?2 AND is_written`,
  ];
  // The contents go back as they were, still in the type that the field had at the deletion. Only
  // the query below finds the fields whose type differs now.
  for (const copy of copies) store.run(`INSERT INTO ${copy}`, row.key, number);
  // The filter does the work as well: it converts each such cell, and keeps the field only if
  // turnCell says so. `hasHadType` tells whether the field had already known its present type when
  // the row was deleted; SQL gives that as 0 or 1.
  return store
    .rows<{ id: string; type: FieldType; hasHadType: number }>(
      `SELECT id, deleted.type, EXISTS (
         SELECT 1 FROM deleted_former_cells AS former
         WHERE former.row = deleted.row AND former.field = deleted.field AND former.type = fields.type
       ) AS hasHadType
       FROM deleted_cells AS deleted JOIN fields ON id = field WHERE row = ? AND deleted.type <> fields.type`,
      number,
    )
    .filter(({ id, type, hasHadType }) =>
      turnCell(store, view, findField(store, view, id), row, { type, hasHadType: hasHadType === 1 }),
    )
    .map(({ id }) => id);
}
