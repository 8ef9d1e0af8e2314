import { fromBinary } from '@bufbuild/protobuf';
import { BinaryReader, WireType } from '@bufbuild/protobuf/wire';
import { type DatabasePB, DatabasePBSchema } from '~proto/database_pb.ts';
import { type RowMetaPB, RowMetaPBSchema } from '~proto/row_pb.ts';
import type { RowInfo } from './row_info.ts';

/**
 * Reads a database without unpacking its rows: with 100,000 of them that would take a third of a second,
 * and only a few are ever looked at.
 */
export function readDatabase(bytes: Uint8Array): { database: DatabasePB; rows: RowInfo[] } {
  const { rows, rest } = splitRows(bytes, DatabasePBSchema.field.rows.number);
  return { database: fromBinary(DatabasePBSchema, rest), rows };
}

/** Reads a message but for its rows, which stay packed. */
export function splitRows(bytes: Uint8Array, rowsMember: number): { rows: RowInfo[]; rest: Uint8Array } {
  const text = new TextDecoder('latin1').decode(bytes);
  const rows: RowInfo[] = [];
  const others: Uint8Array[] = [];
  const reader = new BinaryReader(bytes);
  while (reader.pos < reader.len) {
    const start = reader.pos;
    const [member, wireType] = reader.tag();
    if (member === rowsMember) {
      const length = reader.uint32();
      rows.push(new PackedRow(bytes, text, reader.pos, reader.pos + length));
      reader.pos += length;
    } else {
      reader.skip(wireType, member);
      others.push(bytes.subarray(start, reader.pos));
    }
  }
  return { rows, rest: joined(others) };
}

/** What stands before a short id, the first member of a row's record. */
const idTag = (RowMetaPBSchema.field.id.number << 3) | WireType.LengthDelimited;

/** A row whose record is read when it is first looked at. */
class PackedRow implements RowInfo {
  readonly rowId: string;
  #meta: RowMetaPB | undefined;

  constructor(
    private readonly bytes: Uint8Array,
    text: string,
    private readonly start: number,
    private readonly end: number,
  ) {
    const length = bytes[start + 1]!;
    const isShort = bytes[start] === idTag && length < 0x80;
    this.rowId = isShort ? text.slice(start + 2, start + 2 + length) : this.rowMeta.id;
  }

  get rowMeta(): RowMetaPB {
    return (this.#meta ??= fromBinary(RowMetaPBSchema, this.bytes.subarray(this.start, this.end)));
  }
}

function joined(parts: readonly Uint8Array[]): Uint8Array {
  const all = new Uint8Array(parts.reduce((length, part) => length + part.length, 0));
  let at = 0;
  for (const part of parts) {
    all.set(part, at);
    at += part.length;
  }
  return all;
}
