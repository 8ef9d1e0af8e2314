import type { Context } from '../engine/context.ts';
import type { Handlers } from '../engine/handlers.ts';
import { announceToParent, announceTopLevel, isAtTop } from './announce.ts';
import { deleteForGood } from './deletion.ts';
import { addFavorites } from './favorites.ts';
import { announceLeaving } from './leaving.ts';
import { listTrash, putInTrash, takeFromTrash, trashedTops, viewInTrash } from './trash_items.ts';
import { viewsBelow, viewWithChildren } from './tree.ts';
import { findView, type View, viewInTree, viewMessage } from './views.ts';

/** Deleting pages, bringing them back, and deleting them for good. */
export const trash: Handlers = {
  DeleteView(context, { items }) {
    const { store } = context;
    context.makesRoom = true;
    const chosen = items.map((id) => viewInTree(store, id));
    let deleted: View[] = [];
    for (const view of chosen) {
      const wentWithAnother = findView(store, view.id)!.trashItem !== null;
      if (!wentWithAnother) deleted = [...deleted, ...moveToTrash(context, view)];
    }
    announceTopLevel(context, deleted.filter(isAtTop), 'deleted');
    announceLeaving(context, deleted);
    announceTrash(context);
  },

  ListTrashItems: ({ store }) => ({ items: listTrash(store) }),

  RestoreTrashItem(context, { id }) {
    restore(context, [viewInTrash(context.store, id).trashItem]);
  },

  RecoverAllTrashItems(context) {
    // The newest first: a page that was deleted before its parent then finds its place again.
    restore(
      context,
      trashedTops(context.store).map(({ trashItem }) => trashItem),
    );
  },

  PermanentlyDeleteTrashItem(context, { items }) {
    remove(
      context,
      items.map(({ id }) => viewInTrash(context.store, id)),
    );
  },

  PermanentlyDeleteAllTrashItem(context) {
    remove(context, trashedTops(context.store));
  },
};

/** The list never changes itself on the screens, so that it always comes whole. */
function announceTrash(context: Context): void {
  context.post('DidUpdateTrash', 'trash', { items: listTrash(context.store) });
}

function moveToTrash(context: Context, view: View): View[] {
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

function restore(context: Context, items: readonly number[]): void {
  const { store } = context;
  const favorites: View[] = [];
  const atTop: View[] = [];
  for (const item of items) {
    const restored = takeFromTrash(store, item);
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
  announceTrash(context);
}

/** Deletes views of the trash for good, with what their item holds below them. */
function remove(context: Context, views: readonly View[]): void {
  const { store } = context;
  for (const view of views) {
    const wentWithAnother = !findView(store, view.id);
    if (wentWithAnother) continue;
    deleteForGood(context, [view, ...viewsBelow(store, view)]);
    store.run('DELETE FROM trash_items WHERE view_id = ?', view.id);
  }
  announceTrash(context);
}
