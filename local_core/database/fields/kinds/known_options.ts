import { equals } from '~/base/equals.ts';
import { readTypeOption } from '~/bridge/protocol/type_options.ts';
import { FieldType } from '~proto/field_pb.ts';
import type { SelectOptionPB } from '~proto/type_option_pb.ts';
import type { Field } from '../field.ts';

interface KnownOptions {
  readonly all: readonly SelectOptionPB[];
  readonly byId: ReadonlyMap<string, SelectOptionPB>;
  readonly idByName: ReadonlyMap<string, string>;
}

type SelectField = Pick<Field, 'fieldType' | 'typeOptionData'>;

/** The last ones that were read, each with the field as it was. */
let lastRead: readonly { readonly field: SelectField; readonly options: KnownOptions }[] = [];
/** As many as a table may have columns of choices. */
const remembered = 8;

/**
 * The options of a select field; none for other fields. They are read once for many cells: a pasted sheet brings thousands,
 * of columns with thousands of options.
 */
export function knownOptions({ fieldType, typeOptionData }: SelectField): KnownOptions {
  const field = { fieldType, typeOptionData };
  const known = lastRead.find((read) => equals(read.field, field));
  if (known) return known.options;
  const typeOption = readTypeOption(field, FieldType.SingleSelect, FieldType.MultiSelect);
  if (!typeOption) return none;
  const options = optionsFrom(typeOption.options);
  lastRead = [{ field, options }, ...lastRead.slice(0, remembered - 1)];
  return options;
}

const optionsFrom = (all: readonly SelectOptionPB[]): KnownOptions => ({
  all,
  byId: new Map(all.map((option) => [option.id, option])),
  idByName: new Map(all.map(({ id, name }) => [name, id])),
});
const none = optionsFrom([]);
