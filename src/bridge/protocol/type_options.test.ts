/*
 * Checks how the bytes of a field's type option are read and written back: defaults, fields of
 * another type, unknown parts, and types that share a setting.
 */
import { create } from '@bufbuild/protobuf';
import { expect, test } from 'vitest';
import { FieldPBSchema, FieldType } from '~proto/field_pb.ts';
import { DateFormatPB, NumberFormatPB, TimeFormatPB } from '~proto/type_option_pb.ts';
import { readTypeOption, writeTypeOption } from './type_options.ts';

const fieldOf = (fieldType: FieldType, typeOptionData = new Uint8Array()) =>
  create(FieldPBSchema, { fieldType, typeOptionData });

// Empty bytes are a valid protobuf message in which every member has its default.
test('a field without stored options reads as the defaults of its type', () => {
  expect(readTypeOption(fieldOf(FieldType.DateTime), FieldType.DateTime)).toMatchObject({
    dateFormat: DateFormatPB.Local,
    timeFormat: TimeFormatPB.TwelveHour,
  });
  expect(readTypeOption(fieldOf(FieldType.MultiSelect), FieldType.MultiSelect)?.options).toEqual([]);
});

test('a field of another type has no such option, whatever its bytes say', () => {
  const bytes = writeTypeOption(FieldType.Number, { format: NumberFormatPB.EUR });
  // The type decides before the bytes are looked at, so number bytes in a checkbox field neither
  // decode nor throw.
  expect(readTypeOption(fieldOf(FieldType.Checkbox, bytes), FieldType.Number)).toBeUndefined();
  expect(readTypeOption(fieldOf(FieldType.Number, bytes), FieldType.DateTime)).toBeUndefined();
});

test('a changed option keeps what this version does not know', () => {
  const fromNewerVersion = new Uint8Array([0x08, 4, 0x4a, 1, 0x78]); // format EUR, and a field 9
  const option = readTypeOption(fieldOf(FieldType.Number, fromNewerVersion), FieldType.Number);
  if (!option) throw new Error('A number field has a type option.');
  // The spread takes the unknown parts along with the known ones; `{ format }` alone would lose
  // them. Only the format's byte changes, from 4 to 6.
  const changed = writeTypeOption(FieldType.Number, { ...option, format: NumberFormatPB.Yen });
  expect([...changed]).toEqual([0x08, 6, 0x4a, 1, 0x78]);
});

test('one call serves types that share a setting', () => {
  const options = [{ id: 'o', name: 'Open' }];
  for (const type of [FieldType.SingleSelect, FieldType.MultiSelect] as const) {
    const field = fieldOf(type, writeTypeOption(type, { options }));
    // Both types are asked for each time, and the field's own picks the schema.
    expect(readTypeOption(field, FieldType.SingleSelect, FieldType.MultiSelect)?.options).toMatchObject(
      options,
    );
  }
});
