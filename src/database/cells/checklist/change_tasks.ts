/*
 * Sends changes of a checklist to the core and converts its tasks to and from a form without ids.
 * Single changes take a turn of their own, while an exchange of tasks holds one turn over several
 * requests and passes it on to each change.
 */
import type { MessageInitShape } from '@bufbuild/protobuf';
import { type CoreResult, send, sendAndRead } from '~/bridge/dispatch.ts';
import type { ChecklistCellDataChangesetPBSchema, ChecklistCellDataPB } from '~proto/cell_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import { cellValue, ifRead } from '../../core/cells/cell_data.ts';
import { readCell } from '../../core/cells/cell_mem_cache.ts';
import { cellTurns, type Turns } from '../../core/cells/cell_turns.ts';
import type { StoredCell } from '../cell_kind.ts';
import { idsOf } from '../ids_of_cell.ts';
import type { KeptTask } from './written_tasks.ts';

export const changeTasks = (
  cell: StoredCell,
  part: MessageInitShape<typeof ChecklistCellDataChangesetPBSchema>,
  { turns = cellTurns(), step }: { turns?: Turns; step?: symbol | undefined } = {},
): Promise<CoreResult<void>> => {
  // The ids name the cell twice: for the turn that the change waits for, and in the message
  // itself.
  const ids = idsOf(cell);
  return turns.change(ids, () => send('UpdateChecklistCell', { ...ids, ...part }), step);
};

export const addTasks = (cell: StoredCell, tasks: readonly KeptTask[], turns: Turns) =>
  exchangeTasks(cell, tasks, [], turns);

/**
 * Ids are dropped here, since tasks that are given back get new ones. A cell without data gives an
 * empty list.
 */
export function keepTasks(held: ChecklistCellDataPB | undefined): readonly KeptTask[] {
  const { options = [], selectedOptions = [] } = held ?? {};
  const done = new Set(selectedOptions.map(({ id }) => id));
  return options.map(({ id, name }) => ({ name, isDone: done.has(id) }));
}

/** Gives the cell the tasks that it once had instead of the former ones. They come back as new ones. */
export const giveTasks = (
  cell: StoredCell,
  tasks: readonly KeptTask[],
  former: ChecklistCellDataPB | undefined,
  turns: Turns,
) => exchangeTasks(cell, tasks, former?.options.map(({ id }) => id) ?? [], turns);

/** New ones are open, so those that are done are ticked once they have an id. */
function exchangeTasks(
  cell: StoredCell,
  tasks: readonly KeptTask[],
  deleteOptionIds: string[],
  turns: Turns,
): Promise<CoreResult<unknown>> {
  return turns.hold(async (own) => {
    const insertOptions = tasks.map(({ name }) => name);
    const changed = await changeTasks(cell, { deleteOptionIds, insertOptions }, { turns: own });
    // It ends here if no task is done. That covers an empty list as well, for which slice(-0)
    // below would take all the options.
    if (changed.kind === 'failure' || !tasks.some(({ isDone }) => isDone)) return changed;
    const made = await sendAndRead(readCell, 'GetCell', idsOf(cell));
    if (made.kind === 'failure') return made;
    const { options = [] } = ifRead(cellValue(made.value, [FieldType.Checklist])) ?? {};
    // This relies on new tasks standing at the end: of 5 options after 2 were inserted, the last 2
    // are the new ones, in the order of tasks.
    const added = options.slice(-tasks.length);
    const selectedOptionIds = added.filter((_, index) => tasks[index]?.isDone).map(({ id }) => id);
    return changeTasks(cell, { selectedOptionIds }, { turns: own });
  });
}
