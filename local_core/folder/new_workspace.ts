import type { Context } from '../engine/context.ts';
import type { Handlers } from '../engine/handlers.ts';
import { newId } from '../engine/ids.ts';
import { checkShort } from '../engine/length_limits.ts';
import type { Store } from '../store/store.ts';
import { speaker } from '../texts/texts.ts';
import { currentUser } from '../users/session.ts';
import { createFirstPages } from './first_pages.ts';
import { putInTrash } from './trash_items.ts';
import { childrenOf } from './tree.ts';
import { findWorkspace, workspaceMessage } from './workspace.ts';

export const newWorkspaces: Handlers = {
  /** Nothing switches between workspaces, so the new one doesn't become the current one. */
  CreateWorkspace(context, { name }) {
    const { store } = context;
    const id = createWorkspace(context, checkShort(name) || firstName(store));
    store.run('UPDATE workspaces SET owner = ? WHERE id = ?', currentUser(store).userId, id);
    return workspaceMessage(store, findWorkspace(store, id)!);
  },
};

function firstName(store: Store): string {
  const say = speaker(store);
  return say('My workspace');
}

/** Makes the workspace that every new user gets, and gives its id. */
export function createWorkspaceWithFirstPages(context: Context): string {
  return createWorkspace(context, firstName(context.store));
}

/** Makes a lost workspace anew, under the same id. Its old pages go to the trash. */
export function resetWorkspace(context: Context, id: string): void {
  for (const view of childrenOf(context.store, id)) putInTrash(context, view);
  storeWorkspace(context, id, firstName(context.store));
}

function createWorkspace(context: Context, name: string): string {
  const id = newId();
  storeWorkspace(context, id, name);
  return id;
}

function storeWorkspace(context: Context, id: string, name: string): void {
  const sql = 'INSERT OR REPLACE INTO workspaces (id, name, create_time) VALUES (?, ?, ?)';
  context.store.run(sql, id, name, context.now);
  createFirstPages(context, id);
}
