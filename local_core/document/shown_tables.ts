import type { MessageInitShape } from '@bufbuild/protobuf';
import type { PlacedTablePBSchema } from '~proto/document_pb.ts';
import type { Context } from '../engine/context.ts';
import type { Store } from '../store/store.ts';

/** What becomes of the tables that come into a text and leave it. The folder, which has them, decides. */
export interface TablesInTexts {
  /** Called at the end of a step. Returns which tables the new blocks show now. */
  settle(
    context: Context,
    documentId: string,
    step: TableStep,
  ): MessageInitShape<typeof PlacedTablePBSchema>[];
}

export interface TableStep {
  /** The ids of new blocks for tables. */
  readonly arrived: readonly string[];
  /** The ids of views whose blocks an undo has removed: they go to the trash. */
  readonly takenBack: readonly string[];
}

/** What a block says of its table. */
export interface ShownTable {
  readonly viewId: string;
  /** The page below which it lies. */
  readonly parentId: string;
}

export interface BlockPlace {
  readonly documentId: string;
  readonly id: string;
}

const tableTypes = new Set(['grid', 'board', 'calendar']);

/** Whether blocks of this type show tables. */
export const isForTable = (type: string): boolean => tableTypes.has(type);

// Must read as in the index `shown_tables`, or SQLite doesn't use it.
const isTable = "type IN ('grid', 'board', 'calendar')";
const shownView = "CASE WHEN json_valid(data) THEN data ->> '$.view_id' END";

/** All blocks that show a view, in whatever text. */
export function blocksThatShow(store: Store, viewId: string): BlockPlace[] {
  return store.rows<BlockPlace>(
    `SELECT document_id AS documentId, id FROM blocks WHERE ${isTable} AND ${shownView} = ?`,
    viewId,
  );
}

/** Those of the views that some text shows. */
export function shownAmong(store: Store, viewIds: readonly string[]): string[] {
  return store.column(
    `SELECT value FROM json_each(?) WHERE EXISTS (SELECT 1 FROM blocks WHERE ${isTable} AND ${shownView} = value)`,
    JSON.stringify(viewIds),
  );
}

/** The views that these documents show. */
export function tablesShownIn(store: Store, documentIds: readonly string[]) {
  return store.rows<{ documentId: string; viewId: string }>(
    `SELECT document_id AS documentId, ${shownView} AS viewId
     FROM blocks WHERE document_id IN (SELECT value FROM json_each(?)) AND ${isTable} AND viewId IS NOT NULL`,
    JSON.stringify(documentIds),
  );
}

/** The view that a block shows; undefined for one that is gone or shows none. */
export function tableShownBy(store: Store, { documentId, id }: BlockPlace): string | undefined {
  const sql = `SELECT ${shownView} FROM blocks WHERE document_id = ? AND id = ? AND ${isTable}`;
  return store.value<string | null>(sql, documentId, id) ?? undefined;
}

/** Lets a block show another view, or the same one at another place. */
export function showTable(
  store: Store,
  { documentId, id }: BlockPlace,
  { viewId, parentId }: ShownTable,
): void {
  store.run(
    "UPDATE blocks SET data = json_set(data, '$.view_id', ?, '$.parent_id', ?) WHERE document_id = ? AND id = ?",
    viewId,
    parentId,
    documentId,
    id,
  );
}

/** Writes a view's parent page into all blocks that show it. */
export function nameHome(store: Store, viewId: string, parentId: string): void {
  for (const block of blocksThatShow(store, viewId)) showTable(store, block, { viewId, parentId });
}

/** Whether a text that isn't in the trash shows a table that went there with another page. */
export function isTableMissed(store: Store): boolean {
  return (
    store.value<number>(
      `SELECT 1 FROM (SELECT document_id, ${shownView} AS shown FROM blocks WHERE ${isTable})
       JOIN views AS text ON text.id = document_id AND text.trash_item IS NULL
       JOIN views AS missed ON missed.id = shown AND missed.trash_item IS NOT NULL
       JOIN views AS home ON home.id = missed.parent_id AND home.trash_item = missed.trash_item AND home.layout = 0
       JOIN users ON users.workspace_id = missed.workspace_id
       JOIN session ON user_id = users.id AND signed_in
       LIMIT 1`,
    ) !== undefined
  );
}
