/*
 * Opens a sheet of actions for a row and sends the chosen one to the core, the button's answer
 * being the very name of the command.
 */
import { send } from '~/bridge/dispatch.ts';
import { ActionList, BottomSheetActionButton } from '~/ui_kit/action_sheet/action_list.tsx';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { openSheet } from '~/ui_kit/sheet/open_sheet.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import type { CellAction } from '../../../cells/cell_kind.ts';

/** What can be done to a whole row, after what can be done with the cell by which it was held. */
export async function openRowActions(
  viewId: string,
  rowId: string,
  cellAction: CellAction | undefined,
): Promise<void> {
  // The two names are the only answers, and `send` gets them unchanged; both must take `viewId`
  // and `rowId`.
  const action = await openSheet<'DuplicateRow' | 'DeleteRow'>(
    (close) => (
      <ActionList>
        {cellAction && (
          <BottomSheetActionButton
            {...cellAction}
            onTap={() => {
              // Closes with no answer, so that nothing is sent for the row: the cell's action does
              // its own work.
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
  if (action) await runCommand(send(action, { viewId, rowId }));
}
