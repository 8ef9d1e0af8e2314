import { makeSuccess } from '~/base/result.ts';
import { type CoreResult, send } from '~/bridge/dispatch.ts';
import type { ViewPB } from '~proto/folder_pb.ts';
import { showsTable } from '../pages/page_kinds.ts';

/** All tables of the workspace, in the order of the page tree. A further view of a table is no other table. */
export async function readTables(): Promise<CoreResult<readonly ViewPB[]>> {
  const workspace = await send('ReadCurrentWorkspace');
  return workspace.kind === 'failure' ? workspace : makeSuccess(tablesAmong(workspace.value.views));
}

const tablesAmong = (views: readonly ViewPB[]): readonly ViewPB[] =>
  views.flatMap((view) =>
    showsTable(view)
      ? [view, ...tablesAmong(view.childViews.filter((child) => !showsTable(child)))]
      : tablesAmong(view.childViews),
  );
