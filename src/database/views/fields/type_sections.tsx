/*
 * Ties each type of field to the component for its settings, and sets the props that these
 * components share. The editor looks up the type and draws nothing extra when there is no entry.
 */
import type { ComponentType } from 'react';
import type { SaveDraft } from '~/ui_kit/draft_text_field/draft.ts';
import { FieldType } from '~proto/field_pb.ts';
import type { FieldChange, FieldOptionValues } from '../../core/fields/field_option_values.ts';
import type { FieldPlace } from '../../core/fields/save_field.ts';
import { DateFormats, TimestampFormats } from './formats/date_formats.tsx';
import { NumberFormatTile } from './formats/number_format_tile.tsx';
import { SelectOptionsSection } from './select_options_section.tsx';

/**
 * Takes only what has changed, and hands back what saving a draft does, so a text field can use
 * the result directly.
 */
export type ChangeField = (change: FieldChange) => ReturnType<SaveDraft>;

export interface TypeSectionsProps {
  readonly values: FieldOptionValues;
  /**
   * Undefined while the field is still to be made.
   */
  readonly place: FieldPlace | undefined;
  readonly onChanged: ChangeField;
}

/** What people set of a type. Those that aren't listed have no settings. */
export const typeSections: { readonly [Type in FieldType]?: ComponentType<TypeSectionsProps> } = {
  [FieldType.Number]: NumberFormatTile,
  [FieldType.DateTime]: DateFormats,
  [FieldType.LastEditedTime]: TimestampFormats,
  [FieldType.CreatedTime]: TimestampFormats,
  [FieldType.SingleSelect]: SelectOptionsSection,
  [FieldType.MultiSelect]: SelectOptionsSection,
};
