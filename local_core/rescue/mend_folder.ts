import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { databaseViewLayoutOf } from '../database/database_contents.ts';
import { decodeMeta } from '../database/rows/row.ts';
import type { Context } from '../engine/context.ts';
import { isId, newId } from '../engine/ids.ts';
import { lastPlace } from '../folder/places.ts';
import { insertView } from '../folder/views.ts';
import type { Store } from '../store/store.ts';
import { newUserId } from '../users/new_user_id.ts';
import { openSession } from '../users/session.ts';

/** Gives each document and table a page that can be reached by the person who wrote it. */
export function mendFolder(context: Context): void {
  const { store } = context;
  const pages =
    'SELECT id FROM views UNION ALL SELECT id FROM documents UNION ALL SELECT id FROM database_views';
  const isEmpty = store.value(pages) === undefined;
  if (isEmpty && store.value('SELECT id FROM users') === undefined) return;
  const home = mendWorkspace(context);
  makeLostPages(context, home);
  const ofRows = pagesOfRows(store);
  mendTrash(store, ofRows);
  mendTree(store, ofRows);
}

/** The workspace of the person who used the app last. Whatever is lost of both is made anew. */
function mendWorkspace({ store, now }: Context): string {
  let user = store.row<{ id: number; workspaceId: string }>(
    `SELECT id, workspace_id AS workspaceId FROM users
     ORDER BY id IN (SELECT user_id FROM session) DESC, id LIMIT 1`,
  );
  if (!user) {
    const workspaceId =
      store.value('SELECT workspace_id FROM views GROUP BY 1 ORDER BY count(*) DESC LIMIT 1') ??
      store.value('SELECT id FROM workspaces') ??
      newId();
    user = { id: newUserId(), workspaceId };
    const insert = "INSERT INTO users (id, email, name, workspace_id) VALUES (?, '', '', ?)";
    store.run(insert, user.id, workspaceId);
  }
  if (!store.value('SELECT only FROM session JOIN users ON id = user_id')) openSession(store, user.id);
  const insert =
    "INSERT OR IGNORE INTO workspaces (id, name, create_time) SELECT workspace_id, '', ? FROM users";
  store.run(insert, now);
  store.run(
    'UPDATE views SET workspace_id = ? WHERE workspace_id NOT IN (SELECT id FROM workspaces)',
    user.workspaceId,
  );
  return user.workspaceId;
}

function makeLostPages(context: Context, workspaceId: string): void {
  const { store } = context;
  // They get their place with the others that have no parent.
  const make = (id: string, layout: ViewLayoutPB) => {
    // Damaged bytes can look like a row.
    if (isId(id)) insertView(context, { id, workspaceId, parentId: null, name: '', layout });
  };
  const isLost = 'id NOT IN (SELECT id FROM views)';
  for (const id of store.column(`SELECT id FROM documents WHERE ${isLost}`)) make(id, ViewLayoutPB.Document);
  const views = `SELECT id, layout FROM database_views WHERE ${isLost}`;
  for (const { id, layout } of store.rows<{ id: string; layout: number }>(views)) {
    make(id, databaseViewLayoutOf(layout));
  }
}

const pagesOfRows = (store: Store): Set<string> =>
  new Set(store.column<Uint8Array>('SELECT meta FROM rows').map((meta) => decodeMeta(meta).documentId));

/** Takes out of the trash what belongs to a lost item, and the pages of rows that are in their table. */
function mendTrash(store: Store, ofRows: ReadonlySet<string>): void {
  const ofDeletedRows = store.column(
    'SELECT id FROM trash_items JOIN views ON id = view_id WHERE parent_id IS NULL',
  );
  for (const id of ofDeletedRows) {
    if (ofRows.has(id)) store.run('DELETE FROM trash_items WHERE view_id = ?', id);
  }
  store.run('DELETE FROM trash_items WHERE view_id NOT IN (SELECT id FROM views)');
  store.run('UPDATE views SET trash_item = NULL WHERE trash_item NOT IN (SELECT number FROM trash_items)');
}

/** Pages whose parent or row is lost go to the end of the top level. In the trash only a row's own page has no parent. */
function mendTree(store: Store, ofRows: ReadonlySet<string>): void {
  const alone = store.rows<{ id: string; workspaceId: string }>(
    `SELECT id, workspace_id AS workspaceId FROM views
     WHERE parent_id IS NULL AND trash_item IS NULL
       OR parent_id NOT IN (SELECT id FROM views) AND parent_id NOT IN (SELECT id FROM workspaces)
     ORDER BY parent_id, place`,
  );
  for (const { id, workspaceId } of alone) {
    // A row's own page stands in no tree.
    if (ofRows.has(id)) continue;
    const place = lastPlace(store, workspaceId);
    store.run('UPDATE views SET parent_id = ?, place = ? WHERE id = ?', workspaceId, place, id);
  }
}
