/*
 * Links a field type to the component that draws its settings. Types that share their settings
 * share a component, and a type that isn't listed has none, so whoever looks one up must expect
 * undefined.
 */
import type { ComponentType } from 'react';
import { FieldType } from '~proto/field_pb.ts';
import type { FieldOptionValues } from '../../../core/fields/field_option_values.ts';
import type { FieldPlace } from '../../../core/fields/save_field.ts';
import type { ChangeField } from '../type_sections.tsx';
import { DateFormatRows, TimestampFormatRows } from './date_format_rows.tsx';
import { NumberFormatRow } from './number_format_row.tsx';
import { SelectOptionRows } from './select_option_rows.tsx';

/**
 * The same for each type, so the editor can draw any of the components without knowing which it
 * is.
 */
export interface TypeRowsProps {
  readonly values: FieldOptionValues;
  readonly place: FieldPlace;
  readonly onChanged: ChangeField;
}

/** What people set of a type, as its sections do on a phone. */
export const typeRows: { readonly [Type in FieldType]?: ComponentType<TypeRowsProps> } = {
  [FieldType.Number]: NumberFormatRow,
  [FieldType.DateTime]: DateFormatRows,
  [FieldType.LastEditedTime]: TimestampFormatRows,
  [FieldType.CreatedTime]: TimestampFormatRows,
  [FieldType.SingleSelect]: SelectOptionRows,
  [FieldType.MultiSelect]: SelectOptionRows,
};
