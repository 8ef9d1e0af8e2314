/*
 * Keeps the order of favourites as a rising number in each view's `favorite` column, null where a
 * view isn't marked. A toggle sorts the views by that column, stores the change and then announces
 * it under one fixed object id.
 */
import type { Context } from '../engine/context.ts';
import type { Handlers } from '../engine/handlers.ts';
import { currentUser } from '../users/session.ts';
import { type View, viewColumns, viewInTree, viewMessage } from './views.ts';

/** The object that announces favourites. */
const favoriteId = 'favorite';

/** The views that users have marked, in the order of marking. */
export const favorites: Handlers = {
  ReadFavorites({ store }) {
    // A marked view in the trash keeps its number but isn't listed.
    const sql = `SELECT ${viewColumns} FROM views
      WHERE favorite IS NOT NULL AND trash_item IS NULL AND workspace_id = ? ORDER BY favorite`;
    const views = store.rows<View>(sql, currentUser(store).workspaceId);
    return { items: views.map((view) => viewMessage(view)) };
  },

  ToggleFavorite(context, { items }) {
    const { store } = context;
    // An id that is given twice counts once; otherwise a newly marked view would get two numbers
    // and be announced twice.
    const views = [...new Set(items)].map((id) => viewInTree(store, id));
    const left = views.filter(({ favorite }) => favorite !== null);
    const marked = views.filter(({ favorite }) => favorite === null);
    for (const { id } of left) store.run('UPDATE views SET favorite = NULL WHERE id = ?', id);
    addFavorites(context, marked);
    announceUnmarked(context, left);
  },
};

/** Puts views at the end of the favourites. */
export function addFavorites(context: Context, views: readonly View[]): void {
  const { store } = context;
  const items = views.map((view) => {
    // Asked anew for each view, as the update before has raised it: after a highest of 4, two
    // views get 5 and 6. Without any favourites the first gets 1.
    const latest = store.value<number | null>('SELECT max(favorite) FROM views WHERE favorite IS NOT NULL');
    const favorite = (latest ?? 0) + 1;
    store.run('UPDATE views SET favorite = ? WHERE id = ?', favorite, view.id);
    return viewMessage({ ...view, favorite });
  });
  if (items.length > 0) context.post('DidFavoriteView', favoriteId, { items });
}

/** Tells that views have left the favourites. */
export function announceUnmarked(context: Context, views: readonly View[]): void {
  const items = views.map((view) => viewMessage({ ...view, favorite: null }));
  if (items.length > 0) context.post('DidUnfavoriteView', favoriteId, { items });
}
