import type { Context } from '../engine/context.ts';
import type { Handlers } from '../engine/handlers.ts';
import { announceTopLevel, isAtTop } from './announce.ts';
import { deleteForGood } from './deletion.ts';
import { announceLeaving } from './leaving.ts';
import { takeTablesFromTrash } from './missed_tables.ts';
import { keepShownTables } from './table_homes.ts';
import { itemWith, listTrash, trashedTops, viewInTrash } from './trash_items.ts';
import { announceTrash, moveToTrash, restore } from './trash_moves.ts';
import { viewsBelow } from './tree.ts';
import { findView, type View, viewInTree } from './views.ts';

/** Deleting pages, bringing them back, and deleting them for good. */
export const trash: Handlers = {
  DeleteView(context, { items }) {
    context.makesRoom = true;
    deleteViews(context, items);
  },

  ListTrashItems: ({ store }) => ({ items: listTrash(store) }),

  RestoreTrashItem(context, { id }) {
    restore(context, [itemWith(context.store, viewInTrash(context.store, id))]);
    takeTablesFromTrash(context);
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

/** Puts views into the trash. A table below them that is shown by a text elsewhere moves to that text first. */
export function deleteViews(context: Context, ids: readonly string[]): void {
  const { store } = context;
  const chosen = ids.map((id) => viewInTree(store, id));
  keepShownTables(context, () => chosen.flatMap((view) => viewsBelow(store, view)), chosen);
  let deleted: View[] = [];
  for (const view of chosen) {
    const wentWithAnother = findView(store, view.id)!.trashItem !== null;
    if (!wentWithAnother) deleted = [...deleted, ...moveToTrash(context, view)];
  }
  announceTopLevel(context, deleted.filter(isAtTop), 'deleted');
  announceLeaving(context, deleted);
  announceTrash(context);
}

/** Deletes views of the trash for good, with what their item holds below them. */
function remove(context: Context, views: readonly View[]): void {
  const { store } = context;
  for (const view of views) {
    const wentWithAnother = !findView(store, view.id);
    if (wentWithAnother) continue;
    deleteForGood(context, [view]);
  }
  announceTrash(context);
}
