/*
 * Opens a sheet that moves one column by naming another whose place it takes. The order is worked
 * out anew from the database's state, so it follows the groups while the sheet is open.
 */
import { useStore } from '~/base/react.ts';
import { openMoveSheet } from '~/ui_kit/action_sheet/move_sheet.tsx';
import type { DatabaseController } from '../../core/database_controller.ts';
import { type BoardColumn, boardColumns } from './board_columns.ts';

/** Lets people put a column elsewhere among those that are shown, or hidden, like it. */
export const openMoveColumn = (
  database: DatabaseController,
  { name, group: { groupId: id } }: BoardColumn,
): Promise<void> =>
  openMoveSheet({
    id,
    name,
    useOrder: () => {
      // The value isn't used: subscribing makes the sheet draw again after a move has changed the
      // groups.
      useStore(database, (state) => state.groups);
      const { shown, hidden } = boardColumns(database.state);
      const order = [shown, hidden].map((columns) => columns.map(({ group }) => group.groupId));
      // The list that holds this column is the one it moves in. If its group is in neither, the
      // order is empty.
      return order.find((ids) => ids.includes(id)) ?? [];
    },
    takePlaceOf: (otherId) => void database.moveGroup(id, otherId),
  });
