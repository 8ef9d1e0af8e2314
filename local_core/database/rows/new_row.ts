import type { MessageInitShape } from '@bufbuild/protobuf';
import type { RowMetaPBSchema } from '~proto/row_pb.ts';
import type { Context } from '../../engine/context.ts';
import { newId } from '../../engine/ids.ts';
import { encodeMeta, type Row } from './row.ts';

/**
 * Makes a row that stands in no view yet, with the id of a page of its own. `like` is a row that it looks
 * like.
 */
export function makeRow(
  { store, now }: Context,
  database: number,
  like: MessageInitShape<typeof RowMetaPBSchema> = { isDocumentEmpty: true },
): Row {
  const id = newId();
  const { icon, cover, isDocumentEmpty } = like;
  const meta = encodeMeta({ id, documentId: newId(), icon, cover, isDocumentEmpty });
  const sql = `
    INSERT INTO rows (id, database, meta, create_time, edit_time) VALUES (?1, ?2, ?3, ?4, ?4) RETURNING key`;
  return { key: store.value<number>(sql, id, database, meta, now)!, id, meta };
}
