/*
 * Makes two fields and a list of rows at the start and encodes each answer from them. The time of
 * an event comes from its row number through `timeOf`, both in the list of all events and in a
 * single cell, so the two agree. A cell request gets that number back from the end of the row's
 * id.
 */
import { fromBinary } from '@bufbuild/protobuf';
import { RepeatedCalendarEventPBSchema } from '~proto/calendar_pb.ts';
import { CellIdPBSchema, CellPBSchema, DateCellDataPBSchema } from '~proto/cell_pb.ts';
import {
  CalendarLayoutPB,
  DatabaseLayoutPB,
  DatabaseLayoutSettingPBSchema,
  DatabasePBSchema,
} from '~proto/database_pb.ts';
import { FieldType, RepeatedFieldPBSchema, RepeatedFieldSettingsPBSchema } from '~proto/field_pb.ts';
import { encode, serveAnswers } from '../serve_answers.ts';

// Runs in a worker and answers as the core does, with a calendar of 5,000 events around today.

const fields = [
  { id: 'name', name: 'Name', isPrimary: true, fieldType: FieldType.RichText },
  { id: 'date', name: 'Date', fieldType: FieldType.DateTime },
];
const rows = Array.from({ length: 5_000 }, (_, row) => ({
  id: `row-0000-0000-${row}`,
  documentId: `doc-${row}`,
}));
/**
 * Taken once, or a cell asked for later would have another time than its event in the list.
 */
const now = Math.floor(Date.now() / 1000);
/**
 * Two hours lie between neighbours, which makes twelve a day. Row 2,500 is now, and row 0 is
 * 18,000,000 seconds or about 208 days earlier. BigInt throws on fractions, hence the rounding of
 * `now`.
 */
const timeOf = (row: number) => BigInt(now + (row - 2_500) * 7_200);
const text = new TextEncoder();

serveAnswers({
  GetDatabase: () =>
    encode(DatabasePBSchema, {
      id: 'database',
      layoutType: DatabaseLayoutPB.Calendar,
      rows,
      fields: fields.map(({ id }) => ({ fieldId: id })),
    }),
  GetFields: () => encode(RepeatedFieldPBSchema, { items: fields }),
  GetAllFieldSettings: () =>
    encode(RepeatedFieldSettingsPBSchema, { items: fields.map(({ id }) => ({ fieldId: id })) }),
  GetLayoutSetting: () =>
    encode(DatabaseLayoutSettingPBSchema, {
      layoutType: DatabaseLayoutPB.Calendar,
      calendar: { fieldId: 'date', layoutTy: CalendarLayoutPB.MonthLayout, showWeekends: true },
    }),
  GetAllCalendarEvents: () =>
    encode(RepeatedCalendarEventPBSchema, {
      items: rows.map((rowMeta, index) => ({
        rowMeta,
        dateFieldId: 'date',
        title: `Event ${index}`,
        timestamp: timeOf(index),
        isScheduled: true,
      })),
    }),
  GetCell: (payload) => {
    const { fieldId, rowId } = fromBinary(CellIdPBSchema, payload);
    const row = Number(rowId.split('-').at(-1));
    const isName = fieldId === 'name';
    const timestamp = timeOf(row);
    // Date counts in milliseconds and the timestamp in seconds. A bigint can't be multiplied with
    // a plain number, so it is converted first.
    const date = new Date(Number(timestamp) * 1000).toDateString();
    // The name travels as UTF-8 text, the date as a protobuf message of its own inside the cell's
    // bytes.
    return encode(CellPBSchema, {
      fieldId,
      rowId,
      fieldType: isName ? FieldType.RichText : FieldType.DateTime,
      data: isName ? text.encode(`Event ${row}`) : encode(DateCellDataPBSchema, { date, timestamp }),
    });
  },
});
