import { longestShortText } from '~/base/short_text.ts';
import { copyDatabaseViews, rowPagesCopiedWith } from '../database/database_contents.ts';
import { copyDocuments } from '../document/document_contents.ts';
import type { Context } from '../engine/context.ts';
import type { Handlers } from '../engine/handlers.ts';
import { newId } from '../engine/ids.ts';
import { announceToParent } from './announce.ts';
import { placeBehindView } from './places.ts';
import { viewsBelow } from './tree.ts';
import { findViews, insertView, type View, viewInTree } from './views.ts';

const copySign = ' (copy)';

export const copies: Handlers = {
  DuplicateView(context, { id }) {
    const { store } = context;
    const view = viewInTree(store, id);
    const copyId = newId();
    const place = placeBehindView(store, id, view.parentId);
    const name = view.name && view.name.slice(0, longestShortText - copySign.length) + copySign;
    copyView(context, view, { id: copyId, place, name });
    announceToParent(context, { ...view, id: copyId }, 'created');
  },
};

/**
 * Copies a view with all that lies below it and all contents. Everything gets a new id, and what the copied
 * pages say about each other the copies say about the copies.
 */
export function copyView(context: Context, view: View, changes: Partial<View> & { id: string }): void {
  const { store, now } = context;
  const copyIds = new Map<string, string>();
  // A table brings the pages of its rows along, and below these there may be further tables.
  let found = [view, ...viewsBelow(store, view)];
  let copied: View[] = [];
  while (found.length > 0) {
    for (const { id } of found) copyIds.set(id, id === view.id ? changes.id : newId());
    copied = [...copied, ...found];
    const rowPages = rowPagesCopiedWith(
      store,
      found.map(({ id }) => id),
    ).filter((id) => !copyIds.has(id));
    found = findViews(store, rowPages).flatMap((page) => [page, ...viewsBelow(store, page)]);
  }
  for (const original of copied) {
    const { id, parentId } = original;
    insertView(context, {
      ...original,
      id: copyIds.get(id)!,
      parentId: copyIds.get(parentId!) ?? parentId,
      createTime: now,
      favorite: null,
      recent: null,
      ...(id === view.id && changes),
    });
  }
  copyDocuments(context, copyIds);
  copyDatabaseViews(context, copyIds);
}
