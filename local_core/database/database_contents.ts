import { DatabaseLayoutPB } from '~proto/database_pb.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import type { Context } from '../engine/context.ts';
import { refuse } from '../engine/refusal.ts';
import type { Store } from '../store/store.ts';
import { addFurtherView, copyViews, pagesCopiedWith, viewsAmong } from './copy_database.ts';
import { makeDatabase } from './new_database.ts';
import { makeTable, type NewTable } from './new_table.ts';
import { decodeMeta } from './rows/row.ts';
import { findView, viewsOf } from './views/database_view.ts';
import { watchLayouts } from './views/layout_watch.ts';
import { completeLayouts } from './views/layouts.ts';

export type { NewTable };

/** The layouts of views that show a database. */
export type DatabaseViewLayout = ViewLayoutPB.Grid | ViewLayoutPB.Board | ViewLayoutPB.Calendar;

const databaseViewLayouts = [ViewLayoutPB.Grid, ViewLayoutPB.Board, ViewLayoutPB.Calendar] as const;

const layouts: Record<DatabaseViewLayout, DatabaseLayoutPB> = {
  [ViewLayoutPB.Grid]: DatabaseLayoutPB.Grid,
  [ViewLayoutPB.Board]: DatabaseLayoutPB.Board,
  [ViewLayoutPB.Calendar]: DatabaseLayoutPB.Calendar,
};

export const databaseLayoutOf = (layout: DatabaseViewLayout): DatabaseLayoutPB => layouts[layout];

export const databaseViewLayoutOf = (layout: DatabaseLayoutPB): DatabaseViewLayout =>
  databaseViewLayouts.find((one) => layouts[one] === layout) ?? ViewLayoutPB.Grid;

/** Makes a database with its first fields and rows, and `viewId` as its first view. Posts nothing. */
export function createDatabase(context: Context, viewId: string, layout: DatabaseViewLayout): void {
  makeDatabase(context, viewId, layouts[layout]);
}

/** Makes a grid with fields and rows of its own. Posts nothing. */
export function createTable(context: Context, viewId: string, table: NewTable): void {
  makeTable(context, viewId, table);
}

/**
 * Makes `viewId` a further view of a database, which starts as the first one looks. Refuses an unknown
 * database. Posts nothing.
 */
export function createFurtherView(
  context: Context,
  viewId: string,
  layout: DatabaseViewLayout,
  databaseId: string,
): void {
  const { store } = context;
  const database =
    store.value<number>('SELECT key FROM databases WHERE id = ?', databaseId) ??
    refuse(ErrorCode.RecordNotFound, "This table can't be found.");
  addFurtherView(store, viewsOf(store, database)[0]!, viewId, layouts[layout]);
  completeLayouts(store, database);
}

/**
 * Shows a view in another layout. Posts nothing. Comes before the view's own notification, since the new page
 * opens the database at once.
 */
export function changeLayout(context: Context, viewId: string, layout: DatabaseViewLayout): void {
  const { store } = context;
  const { key, database } = findView(store, viewId);
  store.run('UPDATE database_views SET layout = ? WHERE key = ?', layouts[layout], key);
  completeLayouts(store, database);
}

/**
 * The pages of all rows that `copyDatabaseViews` copies along with these views. Not every row's page has
 * been made yet.
 */
export function rowPagesCopiedWith(store: Store, viewIds: Iterable<string>): string[] {
  return pagesCopiedWith(store, viewIds);
}

/**
 * Copies the contents of database views; `copies` names the copy of each view, and may hold pages of rows
 * and other views too. A database is copied when its first view is among them, and the copy of any other
 * view is a further view of the old one. Posts nothing.
 */
export function copyDatabaseViews(context: Context, copies: ReadonlyMap<string, string>): void {
  copyViews(context, copies);
}

/**
 * The pages of all rows that are deleted with the `found` views: those of databases that have no view besides `gone`.
 * Ids of other views are ignored.
 */
export function rowPagesGoneWith(store: Store, found: readonly string[], gone: readonly string[]): string[] {
  const metas = store.column<Uint8Array>(
    `WITH going AS (
       SELECT database FROM database_views WHERE id IN (SELECT value FROM json_each(?1)) AND NOT EXISTS (
         SELECT 1 FROM database_views AS other
         WHERE other.database = database_views.database AND id NOT IN (SELECT value FROM json_each(?2))))
     SELECT meta FROM rows WHERE database IN going
     UNION ALL SELECT meta FROM deleted_rows WHERE database IN going`,
    JSON.stringify(found),
    JSON.stringify(gone),
  );
  return metas.map((meta) => decodeMeta(meta).documentId);
}

/**
 * Deletes views for good, and every database that loses its last one. Ids of other views are ignored. Posts
 * nothing.
 */
export function deleteDatabaseViews({ store }: Context, viewIds: Iterable<string>): void {
  for (const { key, database } of viewsAmong(store, viewIds)) {
    store.run('DELETE FROM database_views WHERE key = ?', key);
    if (viewsOf(store, database).length > 0) continue;
    store.run('DELETE FROM databases WHERE key = ?', database);
    store.run('DELETE FROM deleted_rows WHERE database = ?', database);
  }
}

/**
 * To be called when views come back from the trash: boards and calendars whose field was deleted meanwhile take another
 * one. Ids of other views are ignored.
 */
export function completeRestoredViews(context: Context, viewIds: Iterable<string>): void {
  const { store } = context;
  for (const database of new Set(viewsAmong(store, viewIds).map((view) => view.database))) {
    const postLayouts = watchLayouts(context, database);
    completeLayouts(store, database);
    postLayouts();
  }
}

/** The oldest view of the table that a view shows; undefined for other views. */
export function firstViewOf(store: Store, viewId: string): string | undefined {
  return store.value(
    `SELECT id FROM database_views WHERE database = (SELECT database FROM database_views WHERE id = ?)
     ORDER BY key LIMIT 1`,
    viewId,
  );
}

/** Whether a view is a further view of a table, and not its oldest one. */
export const isLinked = (store: Store, viewId: string): boolean =>
  (firstViewOf(store, viewId) ?? viewId) !== viewId;

/** The views of the table that has, or had, a row with this page. Slow: it looks through all rows. */
export function viewsWithRowPage(store: Store, pageId: string): string[] {
  return store.column(
    `SELECT id FROM database_views WHERE database = (
       SELECT database FROM deleted_rows WHERE page_id = ?1
       UNION ALL SELECT database FROM rows WHERE instr(meta, CAST(?1 AS BLOB)) LIMIT 1)`,
    pageId,
  );
}
