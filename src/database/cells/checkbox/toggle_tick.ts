/*
 * Turns a checkbox cell round within a held turn: it takes the value at hand, asks the core if
 * there is none yet, and saves the opposite. Reading and saving share the one turn, so a second
 * tap starts from the first one's result.
 */
import { type CoreResult, sendAndRead } from '~/bridge/dispatch.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { FieldType } from '~proto/field_pb.ts';
import { cellValue, ifRead, unread } from '../../core/cells/cell_data.ts';
import { readCell } from '../../core/cells/cell_mem_cache.ts';
import { cellTurns } from '../../core/cells/cell_turns.ts';
import type { StoredCell } from '../cell_kind.ts';
import { idsOf } from '../ids_of_cell.ts';

/** Ticks a cell, or takes its tick away: each quick tap turns round what the one before it has left. */
export const toggleTick = (cell: StoredCell): Promise<CoreResult<void>> =>
  cellTurns().hold(async (turns) => {
    const { cells } = cell.database;
    const ids = idsOf(cell);
    let shown = cellValue(cells.get(ids), [FieldType.Checkbox]);
    if (shown === unread) {
      const answer = await runCommand(sendAndRead(readCell, 'GetCell', ids));
      // Without a known value there is nothing to turn round, so the failure is the result and
      // nothing is saved.
      if (answer.kind === 'failure') return answer;
      shown = ifRead(cellValue(answer.value, [FieldType.Checkbox]));
    }
    // Whatever isn't 'Yes', an empty cell included, counts as unticked and becomes 'Yes'.
    return cells.save(ids, shown === 'Yes' ? 'No' : 'Yes', { turns });
  });
