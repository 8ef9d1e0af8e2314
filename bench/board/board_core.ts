/*
 * Makes the rows and fields once when the worker starts and encodes each answer from them as
 * protobuf bytes. The groups and the cells are worked out from a row's number, which is part of
 * its id, so a cell needs no lookup.
 */
import { fromBinary } from '@bufbuild/protobuf';
import { CellIdPBSchema, CellPBSchema } from '~proto/cell_pb.ts';
import { DatabaseLayoutPB, DatabasePBSchema } from '~proto/database_pb.ts';
import { FieldType, RepeatedFieldPBSchema, RepeatedFieldSettingsPBSchema } from '~proto/field_pb.ts';
import { RepeatedGroupPBSchema } from '~proto/filter_sort_group_pb.ts';
import { cellText } from '../grid/sample_table.ts';
import { encode, serveAnswers } from '../serve_answers.ts';

// Runs in a worker and answers as the core does, with a board of 10,000 cards in five columns.

const columns = 5;
const fields = Array.from({ length: 4 }, (_, field) => ({
  id: `field-${field}`,
  name: `Field ${field}`,
  isPrimary: field === 0,
  fieldType: field === 1 ? FieldType.SingleSelect : FieldType.RichText,
}));
const rows = Array.from({ length: 10_000 }, (_, row) => ({
  id: `row-0000-0000-${row}`,
  documentId: `doc-${row}`,
}));
const text = new TextEncoder();

serveAnswers({
  GetDatabase: () =>
    encode(DatabasePBSchema, {
      id: 'database',
      layoutType: DatabaseLayoutPB.Board,
      rows,
      fields: fields.map((field) => ({ fieldId: field.id })),
    }),
  GetFields: () => encode(RepeatedFieldPBSchema, { items: fields }),
  GetAllFieldSettings: () =>
    encode(RepeatedFieldSettingsPBSchema, { items: fields.map((field) => ({ fieldId: field.id })) }),
  // Deals the rows out in turn: row 7 goes to group 2, since 7 % 5 is 2, and each group gets
  // 2,000.
  GetGroups: () =>
    encode(RepeatedGroupPBSchema, {
      items: Array.from({ length: columns }, (_, column) => ({
        fieldId: 'field-1',
        groupId: `group-${column}`,
        groupName: `Group ${column}`,
        isVisible: true,
        rows: rows.filter((_, row) => row % columns === column),
      })),
    }),
  GetCell: (payload) => {
    const { fieldId, rowId } = fromBinary(CellIdPBSchema, payload);
    // The ids made above are taken apart again, so the number has to stay last in them:
    // `row-0000-0000-42` gives 42 and `field-2` gives 2.
    const [row, field] = [Number(rowId.split('-').at(-1)), Number(fieldId.slice('field-'.length))];
    // Some cards hold less than others.
    const isEmpty = field > 0 && (row + field) % 3 === 0;
    // Row 42 has nothing in field 3, as 45 divides by 3. Field 0, the primary one, is exempt.
    return encode(CellPBSchema, { fieldId, rowId, data: text.encode(isEmpty ? '' : cellText(row, field)) });
  },
});
