/*
 * Lets the database code copy, trash and restore the page behind a row by handing each request to
 * the folder's own operations. Where no view is stored for the page id, these three do nothing.
 */
import type { RowPages } from '../database/row_pages.ts';
import { copyView } from './copies.ts';
import { announceLeaving } from './leaving.ts';
import { deleteLostPages } from './lost_pages.ts';
import { keepShownTables } from './table_homes.ts';
import { moveToTrash, takeBack } from './trash_moves.ts';
import { viewsBelow } from './tree.ts';
import { findView } from './views.ts';

/** What databases need of the pages of their rows. */
export const rowPages: RowPages = {
  copy(context, pageId, copyId) {
    const page = findView(context.store, pageId);
    if (page) copyView(context, page, { id: copyId });
  },

  /** The page goes to the trash, whose list doesn't show it. */
  putAside(context, pageId) {
    const { store } = context;
    const page = findView(store, pageId);
    if (!page) return;
    // Has to come before the move: a table below the page that a text elsewhere shows goes to that
    // text, and would otherwise land in the trash too.
    keepShownTables(context, () => viewsBelow(store, page), [page]);
    announceLeaving(context, moveToTrash(context, page));
  },

  bringBack(context, pageId) {
    const item = findView(context.store, pageId)?.trashItem;
    if (item) takeBack(context, [item]);
  },

  deleteLost: deleteLostPages,
};
