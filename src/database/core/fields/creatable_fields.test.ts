/*
 * Runs `creatableFields` over one field of each type and lists the types that it leaves out, with
 * and without a filter or sort already present.
 */
import { create } from '@bufbuild/protobuf';
import { expect, test } from 'vitest';
import { FieldPBSchema, FieldType } from '~proto/field_pb.ts';
import { creatableFields } from './creatable_fields.ts';
import type { FieldInfo } from './field_info.ts';

test('a field of a fitting type can get one filter and one sort', () => {
  // A numeric enum also holds its names as values, for the way back from number to name; only the
  // numbers are types.
  const all = Object.values(FieldType).filter((type) => typeof type === 'number');
  const fields = (has: Partial<FieldInfo>) =>
    all.map(
      (fieldType): FieldInfo => ({
        field: create(FieldPBSchema, { fieldType }),
        fieldSettings: undefined,
        isGroupField: false,
        hasFilter: false,
        hasSort: false,
        ...has,
      }),
    );
  // Gives names instead of numbers, so that a failed comparison can be read.
  const without = (of: 'filter' | 'sort', has = {}) => {
    const creatable = creatableFields(of, fields(has)).map(({ field }) => field.fieldType);
    return all.filter((type) => !creatable.includes(type)).map((type) => FieldType[type]);
  };
  expect(without('filter')).toEqual(['DateTime', 'URL', 'LastEditedTime', 'CreatedTime']);
  expect(without('sort')).toEqual(['URL', 'Checklist']);
  expect(without('filter', { hasSort: true })).toEqual(without('filter'));
  expect(without('filter', { hasFilter: true })).toHaveLength(all.length);
  expect(without('sort', { hasSort: true })).toHaveLength(all.length);
});
