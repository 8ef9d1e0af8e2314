import { FieldType } from '~proto/field_pb.ts';
import type { FieldInfo } from './field_info.ts';

const types = {
  filter: [
    FieldType.RichText,
    FieldType.Number,
    FieldType.SingleSelect,
    FieldType.MultiSelect,
    FieldType.Checkbox,
    FieldType.Checklist,
  ],
  sort: [
    FieldType.RichText,
    FieldType.Number,
    FieldType.DateTime,
    FieldType.SingleSelect,
    FieldType.MultiSelect,
    FieldType.Checkbox,
    FieldType.LastEditedTime,
    FieldType.CreatedTime,
  ],
};

/** The fields on which a filter or a sort could still be made: each can have one of both. */
export const creatableFields = (kind: keyof typeof types, fields: readonly FieldInfo[]): FieldInfo[] =>
  fields.filter(
    ({ field, hasFilter, hasSort }) =>
      types[kind].includes(field.fieldType) && !(kind === 'filter' ? hasFilter : hasSort),
  );
