import { completeRestoredViews } from '../database/database_contents.ts';
import type { Context } from '../engine/context.ts';
import { findCurrentUser } from '../users/session.ts';
import { announceToParent, announceTopLevel, isAtTop } from './announce.ts';
import { addFavorites } from './favorites.ts';
import { listTrash, putInTrash, takeFromTrash } from './trash_items.ts';
import { viewWithChildren } from './tree.ts';
import { type View, viewMessage } from './views.ts';

/** Sends the whole list of the trash, since the screens never change it themselves. */
export function announceTrash(context: Context): void {
  if (!findCurrentUser(context.store)) return;
  context.post('DidUpdateTrash', 'trash', { items: listTrash(context.store) });
}

/**
 * Moves a view with all below it to the trash, and returns them as they were. The caller still has to announce the top
 * level and the lists.
 */
export function moveToTrash(context: Context, view: View): View[] {
  const index = context.store.value<number>(
    'SELECT count(*) FROM views WHERE parent_id = ? AND trash_item IS NULL AND place < ?',
    view.parentId,
    view.place,
  );
  const moved = putInTrash(context, view);
  for (const { id } of moved) {
    context.post('DidMoveViewToTrash', id, { viewId: id, index: id === view.id ? index : undefined });
  }
  if (!isAtTop(view)) announceToParent(context, view, 'deleted');
  return moved;
}

export function restore(context: Context, items: readonly number[]): void {
  takeBack(context, items, () => announceTrash(context));
}

/** As `restore`, for items that the list of the trash doesn't show. */
export function takeBack(context: Context, items: readonly number[], announceList = () => {}): void {
  const { store } = context;
  const favorites: View[] = [];
  const atTop: View[] = [];
  const all: string[] = [];
  for (const item of items) {
    const restored = takeFromTrash(store, item);
    all.push(...restored.map(({ id }) => id));
    const [top] = restored as [View];
    for (const view of restored) {
      const message = view === top ? viewWithChildren(store, top) : viewMessage(view);
      context.post('DidRestoreView', view.id, message);
      if (view.favorite !== null) favorites.push(view);
    }
    if (isAtTop(top)) atTop.push(top);
    else announceToParent(context, top, 'created');
  }
  announceTopLevel(context, atTop, 'created');
  addFavorites(context, favorites);
  announceList();
  completeRestoredViews(context, all);
}
