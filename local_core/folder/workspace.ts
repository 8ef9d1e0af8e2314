import { ErrorCode } from '~proto/envelope_pb.ts';
import { UserFolderPBSchema } from '~proto/folder_pb.ts';
import type { Context } from '../engine/context.ts';
import { encode } from '../engine/encoded.ts';
import type { Handlers } from '../engine/handlers.ts';
import { newId } from '../engine/ids.ts';
import { checkShort } from '../engine/length_limits.ts';
import { refuse } from '../engine/refusal.ts';
import type { Store } from '../store/store.ts';
import { speaker } from '../texts/texts.ts';
import { currentUser } from '../users/session.ts';
import { createFirstPages } from './first_pages.ts';
import { putInTrash } from './trash_items.ts';
import { childrenOf, workspaceTree } from './tree.ts';
import { findView, viewMessage } from './views.ts';

export const workspaces: Handlers = {
  /** Nothing switches between workspaces, so the new one doesn't become the current one. */
  CreateWorkspace(context, { name }) {
    const { store } = context;
    const id = createWorkspace(context, checkShort(name) || firstName(store));
    store.run('UPDATE workspaces SET owner = ? WHERE id = ?', currentUser(store).userId, id);
    return workspaceMessage(store, findWorkspace(store, id)!);
  },

  ReadCurrentWorkspace: ({ store }) => workspaceMessage(store, currentWorkspace(store)),

  ReadWorkspaceViews({ store }, { value }) {
    if (!findWorkspace(store, value)) refuse(ErrorCode.RecordNotFound, 'This workspace no longer exists.');
    return { items: workspaceTree(store, value) };
  },

  GetCurrentWorkspaceSetting({ store }) {
    const { id, latestViewId } = currentWorkspace(store);
    const latestView = latestViewId ? findView(store, latestViewId) : undefined;
    return { workspaceId: id, latestView: latestView && viewMessage(latestView) };
  },

  /** Also called for screens that show no view, under names of their own. */
  SetLatestView({ store }, { value }) {
    const view = findView(store, value);
    const latest = view?.trashItem === null ? view.id : null;
    store.run(
      'UPDATE workspaces SET latest_view_id = ? WHERE id = ?',
      latest,
      currentUser(store).workspaceId,
    );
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

interface Workspace {
  id: string;
  name: string;
  createTime: number;
  latestViewId: string | null;
}

function findWorkspace(store: Store, id: string): Workspace | undefined {
  const sql = `SELECT id, name, create_time AS createTime, latest_view_id AS latestViewId
    FROM workspaces WHERE id = ?`;
  return store.row<Workspace>(sql, id);
}

/** The current workspace. When it is lost, the refusal names it, so that the user can have it reset. */
function currentWorkspace(store: Store): Workspace {
  const { userId, workspaceId } = currentUser(store);
  const workspace = findWorkspace(store, workspaceId);
  if (workspace) return workspace;
  const folder = encode(UserFolderPBSchema, { uid: BigInt(userId), workspaceId });
  return refuse(ErrorCode.WorkspaceDataNotSync, "Your workspace can't be read.", folder);
}

function workspaceMessage(store: Store, { id, name, createTime }: Workspace) {
  return { id, name, createTime: BigInt(createTime), views: workspaceTree(store, id) };
}
