/*
 * Translates between a field as the core stores it, with its settings packed into bytes, and one
 * flat record of values. A stored field is unpacked into that record, a change is laid over it,
 * and the result is packed again on top of the bytes stored so far. When packing, an undefined
 * setting means that the stored one stays.
 */
import { readTypeOption, type TypeWithOption, writeTypeOption } from '~/bridge/protocol/type_options.ts';
import { type FieldPB, FieldType } from '~proto/field_pb.ts';
import type { DateFormatPB, NumberFormatPB, SelectOptionPB, TimeFormatPB } from '~proto/type_option_pb.ts';

/** What people set of a field. Of the settings those count that its type has. */
export interface FieldOptionValues {
  readonly type: FieldType;
  readonly name: string;
  readonly numberFormat?: NumberFormatPB | undefined;
  readonly dateFormat?: DateFormatPB | undefined;
  readonly timeFormat?: TimeFormatPB | undefined;
  readonly includeTime?: boolean | undefined;
  readonly selectOption?: readonly SelectOptionPB[] | undefined;
}

/** What somebody has changed of them. Of the options only those that are new or different. */
export type FieldChange = Partial<FieldOptionValues>;

type StoredField = Pick<FieldPB, 'name' | 'fieldType' | 'typeOptionData'>;

export function fieldOptionValuesFromField(field: StoredField): FieldOptionValues {
  const { LastEditedTime, CreatedTime, DateTime, SingleSelect, MultiSelect } = FieldType;
  const formats = readTypeOption(field, DateTime, LastEditedTime, CreatedTime);
  return {
    type: field.fieldType,
    name: field.name,
    numberFormat: readTypeOption(field, FieldType.Number)?.format,
    dateFormat: formats?.dateFormat,
    timeFormat: formats?.timeFormat,
    includeTime: readTypeOption(field, LastEditedTime, CreatedTime)?.includeTime,
    selectOption: readTypeOption(field, SingleSelect, MultiSelect)?.options,
  };
}

/**
 * Options are merged by id: a known one is replaced where it stands, a new one goes to the end,
 * and none is removed. So a and b, changed by b and c, become a, the new b, and c.
 */
export function withChange<Values extends FieldChange>(values: Values, change: FieldChange): Values {
  if (!change.selectOption) return { ...values, ...change };
  const options = new Map(values.selectOption?.map((option) => [option.id, option]));
  for (const option of change.selectOption) options.set(option.id, option);
  return { ...values, ...change, selectOption: [...options.values()] };
}

/**
 * The settings as the core stores them; undefined for a type without any. Whatever else `stored` says, the
 * type's present settings, stays as it is.
 */
export function fieldOptionsToTypeOptionData(
  { type, numberFormat, dateFormat, timeFormat, includeTime, selectOption }: FieldOptionValues,
  stored: Uint8Array = new Uint8Array(),
): Uint8Array | undefined {
  const write = <Type extends TypeWithOption>(
    type: Type,
    values: Parameters<typeof writeTypeOption<Type>>[1],
  ) => {
    // `Object.assign` would copy undefined values too and so wipe out settings that are already
    // stored.
    const given = Object.entries(values).filter(([, value]) => value !== undefined);
    const option = readTypeOption({ fieldType: type, typeOptionData: stored }, type)!;
    return writeTypeOption(type, Object.assign(option, Object.fromEntries(given)));
  };
  switch (type) {
    case FieldType.Number:
      return write(type, { format: numberFormat });
    case FieldType.DateTime:
      return write(type, { dateFormat, timeFormat });
    case FieldType.LastEditedTime:
    case FieldType.CreatedTime:
      // Both types share this branch, so the option itself is told which of them it belongs to.
      return write(type, { dateFormat, timeFormat, includeTime, fieldType: type });
    case FieldType.SingleSelect:
    case FieldType.MultiSelect:
      // Undefined keeps the stored options, but an empty list replaces them and leaves none.
      return write(type, { options: selectOption && [...selectOption] });
    default:
      return undefined;
  }
}
