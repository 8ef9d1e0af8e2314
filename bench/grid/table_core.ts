/*
 * Answers the requests for a table of 100,000 rows and 12 fields from arithmetic. Row and field
 * ids carry their numbers, so a cell's text can be worked out from the ids in the request. Only
 * changed cells are kept, in a map that reads look at first.
 */
import { fromBinary } from '@bufbuild/protobuf';
import { notificationKinds } from '~/bridge/protocol/notifications.ts';
import { CellChangesetPBSchema, CellIdPBSchema, CellPBSchema } from '~proto/cell_pb.ts';
import { DatabasePBSchema } from '~proto/database_pb.ts';
import { RepeatedFieldPBSchema, RepeatedFieldSettingsPBSchema } from '~proto/field_pb.ts';
import { encode, serveAnswers } from '../serve_answers.ts';
import { cellText, fieldCount, rowCount } from './sample_table.ts';

// Runs in a worker and answers as the core does, with a table that is worked out and not stored.

const text = new TextEncoder();

const fields = Array.from({ length: fieldCount }, (_, field) => ({
  id: `field-${field}`,
  name: `Field ${field}`,
  isPrimary: field === 0,
}));
/**
 * id('row', 7) gives row-0000-0000-00000007. The eight padded digits at the end are what GetCell
 * cuts off to get the number back, so padding and slice must change together.
 */
const id = (kind: string, row: number) => `${kind}-0000-0000-${String(row).padStart(8, '0')}`;
const rows = Array.from({ length: rowCount }, (_, row) => ({
  id: id('row', row),
  documentId: id('doc', row),
}));
/**
 * Changed texts by `rowId:fieldId`, the same key that the notification carries as its id.
 */
const written = new Map<string, string>();

const post = serveAnswers({
  GetDatabase: () =>
    encode(DatabasePBSchema, {
      id: 'database',
      rows,
      fields: fields.map((field) => ({ fieldId: field.id })),
    }),
  GetFields: () => encode(RepeatedFieldPBSchema, { items: fields }),
  GetAllFieldSettings: () =>
    encode(RepeatedFieldSettingsPBSchema, { items: fields.map((field) => ({ fieldId: field.id })) }),
  GetCell: (payload) => {
    const { fieldId, rowId } = fromBinary(CellIdPBSchema, payload);
    const [row, field] = [Number(rowId.slice(-8)), Number(fieldId.slice('field-'.length))];
    const data = text.encode(written.get(`${rowId}:${fieldId}`) ?? cellText(row, field));
    return encode(CellPBSchema, { fieldId, rowId, data, fieldType: 0 });
  },
  UpdateCell: (payload) => {
    const { fieldId, rowId, cellChangeset } = fromBinary(CellChangesetPBSchema, payload);
    const cell = `${rowId}:${fieldId}`;
    // The text is stored before the notification goes out, so a cell asked for again in response
    // already has its new text.
    written.set(cell, cellChangeset);
    const { source, ty } = notificationKinds.DidUpdateCell;
    post({ source, ty, id: cell });
    return new Uint8Array();
  },
});
