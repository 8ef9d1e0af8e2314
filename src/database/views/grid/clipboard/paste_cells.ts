import { services } from '~/base/services.ts';
import { askWhile } from '~/platform/ask_before_closing.ts';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { sayLoading } from '~/ui_kit/message_bar/say_loading.ts';
import { t } from '~/ui_kit/translations/index.ts';
import type { FieldType } from '~proto/field_pb.ts';
import type { CellContext } from '../../../core/cells/cell_mem_cache.ts';
import { cellTurns } from '../../../core/cells/cell_turns.ts';
import type { DatabaseController } from '../../../core/database_controller.ts';
import { openDatabasesKey } from '../../../core/open_databases.ts';
import type { Filled } from './fill_cells.ts';
import { holdSheet } from './unsaved_sheet.ts';

/**
 * Fills the cells from this one on, or without a row new ones, with what the clipboard has, and tells what has become of it.
 * Answers with the first cell.
 */
export async function pasteInto(
  database: DatabaseController,
  at: Partial<CellContext>,
  clipboard: DataTransfer,
): Promise<CellContext | undefined> {
  // Once the event is over, it can't be read any more.
  const copied = { text: clipboard.getData('text/plain'), html: clipboard.getData('text/html') };
  // It arrives wherever people go meanwhile.
  const release = services.get(openDatabasesKey).hold(database.viewId);
  const filling = cellTurns().hold(async (turns) => {
    // Few people paste into a table at once: what reads pages comes when it is needed.
    const [{ fillCells }, { pastedTexts }] = await Promise.all([
      import('./fill_cells.ts'),
      import('./pasted_texts.ts'),
    ]);
    let letGo = () => {};
    const textsFor = (types: readonly FieldType[]) => {
      const texts = pastedTexts(copied, types);
      letGo = holdSheet(database, at, texts);
      return texts;
    };
    return fillCells(database, at, textsFor, turns).finally(() => letGo());
  });
  const filled = await sayLoading(askWhile(filling)).finally(release);
  tell(filled);
  return filled.first;
}

/** What is undone needs no words any more. */
export function tell({ unread, leftOut, undone }: Filled): void {
  const sentences = [
    unread > 0 && t('grid.paste.unread', { count: unread }),
    leftOut > 0 && t('grid.paste.leftOut', { count: leftOut }),
  ].filter((sentence) => sentence !== false);
  if (sentences.length > 0) void undone?.then(showMessage(sentences.join(' '), { lines: 4 }));
}
