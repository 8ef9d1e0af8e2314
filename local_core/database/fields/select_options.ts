import { readTypeOption } from '~/bridge/protocol/type_options.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import type { SelectOptionPB } from '~proto/type_option_pb.ts';
import type { Context } from '../../engine/context.ts';
import { checkShort } from '../../engine/length_limits.ts';
import { refuse } from '../../engine/refusal.ts';
import type { Store } from '../../store/store.ts';
import { watchBoards } from '../boards/board_watch.ts';
import type { DatabaseView } from '../views/database_view.ts';
import { completeLayouts } from '../views/layouts.ts';
import type { Field } from './field.ts';
import { optionsOf } from './kinds/select.ts';
import { saveTypeOption } from './new_field.ts';
import { forgetFormerNames, forgetFormerSigns } from './written_cells.ts';

/**
 * Replaces a field's type option, and gives the function that tells the boards which groups it has changed.
 * `row` is the key of a row whose cell changes in the same request. No cell is written for an option that
 * goes: its choices are skipped, and are there again when the option comes back.
 */
export function changeTypeOption(
  context: Context,
  view: DatabaseView,
  field: Field,
  typeOptionData: Uint8Array,
  row?: number,
): () => void {
  const { store } = context;
  const before = optionsOf(field);
  const after = optionsOf({ ...field, typeOptionData });
  const gone = without(before, after);
  const changed = [...gone, ...without(after, before)].map(({ id }) => id);
  const postGroups = watchBoards(context, view, ({ key }) => {
    if (key !== field.key) return [];
    const rows = changed.length ? rowsChoosing(store, field, changed) : [];
    return row === undefined ? rows : [...rows, row];
  });
  const names = new Map(before.map(({ id, name }) => [id, name]));
  const renamed = after.filter(({ id, name }) => (names.get(id) ?? name) !== name);
  const formerNames = [...renamed, ...gone].map(({ id }) => id);
  if (formerNames.length) forgetFormerNames(store, field, formerNames);
  if (numberFormat(field) !== numberFormat({ ...field, typeOptionData })) forgetFormerSigns(store, field);
  saveTypeOption(store, field.key, field.fieldType, typeOptionData);
  completeLayouts(store, view.database);
  return postGroups;
}

const numberFormat = (field: Field) => readTypeOption(field, FieldType.Number)?.format;

const without = (options: readonly SelectOptionPB[], others: readonly SelectOptionPB[]) =>
  options.filter(({ id }) => !others.some((other) => other.id === id));

/** The keys of the rows that have chosen one of the options. */
function rowsChoosing(store: Store, field: Field, options: readonly string[]): number[] {
  return store.column<number>(
    `SELECT row FROM cells WHERE field = ? AND EXISTS (
       SELECT 1 FROM json_each(content) WHERE value IN (SELECT value FROM json_each(?))
     )`,
    field.key,
    JSON.stringify(options),
  );
}

/** The name of an option or of its group. */
export function checkName(name: string): string {
  return checkShort(name).trim() ? name : refuse(ErrorCode.SelectOptionNameIsEmpty, 'Please enter a name.');
}
