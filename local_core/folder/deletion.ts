import { deleteDatabaseViews } from '../database/database_contents.ts';
import { deleteDocuments } from '../document/document_contents.ts';
import type { Context } from '../engine/context.ts';
import { announceLeaving } from './leaving.ts';
import { viewsBelow } from './tree.ts';
import { findViews, type View, viewMessage } from './views.ts';

/**
 * Deletes views for good, with their contents. Together with a table go the pages of its rows, and what lies
 * below these.
 */
export function deleteForGood(context: Context, views: readonly View[]): void {
  const { store } = context;
  context.makesRoom = true;
  context.leavesNoTrace = true;
  let gone: View[] = [];
  let doomed = views;
  while (doomed.length > 0) {
    gone = [...gone, ...doomed];
    const ids = doomed.map(({ id }) => id);
    store.run('DELETE FROM views WHERE id IN (SELECT value FROM json_each(?))', JSON.stringify(ids));
    deleteDocuments(context, ids);
    doomed = withAllBelow(context, deleteDatabaseViews(context, ids));
  }
  // What lay below a row's page was on the lists until now; the others have left them for the trash.
  announceLeaving(
    context,
    gone.filter(({ trashItem }) => trashItem === null),
  );
  // Whoever has one of them open still wants to store words in it.
  for (const view of gone) context.post('DidDeleteView', view.id, viewMessage(view));
}

/** Those of the views that exist, and all below them. */
export function withAllBelow({ store }: Context, ids: readonly string[]): View[] {
  return findViews(store, ids).flatMap((view) => [view, ...viewsBelow(store, view)]);
}
