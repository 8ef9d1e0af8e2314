/*
 * Answers requests about workspaces from the `workspaces` table and builds their messages. The two
 * handlers that read the current workspace go through `currentWorkspace`, which takes the id from
 * the signed-in user and refuses when no row has it. The exported helpers get the store and an id
 * or a row, and don't look at who is signed in.
 */
import { ErrorCode } from '~proto/envelope_pb.ts';
import { UserFolderPBSchema } from '~proto/folder_pb.ts';
import { encode } from '../engine/encoded.ts';
import type { Handlers } from '../engine/handlers.ts';
import { refuse } from '../engine/refusal.ts';
import type { Store } from '../store/store.ts';
import { currentUser } from '../users/session.ts';
import { workspaceTree } from './tree.ts';
import { findView, viewMessage } from './views.ts';

export const workspaces: Handlers = {
  ReadCurrentWorkspace: ({ store }) => workspaceMessage(store, currentWorkspace(store)),

  ReadWorkspaceViews({ store }, { value }) {
    if (!findWorkspace(store, value)) refuse(ErrorCode.RecordNotFound, 'This workspace no longer exists.');
    return { items: workspaceTree(store, value) };
  },

  GetCurrentWorkspaceSetting({ store }) {
    const { id, latestViewId } = currentWorkspace(store);
    // The id may be null or belong to a view that is gone. Both leave `latestView` undefined, and
    // the request still succeeds.
    const latestView = latestViewId ? findView(store, latestViewId) : undefined;
    return { workspaceId: id, latestView: latestView && viewMessage(latestView) };
  },

  /** Also called for screens that show no view, under names of their own. */
  SetLatestView({ store }, { value }) {
    const view = findView(store, value);
    // The comparison with null must stay strict. An unknown id gives `undefined`, which isn't
    // null, so it ends as null just as a view in the trash does, and `view.id` is read only when
    // there is a view.
    const latest = view?.trashItem === null ? view.id : null;
    store.run(
      'UPDATE workspaces SET latest_view_id = ? WHERE id = ?',
      latest,
      currentUser(store).workspaceId,
    );
  },
};

interface Workspace {
  id: string;
  name: string;
  createTime: number;
  latestViewId: string | null;
}

export function findWorkspace(store: Store, id: string): Workspace | undefined {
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

export function workspaceMessage(store: Store, { id, name, createTime }: Workspace) {
  return { id, name, createTime: BigInt(createTime), views: workspaceTree(store, id) };
}
