import { readTypeOption } from '~/bridge/protocol/type_options.ts';
import { type FieldPB, FieldType } from '~proto/field_pb.ts';
import { selectTypes } from '../../cells/select_option/change_options.ts';
import type { DatabaseController } from '../../core/database_controller.ts';
import { isVisible } from '../../core/fields/field_info.ts';

/** The columns that are shown, in their order. */
export interface Columns {
  readonly types: string;
  /** Their names, and how they write numbers and dates. */
  readonly looks: string;
  readonly options: readonly string[];
}

export function columnsOf({ state }: DatabaseController): Columns {
  const shown = state.fields.filter(isVisible).map(({ field }) => field);
  const hasFormat = ({ fieldType }: FieldPB) =>
    fieldType === FieldType.Number || fieldType === FieldType.DateTime;
  return {
    types: shown.map(({ id, fieldType }) => `${id} ${fieldType}`).join(),
    looks: shown
      .map((field) => `${field.name} ${hasFormat(field) ? field.typeOptionData.join() : ''}`)
      .join(),
    options: shown
      .flatMap((field) => readTypeOption(field, ...selectTypes)?.options ?? [])
      .map(({ id, name }) => `${id} ${name}`),
  };
}

/** Whether cells hold the same in both. New options don't count, since typing makes them. */
export const holdTheSame = (before: Columns, after: Columns): boolean =>
  before.types === after.types && before.options.every((option) => after.options.includes(option));
