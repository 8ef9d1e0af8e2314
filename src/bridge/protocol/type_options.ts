import { create, fromBinary, type MessageInitShape, type MessageShape, toBinary } from '@bufbuild/protobuf';
import { type FieldPB, FieldType } from '~proto/field_pb.ts';
import {
  ChecklistTypeOptionPBSchema,
  DateTypeOptionPBSchema,
  MultiSelectTypeOptionPBSchema,
  NumberTypeOptionPBSchema,
  SingleSelectTypeOptionPBSchema,
  TimestampTypeOptionPBSchema,
} from '~proto/type_option_pb.ts';

/** The message behind a field's `typeOptionData`. Types that aren't listed have no options of their own. */
const schemas = {
  [FieldType.Number]: NumberTypeOptionPBSchema,
  [FieldType.DateTime]: DateTypeOptionPBSchema,
  [FieldType.SingleSelect]: SingleSelectTypeOptionPBSchema,
  [FieldType.MultiSelect]: MultiSelectTypeOptionPBSchema,
  [FieldType.Checklist]: ChecklistTypeOptionPBSchema,
  [FieldType.LastEditedTime]: TimestampTypeOptionPBSchema,
  [FieldType.CreatedTime]: TimestampTypeOptionPBSchema,
} as const;

export type TypeWithOption = keyof typeof schemas;
type TypeOptionOf<Type extends TypeWithOption> = MessageShape<(typeof schemas)[Type]>;

/**
 * The field's type option if the field is of one of these types, and undefined otherwise:
 * `readTypeOption(field, FieldType.SingleSelect, FieldType.MultiSelect)?.options ?? []`.
 * Throws when the bytes are no such message.
 */
export function readTypeOption<Type extends TypeWithOption>(
  field: Pick<FieldPB, 'fieldType' | 'typeOptionData'>,
  ...types: Type[]
): TypeOptionOf<Type> | undefined {
  const type = types.find((each) => each === field.fieldType);
  return type === undefined
    ? undefined
    : (fromBinary(schemas[type], field.typeOptionData) as TypeOptionOf<Type>);
}

/** The `typeOptionData` for a field of this type: `writeTypeOption(FieldType.Number, { ...option, format })`. */
export function writeTypeOption<Type extends TypeWithOption>(
  type: Type,
  option: MessageInitShape<(typeof schemas)[Type]>,
): Uint8Array<ArrayBuffer> {
  const schema: (typeof schemas)[TypeWithOption] = schemas[type];
  return toBinary(schema, create(schema, option));
}
