import { type Clarify, clarifyDays, clarifyNumbers } from '~/base/writing/read_together.ts';
import { type FieldPB, FieldType } from '~proto/field_pb.ts';
import { readTypeOption } from './type_options.ts';

/**
 * Returns a function that makes ambiguous dates and numbers clear, by the other `texts` that come into the same column.
 * To be called with each text before the field reads it.
 */
export function clarifyColumn(
  field: Pick<FieldPB, 'fieldType' | 'typeOptionData'>,
  texts: () => readonly string[],
  locale: string,
): Clarify {
  const date = readTypeOption(field, FieldType.DateTime);
  if (date) return clarifyDays(texts(), { dateFormat: date.dateFormat, locale });
  return field.fieldType === FieldType.Number ? clarifyNumbers(texts(), locale) : (text) => text;
}
