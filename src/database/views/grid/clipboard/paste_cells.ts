import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { t } from '~/ui_kit/translations/index.ts';
import type { CellContext } from '../../../core/cells/cell_mem_cache.ts';
import type { DatabaseController } from '../../../core/database_controller.ts';
import { fillCells } from './fill_cells.ts';

/**
 * Fills the cells from this one on, or without a row new ones, with what the clipboard has, and says how much had to be
 * left out. Answers with the first cell.
 */
export async function pasteInto(
  database: DatabaseController,
  at: Partial<CellContext>,
  clipboard: DataTransfer,
): Promise<CellContext | undefined> {
  const copied = { text: clipboard.getData('text/plain'), html: clipboard.getData('text/html') };
  // Few people paste into a table at once: what reads pages comes when it is needed.
  const reader = import('./pasted_texts.ts');
  const { first, leftOut, undone } = await fillCells(database, at, async (types) =>
    (await reader).pastedTexts(copied, types),
  );
  if (leftOut > 0) void undone?.then(showMessage(t('grid.paste.leftOut', { count: leftOut })));
  return first;
}
