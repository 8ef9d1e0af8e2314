import type { CoreResult } from '~/bridge/dispatch.ts';
import { send } from '~/bridge/dispatch.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import type { ViewLayoutPB, ViewPB } from '~proto/folder_pb.ts';

/** Makes a further view of the rows that a table has. It stands below the table in the page tree. */
export async function createLinkedView(
  tableId: string,
  { name, layout }: { readonly name: string; readonly layout: ViewLayoutPB },
): Promise<CoreResult<ViewPB>> {
  const database = await runCommand(send('GetDatabaseId', { value: tableId }));
  if (database.kind === 'failure') return database;
  const meta = { database_id: database.value.value };
  return runCommand(send('CreateView', { parentViewId: tableId, name, layout, meta }));
}
