import type { RowPages } from '../database/row_pages.ts';
import { copyView } from './copies.ts';
import { deleteForGood } from './deletion.ts';
import { findView, findViews } from './views.ts';

/** What databases need of the pages of their rows. */
export const rowPages: RowPages = {
  copy(context, pageId, copyId) {
    const page = findView(context.store, pageId);
    if (page) copyView(context, page, { id: copyId });
  },

  delete(context, pageIds) {
    deleteForGood(context, findViews(context.store, pageIds));
  },
};
