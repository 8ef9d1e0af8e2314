import { shorten } from '~/base/short_text.ts';
import { showMobileConfirmDialog } from '~/ui_kit/dialog/mobile_confirm_dialog.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import type { DatabaseController } from '../../core/database_controller.ts';
import { readRow } from './read_row.ts';

/** Asks before a row is deleted, since there is no list of deleted rows. An empty row can go without a question. */
export async function mayDelete(
  database: DatabaseController,
  rowId: string,
  isUndoable: boolean,
): Promise<boolean> {
  const { name, isEmpty } = await readRow(database, rowId);
  if (isEmpty) return true;
  return showMobileConfirmDialog({
    title: t('grid.row.confirmDelete.title', { name: shorten(name) || t('grid.row.titlePlaceholder') }),
    caption: t(`grid.row.confirmDelete.${isUndoable ? 'captionUndoable' : 'caption'}`),
    confirmLabel: t('grid.row.delete'),
    confirmColor: 'var(--danger)',
  });
}
