import { create, fromBinary, type MessageInitShape, type UnknownField } from '@bufbuild/protobuf';
import { BinaryReader, sizeDelimitedEncode, WireType } from '@bufbuild/protobuf/wire';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { type RowMetaPB, RowMetaPBSchema } from '~proto/row_pb.ts';
import { encode } from '../../engine/encoded.ts';
import { refuse } from '../../engine/refusal.ts';
import type { Store } from '../../store/store.ts';
import type { DatabaseView } from '../views/database_view.ts';

export interface Row {
  key: number;
  id: string;
  meta: Uint8Array;
}

/** The row; refuses an unknown one. For a deleted row that can be restored, the refusal carries its `RowMetaPB`. */
export function findRow(store: Store, view: DatabaseView, id: string): Row {
  const isMeant = 'WHERE id = ? AND database = ?';
  const row = store.row<Row>(`SELECT key, id, meta FROM rows ${isMeant}`, id, view.database);
  if (row) return row;
  const meta = store.value<Uint8Array>(`SELECT meta FROM deleted_rows ${isMeant}`, id, view.database);
  const payload = meta && encode(RowMetaPBSchema, decodeMeta(meta));
  return refuse(ErrorCode.RecordNotFound, "This row can't be found.", payload);
}

/** The message in the form in which the store keeps it: with its length in front. */
export function encodeMeta(meta: MessageInitShape<typeof RowMetaPBSchema>): Uint8Array {
  return sizeDelimitedEncode(RowMetaPBSchema, create(RowMetaPBSchema, meta));
}

export function decodeMeta(meta: Uint8Array): RowMetaPB {
  return fromBinary(RowMetaPBSchema, new BinaryReader(meta).bytes());
}

/**
 * An SQL expression for the metas of many rows, joined as they stand in a message whose member `no` is a
 * list of them. Building each message would take twenty times as long.
 */
export const joinedMetas = (no: number) =>
  `CAST(group_concat(rows.meta, char(${(no << 3) | WireType.LengthDelimited}) ORDER BY place) AS BLOB)`;

/** Gives a message such rows. They are written as a member is that the schema doesn't know. */
export function withMetas<Members extends object>(
  message: Members,
  no: number,
  metas: Uint8Array | null | undefined,
): Members & { $unknown?: UnknownField[] } {
  return metas
    ? { ...message, $unknown: [{ no, wireType: WireType.LengthDelimited, data: metas }] }
    : message;
}
