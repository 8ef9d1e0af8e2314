/*
 * Changes which options a cell has chosen, and the options of its field, by requests to the core.
 * What writes to a cell takes its turn there, whereas updateOption and deleteOption concern the
 * whole field and take none. setChoices and chooseNamed work in the turns of their caller and
 * leave the outcome to it, but for a text with too many lines, which is refused as a command of
 * its own. The options read from a field are kept and shared by all who ask for them.
 */
import { makeFailure } from '~/base/result.ts';
import { type CoreResult, makeNuvexError, send } from '~/bridge/dispatch.ts';
import { readTypeOption } from '~/bridge/protocol/type_options.ts';
import { textKinds } from '~/bridge/unsaved/stored_texts.ts';
import { holdWhileMade } from '~/bridge/unsaved/unsaved_text.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import type { SelectOptionPB } from '~proto/type_option_pb.ts';
import { cellTurns, type Turns } from '../../core/cells/cell_turns.ts';
import type { FieldInfo } from '../../core/fields/field_info.ts';
import type { CellProps, StoredCell } from '../cell_kind.ts';
import { withoutBoxes } from '../checklist/written_tasks.ts';
import { idsOf } from '../ids_of_cell.ts';
import { findNamed, namesIn } from './find_options.ts';

/**
 * Inserted and deleted ids travel in one request, so that replacing a choice is a single change of
 * the cell. The same ids name the cell for its turn and for the core.
 */
const choose = (
  cell: StoredCell,
  change: { readonly insertOptionIds?: string[]; readonly deleteOptionIds?: string[] },
  turns = cellTurns(),
): Promise<CoreResult<void>> => {
  const cellIdentifier = idsOf(cell);
  return turns.change(cellIdentifier, () => send('UpdateSelectOptionCell', { cellIdentifier, ...change }));
};

/** In a field for a single choice the core lets the new one replace the old. */
export const setChosen = (
  cell: CellProps,
  { id }: SelectOptionPB,
  isChosen: boolean,
): Promise<CoreResult<void>> =>
  runCommand(choose(cell, isChosen ? { insertOptionIds: [id] } : { deleteOptionIds: [id] }));

/** Chooses these options instead of the former ones. */
export function setChoices(
  cell: StoredCell,
  chosen: readonly string[],
  former: readonly string[],
  turns: Turns,
): Promise<CoreResult<void>> {
  // With a and b as the former ones and b and c chosen, only a is deleted, while b and c are both
  // inserted: b is sent again although it was there.
  const deleteOptionIds = former.filter((id) => !chosen.includes(id));
  return choose(cell, { insertOptionIds: [...chosen], deleteOptionIds }, turns);
}

/** Chooses the options that a text names instead of the former ones, and makes those that aren't there. */
export async function chooseNamed(
  cell: StoredCell,
  text: string,
  former: readonly string[],
  turns: Turns,
): Promise<CoreResult<unknown>> {
  const { known, added, isTooMuch } = namedIn(text, cell);
  // This comes before any request, so the cell keeps its former choice.
  if (isTooMuch) {
    return runCommand(
      Promise.resolve(makeFailure(makeNuvexError(ErrorCode.InvalidParams, t('grid.selectOption.holdsOne')))),
    );
  }
  // The former choices go with this step even if the text names no known option. The new ones are
  // added to the cell after that, one change for each name.
  const chosen = await setChoices(
    cell,
    known.map(({ id }) => id),
    former,
    turns,
  );
  const made = await Promise.all(added.map((name) => makeOption(cell, name, turns)));
  // The first failure is the answer: that of the choice before those of the names, in the order of
  // the text. Options that were made all the same stay.
  return [chosen, ...made].find(({ kind }) => kind === 'failure') ?? chosen;
}

/** What a text names in a column. */
export function namedIn(text: string, column: Pick<StoredCell, 'field'>) {
  const { field } = column.field;
  const options = optionsOf(column);
  // With the options Done and Undo, "done, New" in a field for several choices gives Done as known
  // and New as added. Where options share a name, the first one is taken.
  const names = namesIn(withoutBoxes(text), field, options);
  return {
    known: names.flatMap((name) => findNamed(options, name).slice(0, 1)),
    added: names.filter((name) => findNamed(options, name).length === 0),
    /** Several lines for a single choice. */
    isTooMuch: field.fieldType === FieldType.SingleSelect && /[\r\n]/.test(names[0] ?? ''),
  };
}

/** All that can be chosen in the cell. */
export function optionsOf({ field: { field } }: Pick<StoredCell, 'field'>): readonly SelectOptionPB[] {
  // Found by the byte array itself, not by its contents: a field that comes with a new array is
  // read anew. Getting the same list each time also matters to find_options.ts, which keeps its
  // register of names by that list.
  const known = optionsIn.get(field.typeOptionData);
  if (known) return known;
  const { options = [] } = readTypeOption(field, ...selectTypes) ?? {};
  optionsIn.set(field.typeOptionData, options);
  return options;
}
/**
 * Weak, so that an entry can go when nobody holds the field's bytes any longer.
 */
const optionsIn = new WeakMap<Uint8Array, readonly SelectOptionPB[]>();

/** Makes an option for all cells of the field, and chooses it in this one. */
export const createOption = (cell: CellProps, name: string): Promise<CoreResult<unknown>> =>
  runCommand(makeOption(cell, name, cellTurns()));

function makeOption(cell: StoredCell, name: string, turns: Turns): Promise<CoreResult<unknown>> {
  const ids = idsOf(cell);
  const made = turns.hold((own) => own.change(ids, () => textKinds.newOption.save(ids, name)));
  // The place has a kind of its own, so a new option's name isn't mistaken for text typed in the
  // same cell.
  return holdWhileMade(made, { kind: 'newOption', ...ids }, name);
}

export const updateOption = (cell: CellProps, option: SelectOptionPB): Promise<CoreResult<void>> =>
  runCommand(send('InsertOrUpdateSelectOption', { ...idsOf(cell), items: [option] }));

export const deleteOption = (cell: CellProps, option: SelectOptionPB): Promise<CoreResult<void>> =>
  runCommand(send('DeleteSelectOption', { ...idsOf(cell), items: [option] }));

/**
 * Both reading the options and isSelect go by this list, so they agree on which fields hold
 * choices.
 */
export const selectTypes = [FieldType.SingleSelect, FieldType.MultiSelect] as const;

/** Whether the cells of a field hold choices. */
export const isSelect = ({ field }: FieldInfo): boolean =>
  selectTypes.some((type) => type === field.fieldType);
