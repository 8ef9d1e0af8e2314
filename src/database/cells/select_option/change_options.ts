import { type CoreResult, send } from '~/bridge/dispatch.ts';
import { textKinds } from '~/bridge/unsaved/stored_texts.ts';
import { holdWhile } from '~/bridge/unsaved/unsaved_text.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import type { SelectOptionPB } from '~proto/type_option_pb.ts';
import type { CellProps } from '../cell_kind.ts';

/** In a field for a single choice the core lets the new one replace the old. */
export function setChosen(
  cell: CellProps,
  { id }: SelectOptionPB,
  isChosen: boolean,
): Promise<CoreResult<void>> {
  const change = isChosen ? { insertOptionIds: [id] } : { deleteOptionIds: [id] };
  return runCommand(send('UpdateSelectOptionCell', { cellIdentifier: idsOf(cell), ...change }));
}

/** Makes an option for all cells of the field, and chooses it in this one. */
export function createOption(cell: CellProps, name: string): Promise<CoreResult<unknown>> {
  const ids = idsOf(cell);
  return runCommand(holdWhile(textKinds.newOption.save(ids, name), { kind: 'newOption', ...ids }, '', name));
}

export const updateOption = (cell: CellProps, option: SelectOptionPB): Promise<CoreResult<void>> =>
  runCommand(send('InsertOrUpdateSelectOption', { ...idsOf(cell), items: [option] }));

export const deleteOption = (cell: CellProps, option: SelectOptionPB): Promise<CoreResult<void>> =>
  runCommand(send('DeleteSelectOption', { ...idsOf(cell), items: [option] }));

const idsOf = ({ database, field, row }: CellProps) => ({
  viewId: database.viewId,
  fieldId: field.field.id,
  rowId: row.rowId,
});
