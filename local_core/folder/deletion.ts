import { deleteDatabaseViews, rowPagesGoneWith } from '../database/database_contents.ts';
import { deleteDocuments } from '../document/document_contents.ts';
import type { Context } from '../engine/context.ts';
import type { Store } from '../store/store.ts';
import { announceLeaving } from './leaving.ts';
import { keepShownTables } from './table_homes.ts';
import { viewsBelow } from './tree.ts';
import { findViews, type View, viewMessage } from './views.ts';

/**
 * Deletes views for good, with their contents and all that lies below them. Together with a table go the pages
 * of its rows, and what lies below these.
 */
export function deleteForGood(context: Context, views: readonly View[]): void {
  const { store } = context;
  context.makesRoom = true;
  context.leavesNoTrace = true;
  const gone = keepShownTables(context, () => allGoingWith(store, views), views, true);
  const ids = gone.map(({ id }) => id);
  const areGone = 'IN (SELECT value FROM json_each(?))';
  store.run(`DELETE FROM views WHERE id ${areGone}`, JSON.stringify(ids));
  store.run(`DELETE FROM trash_items WHERE view_id ${areGone}`, JSON.stringify(ids));
  deleteDocuments(context, ids);
  deleteDatabaseViews(context, ids);
  // What lay below a row's page was on the lists until now; the others have left them for the trash.
  announceLeaving(
    context,
    gone.filter(({ trashItem }) => trashItem === null),
  );
  // Whoever has one of them open still wants to store words in it.
  for (const view of gone) context.post('DidDeleteView', view.id, viewMessage(view));
}

function allGoingWith(store: Store, views: readonly View[]): View[] {
  const withBelow = (tops: readonly View[]) => tops.flatMap((view) => [view, ...viewsBelow(store, view)]);
  let going: View[] = [];
  for (let found = withBelow(views); found.length > 0; ) {
    going = [...going, ...found];
    const idsOf = (each: readonly View[]) => each.map(({ id }) => id);
    found = withBelow(findViews(store, rowPagesGoneWith(store, idsOf(found), idsOf(going))));
  }
  return going;
}
