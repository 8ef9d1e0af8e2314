import type { MessageInitShape } from '@bufbuild/protobuf';
import { type CoreResult, send, sendAndRead } from '~/bridge/dispatch.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import type { ChecklistCellDataChangesetPBSchema, ChecklistCellDataPB } from '~proto/cell_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import { cellValue, ifRead } from '../../core/cells/cell_data.ts';
import { readCell } from '../../core/cells/cell_mem_cache.ts';
import type { CellProps } from '../cell_kind.ts';
import { idsOf } from '../ids_of_cell.ts';

export const changeTasks = (
  cell: CellProps,
  part: MessageInitShape<typeof ChecklistCellDataChangesetPBSchema>,
): Promise<CoreResult<void>> => runCommand(send('UpdateChecklistCell', { ...idsOf(cell), ...part }));

export const addTasks = (cell: CellProps, names: readonly string[]): Promise<CoreResult<void>> =>
  changeTasks(cell, { insertOptions: names.map((name) => name.trim()).filter(Boolean) });

/** Gives the cell the tasks that it once had, and no others. Those that are gone come back as new ones. */
export async function giveTasks(
  cell: CellProps,
  held: ChecklistCellDataPB | undefined,
): Promise<CoreResult<unknown>> {
  const read = () => sendAndRead(readCell, 'GetCell', idsOf(cell));
  const now = await read();
  if (now.kind === 'failure') return now;
  const { options: former = [] } = ifRead(cellValue(now.value, [FieldType.Checklist])) ?? {};
  const { options = [], selectedOptions = [] } = held ?? {};
  const changed = await changeTasks(cell, {
    deleteOptionIds: former.map(({ id }) => id),
    insertOptions: options.map(({ name }) => name),
  });
  if (changed.kind === 'failure' || selectedOptions.length === 0) return changed;
  const made = await read();
  if (made.kind === 'failure') return made;
  const done = new Set(selectedOptions.map(({ id }) => id));
  const { options: tasks = [] } = ifRead(cellValue(made.value, [FieldType.Checklist])) ?? {};
  return changeTasks(cell, {
    selectedOptionIds: tasks.filter((_, index) => done.has(options[index]?.id ?? '')).map(({ id }) => id),
  });
}
