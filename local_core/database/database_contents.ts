import type { ViewLayoutPB } from '~proto/folder_pb.ts';
import type { Context } from '../engine/context.ts';
import type { Store } from '../store/store.ts';

/** The layouts of views that show a database. */
export type DatabaseViewLayout = ViewLayoutPB.Grid | ViewLayoutPB.Board | ViewLayoutPB.Calendar;

/** Makes a database with its first fields and rows, and `viewId` as its first view. Posts nothing. */
export function createDatabase(context: Context, viewId: string, layout: DatabaseViewLayout): void {
  void [context, viewId, layout];
}

/**
 * Makes `viewId` a further view of a database, which starts as the first one looks. Refuses an unknown
 * database. Posts the new field when the layout needs one that the database hasn't.
 */
export function createFurtherView(
  context: Context,
  viewId: string,
  layout: DatabaseViewLayout,
  databaseId: string,
): void {
  void [context, viewId, layout, databaseId];
}

/**
 * Shows a view in another layout. Posts the new field when the layout needs one that the database hasn't.
 * Comes before the view's own notification, since the new page opens the database at once.
 */
export function changeLayout(context: Context, viewId: string, layout: DatabaseViewLayout): void {
  void [context, viewId, layout];
}

/**
 * The pages of all rows that `copyDatabaseViews` copies along with these views. Not every row's page has
 * been made yet.
 */
export function rowPagesCopiedWith(store: Store, viewIds: Iterable<string>): string[] {
  void [store, viewIds];
  return [];
}

/**
 * Copies the contents of database views; `copies` names the copy of each view, and may hold pages of rows
 * and other views too. A database is copied when its first view is among them, and the copy of any other
 * view is a further view of the old one. Posts nothing.
 */
export function copyDatabaseViews(context: Context, copies: ReadonlyMap<string, string>): void {
  void [context, copies];
}

/**
 * Deletes views for good, and every database that loses its last one. Gives the pages of its rows, which
 * are to be deleted too. Ids of other views are ignored. Posts nothing.
 */
export function deleteDatabaseViews(context: Context, viewIds: Iterable<string>): string[] {
  void [context, viewIds];
  return [];
}
