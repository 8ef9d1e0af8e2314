import { send } from '~/bridge/dispatch.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { DatabaseLayoutPB } from '~proto/database_pb.ts';
import type { DatabaseController } from '../../core/database_controller.ts';
import type { Group } from '../../core/groups/group_list.ts';

/** Shows or hides a column. For the one of the rows without a value the board's own setting tells. */
export function showGroup(database: DatabaseController, group: Group, isVisible: boolean) {
  const { groupId, fieldId } = group;
  return group.isDefault
    ? setBoard(database, { hideUngroupedColumn: !isVisible })
    : runCommand(send('UpdateGroup', { viewId: database.viewId, groupId, fieldId, visible: isVisible }));
}

/** Changes what the board remembers of its own look. Until that is known there is nothing to change. */
export async function setBoard(
  { viewId, state }: DatabaseController,
  changed: { hideUngroupedColumn?: boolean; collapseHiddenGroups?: boolean },
) {
  const board = state.layoutSetting?.board;
  if (!board) return;
  await runCommand(
    send('SetLayoutSetting', { viewId, layoutType: DatabaseLayoutPB.Board, board: { ...board, ...changed } }),
  );
}
