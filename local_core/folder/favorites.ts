import type { Handlers } from '../engine/handlers.ts';
import type { Store } from '../store/store.ts';
import { currentUser } from '../users/session.ts';
import { type View, viewColumns, viewInTree, viewMessage } from './views.ts';

/** The object that announces favourites. */
export const favoriteId = 'favorite';

/** The views that users have marked, in the order of marking. */
export const favorites: Handlers = {
  ReadFavorites({ store }) {
    const sql = `SELECT ${viewColumns} FROM views
      WHERE favorite IS NOT NULL AND trash_item IS NULL AND workspace_id = ? ORDER BY favorite`;
    const views = store.rows<View>(sql, currentUser(store).workspaceId);
    return { items: views.map((view) => viewMessage(view)) };
  },

  ToggleFavorite(context, { items }) {
    const { store } = context;
    const views = [...new Set(items)].map((id) => viewInTree(store, id));
    const left = views.filter(({ favorite }) => favorite !== null);
    const marked = views.filter(({ favorite }) => favorite === null);
    for (const { id } of left) store.run('UPDATE views SET favorite = NULL WHERE id = ?', id);
    const newest = markFavorites(store, marked);
    if (newest.length > 0) {
      context.post('DidFavoriteView', favoriteId, { items: newest.map((view) => viewMessage(view)) });
    }
    if (left.length > 0) context.post('DidUnfavoriteView', favoriteId, { items: left.map(unmarked) });
  },
};

/** Puts views at the end of the favourites, and gives them as they are now. */
export function markFavorites<Marked extends View>(store: Store, views: readonly Marked[]): Marked[] {
  return views.map((view) => {
    const sql = 'SELECT max(favorite) FROM views WHERE favorite IS NOT NULL';
    const favorite = (store.value<number | null>(sql) ?? 0) + 1;
    store.run('UPDATE views SET favorite = ? WHERE id = ?', favorite, view.id);
    return { ...view, favorite };
  });
}

/** How a view is announced that has left the favourites. */
export const unmarked = (view: View) => viewMessage({ ...view, favorite: null });
