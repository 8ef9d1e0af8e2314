import { longestShortText } from '~/base/short_text.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import {
  copyDatabaseViews,
  firstViewOf,
  isLinked,
  rowPagesCopiedWith,
} from '../database/database_contents.ts';
import { copyDocuments } from '../document/document_contents.ts';
import { nameHome, tablesShownIn } from '../document/shown_tables.ts';
import type { Context } from '../engine/context.ts';
import type { Handlers } from '../engine/handlers.ts';
import { newId } from '../engine/ids.ts';
import type { Store } from '../store/store.ts';
import { speaker } from '../texts/texts.ts';
import { announceToParent } from './announce.ts';
import { placeBehindView } from './places.ts';
import { liesIn } from './surroundings.ts';
import { viewsBelow } from './tree.ts';
import { findView, findViews, insertView, shownFirstWords, type View, viewInTree } from './views.ts';

export const copies: Handlers = {
  DuplicateView(context, { id }) {
    const { store } = context;
    const view = viewInTree(store, id);
    const copyId = newId();
    const place = placeBehindView(store, id, view.parentId);
    // A page without a name shows its first words. The copy gets them as its name, to be told apart.
    const called = shownFirstWords(view) || view.name;
    const say = speaker(store);
    const sign = ` ${say('(copy)')}`;
    const name = called && called.slice(0, longestShortText - sign.length) + sign;
    copyView(context, view, { id: copyId, place, name });
    announceToParent(context, { ...view, id: copyId }, 'created');
  },
};

/**
 * Copies a view with `below`, all that lies below it, and all contents. Everything gets a new id, and what the
 * copied pages say about each other the copies say about the copies. A table that a copied text shows is copied,
 * too, wherever it lies, and its copy then lies below the text's.
 */
export function copyView(
  context: Context,
  view: View,
  changes: Partial<View> & { id: string },
  below = viewsBelow(context.store, view),
): void {
  const { store, now } = context;
  const copyIds = new Map<string, string>();
  let copied: View[] = [];
  /** The text for which each table from elsewhere is copied, by the table's id. */
  const bringers = new Map<string, string>();
  for (let found = [view, ...below]; found.length > 0; ) {
    for (const { id } of found) copyIds.set(id, id === view.id ? changes.id : newId());
    copied = [...copied, ...found];
    // A table brings the pages of its rows along, and below these there may be further tables.
    const rowPages = findViews(store, rowPagesCopiedWith(store, idsOf(found)));
    found = rowPages
      .flatMap((page) => [page, ...viewsBelow(store, page)])
      .filter(({ id }) => !copyIds.has(id));
    if (found.length > 0) continue;
    for (const { documentId, viewId } of tablesShownIn(store, idsOf(copied))) {
      if (copyIds.has(viewId) || bringers.has(viewId)) continue;
      const table = findView(store, viewId);
      if (!table) continue;
      // A further view lies below its table, and comes along with that.
      if (copyIds.has(firstViewOf(store, viewId) ?? '')) copyIds.set(viewId, newId());
      else if (isCopiedWithText(store, table, findView(store, documentId)!)) bringers.set(viewId, documentId);
      else continue;
      found.push(table);
    }
  }
  for (const original of copied) {
    const { id } = original;
    const parentId = bringers.get(id) ?? original.parentId;
    insertView(context, {
      ...original,
      id: copyIds.get(id)!,
      parentId: copyIds.get(parentId!) ?? parentId,
      trashItem: null,
      createTime: now,
      favorite: null,
      recent: null,
      ...(id === view.id && changes),
    });
  }
  copyDocuments(context, copyIds);
  copyDatabaseViews(context, copyIds);
  for (const [id, text] of bringers) nameHome(store, copyIds.get(id)!, copyIds.get(text)!);
}

const idsOf = (views: readonly View[]): string[] => views.map(({ id }) => id);

/**
 * Whether a copied text shows a copy of the table. It shows the same one when that is a further view, and in the page
 * of a row when it is the row's own table.
 */
export const isCopiedWithText = (store: Store, table: View, text: View): boolean =>
  table.workspaceId === text.workspaceId &&
  table.layout !== ViewLayoutPB.Document &&
  !isLinked(store, table.id) &&
  !liesIn(store, text.id, table.id);
