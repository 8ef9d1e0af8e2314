import { useStore } from '~/base/react.ts';
import { openMoveSheet } from '~/ui_kit/action_sheet/move_sheet.tsx';
import { DatabaseLayoutPB } from '~proto/database_pb.ts';
import type { DatabaseController } from '../../core/database_controller.ts';
import { historyOf } from '../history/table_history.ts';
import { readRow } from './read_row.ts';

/** Where rows are sorted, or stand on their days, nobody puts them in order. */
export const hasOrderByHand = ({ state: { layout, sorts } }: DatabaseController): boolean =>
  layout !== DatabaseLayoutPB.Calendar && sorts.length === 0;

/** Lets people put a row elsewhere among the others, or a card among those of its column. */
export async function openMoveRow(database: DatabaseController, rowId: string): Promise<void> {
  const { name } = await readRow(database, rowId);
  const columnOf = () => database.state.groups.find(({ rowIds }) => rowIds.includes(rowId));
  await openMoveSheet({
    id: rowId,
    name,
    useOrder: () => {
      const rows = useStore(database, (state) => state.rows);
      useStore(database, (state) => state.groups);
      return columnOf()?.rowIds ?? rows.map((row) => row.rowId);
    },
    takePlaceOf: (toRowId) => {
      const column = columnOf();
      if (!column) void historyOf(database).moveRow(rowId, toRowId);
      else {
        const groups = { fromGroupId: column.groupId, toGroupId: column.groupId };
        void database.moveCard({ rowId, ...groups, toRowId });
      }
    },
  });
}
