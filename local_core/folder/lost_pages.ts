import { Context } from '../engine/context.ts';
import { findCurrentUser } from '../users/session.ts';
import { deleteForGood } from './deletion.ts';
import { type View, viewColumns } from './views.ts';

/** Deletes for good the pages of rows that can't come back any more, whoever had them. */
export function deleteLostPages(context: Context): void {
  const { store } = context;
  const home = findCurrentUser(store)?.workspaceId;
  const pages = store.rows<View>(
    `SELECT ${viewColumns} FROM trash_items JOIN views ON id = view_id
     WHERE parent_id IS NULL AND id NOT IN (SELECT page_id FROM deleted_rows)`,
  );
  if (pages.length === 0) return;
  deleteForGood(
    context,
    pages.filter(({ workspaceId }) => workspaceId === home),
  );
  // The person who is signed in gets no notifications of other users' pages.
  deleteForGood(
    new Context(store),
    pages.filter(({ workspaceId }) => workspaceId !== home),
  );
}

/** On a full device, notes that were deleted with their rows make room for new words. These rows can't come back then. */
export function giveUpPagesOfRows(context: Context): void {
  context.store.run('DELETE FROM deleted_rows WHERE page_id IN (SELECT view_id FROM trash_items)');
  deleteLostPages(context);
}
