/*
 * Holds the messages of databases, such as rows, fields, cells and groups, to fixed bytes,
 * decoding and encoding each sample through expectBothWays. The samples pick out where the
 * numbering has gaps or an unexpected order, and where a present default differs from an absent
 * value.
 */
import { test } from 'vitest';
import { expectBothWays, sample } from './byte_sample.ts';
import { DateChangesetPBSchema } from './generated/cell_pb.ts';
import { DatabaseLayoutSettingPBSchema } from './generated/database_pb.ts';
import { FieldChangesetPBSchema, FieldPBSchema, type FieldType } from './generated/field_pb.ts';
import { MoveGroupRowPayloadPBSchema } from './generated/filter_sort_group_pb.ts';
import { RowDataPBSchema, RowMetaPBSchema, RowsVisibilityChangePBSchema } from './generated/row_pb.ts';
import { type NumberFormatPB, NumberTypeOptionPBSchema } from './generated/type_option_pb.ts';

// In 0804 2a0161, field 1 is 4 and field 5 is the text a, with nothing between them. An icon of ''
// is written as 1a00, and without an icon those bytes are missing. Numbers that the enums don't
// list, such as 42, need a cast here and must survive both directions unchanged.
test.each([
  sample('a gap before the last number', NumberTypeOptionPBSchema, '0804 2a0161', { format: 4, name: 'a' }),
  sample('a gap in the middle; a present 0', RowsVisibilityChangePBSchema, '0a0176 2a021000 320172', {
    viewId: 'v',
    visibleRows: [{ index: 0 }],
    invisibleRows: ['r'],
  }),
  sample('the source after the target', MoveGroupRowPayloadPBSchema, '0a0176 120172 1a0174 2a0173', {
    viewId: 'v',
    fromRowId: 'r',
    toGroupId: 't',
    fromGroupId: 's',
  }),
  sample('a present empty text', RowMetaPBSchema, '0a0172 1a00', { id: 'r', icon: '' }),
  sample('an absent text', RowMetaPBSchema, '0a0172', { id: 'r' }),
  sample('the field before the view; a present false', FieldChangesetPBSchema, '0a0166 120176 3000', {
    fieldId: 'f',
    viewId: 'v',
    visibility: false,
  }),
  sample('a present empty message', DatabaseLayoutSettingPBSchema, '0801 1200', { layoutType: 1, board: {} }),
  sample('a time past 2038', DateChangesetPBSchema, '108080808010 3000', {
    date: 2n ** 32n,
    includeTime: false,
  }),
  sample('a map', RowDataPBSchema, '0a060a0166120161', { cellDataByFieldId: { f: 'a' } }),
  sample('an unlisted field type', FieldPBSchema, '182a', { fieldType: 42 as FieldType }),
  sample('an unlisted number format', NumberTypeOptionPBSchema, '0803', { format: 3 as NumberFormatPB }),
])('$what: $schema.typeName', expectBothWays);
