import { logError } from '~/bridge/log.ts';
import { ActionList, BottomSheetActionButton } from '~/ui_kit/action_sheet/action_list.tsx';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { openSheet } from '~/ui_kit/sheet/open_sheet.tsx';
import { watchReach } from '~/ui_kit/stack/watch_reach.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { hasMouse } from '~/ui_kit/wide/is_wide.ts';
import type { CellAction } from '../../cells/cell_kind.ts';
import type { DatabaseController } from '../../core/database_controller.ts';
import { historyOf } from '../history/table_history.ts';
import { mayDelete } from './may_delete.ts';
import { hasOrderByHand, openMoveRow } from './move_row.ts';

export type RowAction = 'DuplicateRow' | 'DeleteRow';

/** What is offered, for whoever draws it. `close` is called with what is chosen for the whole row. */
export type OfferedActions = (
  close: (action?: RowAction) => void,
) => readonly (CellAction & { readonly isDangerous?: boolean })[];

/**
 * Offers what can be done to a whole row: in a wide window beside `place`, else in a sheet. `first` comes before it, such
 * as what can be done with the cell by which the row was held. `onMove` is for those who have a way of their own to move
 * it. Resolves with what was done to the row.
 */
export async function openRowActions(
  database: DatabaseController,
  rowId: string,
  place: Element,
  { first = [], onMove }: { first?: readonly CellAction[]; onMove?: (() => void) | undefined } = {},
): Promise<RowAction | undefined> {
  const move = onMove ?? (() => void openMoveRow(database, rowId));
  const ofRow: readonly CellAction[] = hasOrderByHand(database)
    ? [...first, { icon: '16x/drag_element', label: t('button.move'), onTap: move }]
    : first;
  const offered: OfferedActions = (close) => [
    ...ofRow.map(({ onTap, ...action }) => ({
      ...action,
      onTap: () => {
        close();
        onTap();
      },
    })),
    { icon: '16x/copy', label: t('grid.row.duplicate'), onTap: () => close('DuplicateRow') },
    { icon: '24x/trash', label: t('grid.row.delete'), isDangerous: true, onTap: () => close('DeleteRow') },
  ];
  // What can't be loaded has its sheet, which is there already.
  const isInReach = watchReach(place);
  const wide = hasMouse() ? await import('./wide/row_action_menu.tsx').catch(logError) : undefined;
  if (!isInReach()) return undefined;
  const action = await (wide ? wide.openRowActionMenu(place, offered) : openRowActionSheet(offered));
  return action && (await doRowAction(database, rowId, action)) ? action : undefined;
}

/** Says whether it was done: what would lose something asks first. */
export async function doRowAction(
  database: DatabaseController,
  rowId: string,
  action: RowAction,
): Promise<boolean> {
  const history = historyOf(database);
  const isUndoable = history.keepsRows && hasMouse();
  if (action === 'DeleteRow' && !(await mayDelete(database, rowId, isUndoable))) return false;
  const done = action === 'DeleteRow' ? history.deleteRow(rowId) : history.duplicateRow(rowId);
  return (await runCommand(done)).kind === 'success';
}

const openRowActionSheet = (offered: OfferedActions): Promise<RowAction | undefined> =>
  openSheet<RowAction>(
    (close) => (
      <ActionList>
        {offered(close).map((action) => (
          <BottomSheetActionButton key={action.label} {...action} />
        ))}
      </ActionList>
    ),
    { withDragHandle: true },
  );
