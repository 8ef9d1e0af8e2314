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
import { cellValue, ifRead } from '../../core/cells/cell_data.ts';
import type { CellProps } from '../cell_kind.ts';
import { idsOf } from '../ids_of_cell.ts';
import { findNamed, namesIn } from './find_options.ts';

/** In a field for a single choice the core lets the new one replace the old. */
export function setChosen(
  cell: CellProps,
  { id }: SelectOptionPB,
  isChosen: boolean,
): Promise<CoreResult<void>> {
  const change = isChosen ? { insertOptionIds: [id] } : { deleteOptionIds: [id] };
  return runCommand(send('UpdateSelectOptionCell', { cellIdentifier: idsOf(cell), ...change }));
}

/** Chooses these options, and no others. */
export function setChoices(
  cell: CellProps,
  options: readonly Pick<SelectOptionPB, 'id'>[],
): Promise<CoreResult<void>> {
  const chosen = options.map(({ id }) => id);
  const former = ifRead(cellValue(cell.database.cells.get(idsOf(cell)), selectTypes))?.selectOptions ?? [];
  const deleteOptionIds = former.map(({ id }) => id).filter((id) => !chosen.includes(id));
  return runCommand(
    send('UpdateSelectOptionCell', { cellIdentifier: idsOf(cell), insertOptionIds: chosen, deleteOptionIds }),
  );
}

/** Chooses the options that a text names instead of all others, and makes those that aren't there. */
export async function chooseNamed(cell: CellProps, text: string): Promise<CoreResult<unknown>> {
  const { field } = cell.field;
  const options = readTypeOption(field, ...selectTypes)?.options ?? [];
  const isNew = (name: string) => findNamed(options, name).length === 0;
  const wanted = namesIn(text, field, options);
  if (field.fieldType === FieldType.SingleSelect && /[\r\n]/.test(wanted[0] ?? '')) {
    return runCommand(
      Promise.resolve(makeFailure(makeNuvexError(ErrorCode.InvalidParams, t('grid.selectOption.holdsOne')))),
    );
  }
  const known = wanted.flatMap((name) => findNamed(options, name).slice(0, 1));
  const chosen = await setChoices(cell, known);
  const made = await Promise.all(wanted.filter(isNew).map((name) => createOption(cell, name)));
  return [chosen, ...made].find(({ kind }) => kind === 'failure') ?? chosen;
}

/** Makes an option for all cells of the field, and chooses it in this one. */
export function createOption(cell: CellProps, name: string): Promise<CoreResult<unknown>> {
  const ids = idsOf(cell);
  return runCommand(holdWhileMade(textKinds.newOption.save(ids, name), { kind: 'newOption', ...ids }, name));
}

export const updateOption = (cell: CellProps, option: SelectOptionPB): Promise<CoreResult<void>> =>
  runCommand(send('InsertOrUpdateSelectOption', { ...idsOf(cell), items: [option] }));

export const deleteOption = (cell: CellProps, option: SelectOptionPB): Promise<CoreResult<void>> =>
  runCommand(send('DeleteSelectOption', { ...idsOf(cell), items: [option] }));

const selectTypes = [FieldType.SingleSelect, FieldType.MultiSelect] as const;
