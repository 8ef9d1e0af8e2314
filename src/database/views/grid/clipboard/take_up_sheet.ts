import { equals } from '~/base/equals.ts';
import { services } from '~/base/services.ts';
import { holdUnsaved } from '~/bridge/unsaved/unsaved.ts';
import { askWhile } from '~/platform/ask_before_closing.ts';
import { sayLoading } from '~/ui_kit/message_bar/say_loading.ts';
import { cellTurns } from '../../../core/cells/cell_turns.ts';
import { openDatabasesKey } from '../../../core/open_databases.ts';
import { opening } from '../../../core/opening.ts';
import type { RowInfo } from '../../../core/rows/row_info.ts';
import { historyOf } from '../../history/table_history.ts';
import { fillCells } from './fill_cells.ts';
import { tell } from './paste_cells.ts';
import { columnsFor, type UnsavedSheet } from './unsaved_sheet.ts';

let count = 0;

/**
 * Pastes a sheet again that an earlier page couldn't finish: into the same cells, and the rows that had come for it. Nobody
 * waits for that to get to their pages, and one that crashes again isn't tried a third time.
 */
export async function takeUpSheet(sheet: UnsavedSheet): Promise<boolean> {
  const letGo = holdUnsaved(`sheet of an earlier page ${count++}`, () => sheet);
  const database = services.get(openDatabasesKey).get(sheet.viewId);
  const release = historyOf(database).keep();
  const filling = cellTurns().hold(async (turns) => {
    // Its page may have been deleted.
    if ((await opening(database)).kind === 'failure') return undefined;
    // Where a column was hidden, moved or deleted meanwhile, texts would take the place of others beside it.
    if (!equals(columnsFor(database, sheet.at, sheet.texts), sheet.fieldIds)) return undefined;
    const rowId = sheet.at.rowId ?? firstBehind(database.state.rows, sheet.lastRowId);
    return fillCells(database, { ...sheet.at, rowId }, () => sheet.texts, turns);
  });
  void sayLoading(askWhile(filling))
    .then((filled) => filled && tell(filled))
    .finally(() => {
      letGo();
      release();
    });
  return true;
}

function firstBehind(rows: readonly RowInfo[], lastRowId: string | undefined): string | undefined {
  const last = rows.findIndex(({ rowId }) => rowId === lastRowId);
  return last < 0 && lastRowId ? undefined : rows[last + 1]?.rowId;
}
