import type { Context } from '../engine/context.ts';
import type { Handlers } from '../engine/handlers.ts';
import type { Store } from '../store/store.ts';
import { currentUser, findCurrentUser } from '../users/session.ts';
import { findView, type View, viewColumns, viewMessage } from './views.ts';

const mostRecents = 50;

/** The pages that were opened last, the latest at the end. */
export const recents: Handlers = {
  ReadRecentViews: ({ store }) => ({ items: recentViews(store).map((view) => viewMessage(view)) }),

  UpdateRecentViews(context, { viewIds, addInRecent }) {
    const { store } = context;
    const before = recentIds(store);
    for (const id of viewIds) {
      if (addInRecent) addRecent(store, id);
      else store.run('UPDATE views SET recent = NULL WHERE id = ?', id);
    }
    const now = recentIds(store);
    const leaving = now.splice(0, now.length - mostRecents);
    for (const id of leaving) store.run('UPDATE views SET recent = NULL WHERE id = ?', id);
    // Whoever shows the list reads it anew, so that only a real change is told.
    if (now.join() !== before.join()) announceRecents(context);
  },
};

export function announceRecents(context: Context): void {
  if (!findCurrentUser(context.store)) return;
  context.post('DidUpdateRecentViews', 'recent_views', { items: recentIds(context.store) });
}

/** A page adds itself when it closes, which may be after its deletion. */
export function addRecent(store: Store, id: string): void {
  const view = findView(store, id);
  if (!view || view.trashItem !== null || view.parentId === null) return;
  const latest = store.value<number | null>('SELECT max(recent) FROM views WHERE recent IS NOT NULL');
  store.run('UPDATE views SET recent = ? WHERE id = ?', (latest ?? 0) + 1, id);
}

const recentIds = (store: Store) => recentViews(store).map(({ id }) => id);

function recentViews(store: Store): View[] {
  const sql = `SELECT ${viewColumns} FROM views WHERE recent IS NOT NULL AND workspace_id = ? ORDER BY recent`;
  return store.rows<View>(sql, currentUser(store).workspaceId);
}
