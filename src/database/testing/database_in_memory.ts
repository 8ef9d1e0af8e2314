import { services } from '~/base/services.ts';
import { type CoreResult, send } from '~/bridge/dispatch.ts';
import type { CoreInMemory } from '~/user/testing/core_in_memory.ts';
import { settled, WorkspaceInMemory } from '~/workspace/testing/workspace_in_memory.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import type { DatabaseController } from '../core/database_controller.ts';
import { openDatabasesKey } from '../core/open_databases.ts';

/** A workspace in memory with an open grid: the fields Name, Status and Date, and three empty rows. */
export class DatabaseInMemory {
  private constructor(
    readonly core: CoreInMemory,
    readonly workspaceId: string,
    readonly grid: DatabaseController,
  ) {}

  static async start(): Promise<DatabaseInMemory> {
    const workspace = await WorkspaceInMemory.start();
    const grid = { parentViewId: workspace.id, name: 'Grid', layout: ViewLayoutPB.Grid };
    const { id } = answerOf(await send('CreateView', grid));
    return new DatabaseInMemory(workspace.core, workspace.id, await open(id));
  }

  /** Opens a further view of the same database. */
  async addView(layout: ViewLayoutPB): Promise<DatabaseController> {
    const { value } = answerOf(await send('GetDatabaseId', { value: this.grid.viewId }));
    const view = { parentViewId: this.grid.viewId, name: '', layout, meta: { database_id: value } };
    return open(answerOf(await send('CreateView', view)).id);
  }
}

const ways = new WeakMap<DatabaseController, () => void>();

/** Leaves the page that shows the view. */
export const leave = (database: DatabaseController): void => ways.get(database)?.();

/** Holds the view as a page does, and waits until it is open. */
export async function open(viewId: string): Promise<DatabaseController> {
  const databases = services.get(openDatabasesKey);
  ways.set(databases.get(viewId), databases.hold(viewId));
  const database = databases.get(viewId);
  while (database.state.loadingState.type === 'loading') await settled();
  return database;
}

/** The answer to a request that can't fail here. */
export function answerOf<Value>(result: CoreResult<Value>): Value {
  if (result.kind === 'failure') throw new Error(result.failure.msg);
  return result.value;
}
