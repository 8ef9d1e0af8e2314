import { FieldType } from '~proto/field_pb.ts';
import type { Context } from '../../engine/context.ts';
import type { Store } from '../../store/store.ts';
import { postCells } from '../announcements.ts';
import { watchBoards } from '../boards/board_watch.ts';
import type { Field } from '../fields/field.ts';
import { checkLength } from '../length_limit.ts';
import type { Row } from '../rows/row.ts';
import type { DatabaseView } from '../views/database_view.ts';

/** Columns of `rows` that cells show in place of a content of their own. */
export const timeColumns: Partial<Record<FieldType, string>> = {
  [FieldType.LastEditedTime]: 'edit_time',
  [FieldType.CreatedTime]: 'create_time',
};

/** The content of a cell; empty when it has no value. */
export function readContent(store: Store, field: Field, row: Row): string {
  const time = timeColumns[field.fieldType];
  if (time) return String(store.value<number>(`SELECT ${time} FROM rows WHERE key = ?`, row.key));
  return store.value('SELECT content FROM cells WHERE field = ? AND row = ?', field.key, row.key) ?? '';
}

export function writeContent(store: Store, field: Field, row: Pick<Row, 'key'>, content: string): void {
  // What it held before its field had this type is now out of date.
  store.run('DELETE FROM former_cells WHERE field = ? AND row = ?', field.key, row.key);
  if (content) {
    const sql = 'INSERT OR REPLACE INTO cells (field, row, content) VALUES (?, ?, ?)';
    store.run(sql, field.key, row.key, checkLength(content));
  } else {
    store.run('DELETE FROM cells WHERE field = ? AND row = ?', field.key, row.key);
  }
}

/** As `writeContent`, for a change that counts as the row's last one. */
export function editContent({ store, now }: Context, field: Field, row: Row, content: string): void {
  writeContent(store, field, row, content);
  store.run('UPDATE rows SET edit_time = ? WHERE key = ?', now, row.key);
}

/** Writes a cell and tells of it. `content` makes the new content of the present one. */
export function changeCell(
  context: Context,
  view: DatabaseView,
  field: Field,
  row: Row,
  content: (present: string) => string,
): void {
  const postGroups = watchBoards(context, view, ({ key }) => (key === field.key ? [row.key] : []));
  editContent(context, field, row, content(readContent(context.store, field, row)));
  postCells(context, view, row, [field.id]);
  postGroups();
}
