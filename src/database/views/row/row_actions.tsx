import { shorten } from '~/base/short_text.ts';
import { send } from '~/bridge/dispatch.ts';
import { ActionList, BottomSheetActionButton } from '~/ui_kit/action_sheet/action_list.tsx';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { showMobileConfirmDialog } from '~/ui_kit/dialog/mobile_confirm_dialog.tsx';
import { openSheet } from '~/ui_kit/sheet/open_sheet.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import type { CellAction } from '../../cells/cell_kind.ts';
import type { DatabaseController } from '../../core/database_controller.ts';
import { readRow } from './read_row.ts';

type RowAction = 'DuplicateRow' | 'DeleteRow';

/**
 * Offers what can be done to a whole row, after what can be done with the cell by which it was held. Resolves with
 * what was done to the row.
 */
export async function openRowActions(
  database: DatabaseController,
  rowId: string,
  cellAction?: CellAction,
): Promise<RowAction | undefined> {
  const action = await openSheet<RowAction>(
    (close) => (
      <ActionList>
        {cellAction && (
          <BottomSheetActionButton
            {...cellAction}
            onTap={() => {
              close();
              cellAction.onTap();
            }}
          />
        )}
        <BottomSheetActionButton
          icon="16x/copy"
          label={t('grid.row.duplicate')}
          onTap={() => close('DuplicateRow')}
        />
        <BottomSheetActionButton
          icon="24x/trash"
          label={t('grid.row.delete')}
          isDangerous
          onTap={() => close('DeleteRow')}
        />
      </ActionList>
    ),
    { withDragHandle: true },
  );
  if (!action || (action === 'DeleteRow' && !(await mayDelete(database, rowId)))) return undefined;
  const done = await runCommand(send(action, { viewId: database.viewId, rowId }));
  return done.kind === 'success' ? action : undefined;
}

/** A row has no trash to come back from. One that holds nothing can go without a question. */
async function mayDelete(database: DatabaseController, rowId: string): Promise<boolean> {
  const { name, isEmpty } = await readRow(database, rowId);
  if (isEmpty) return true;
  return showMobileConfirmDialog({
    title: t('grid.row.confirmDelete.title', { name: shorten(name) || t('grid.row.titlePlaceholder') }),
    caption: t('grid.row.confirmDelete.caption'),
    confirmLabel: t('grid.row.delete'),
    confirmColor: 'var(--danger)',
  });
}
