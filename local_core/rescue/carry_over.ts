import type { Database } from '@sqlite.org/sqlite-wasm';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { Context } from '../engine/context.ts';
import type { Schema, StoredContents } from '../store/open_store.ts';
import { Room } from '../store/room.ts';
import type { Sqlite } from '../store/sqlite.ts';
import { type Step, takeSteps } from '../store/steps.ts';
import { Store } from '../store/store.ts';
import { mendDatabases } from './mend_databases.ts';
import { mendDocuments } from './mend_documents.ts';
import { mendFolder } from './mend_folder.ts';
import { mendRecords } from './mend_records.ts';
import { StoredPages } from './stored_pages.ts';
import { StoredRows } from './stored_rows.ts';
import { Table } from './table.ts';

export { tellOfLostTexts } from './mend_documents.ts';

/**
 * Fills an empty store with all that can still be read of a damaged one, and makes it fit together again. Answers with
 * the documents of which nothing is left.
 */
export function carryOver(
  sqlite: Sqlite,
  contents: StoredContents,
  database: Database,
  schema: Schema,
): string[] {
  const [newest, former] = StoredPages.statesOf(contents);
  const store = new Store(sqlite, database);
  try {
    // It counts only once it is whole, so a half one needs no way back.
    store.script('PRAGMA journal_mode = off; PRAGMA synchronous = off; PRAGMA temp_store = memory');
    store.room = new Room(sqlite, store, { makeRoom: () => true });
    const rows = new StoredRows(newest);
    const roots = rootsIn(rows);
    const taken = stepsIn(newest, rows, roots, schema.steps);
    takeSteps(store, taken, taken);
    store.keepTriggers(false);
    const empty = emptyDocuments(new StoredRows(newest), roots);
    const viewKeys = new Map<string, number>();
    store.transaction(() => {
      copyRows(store, rows, roots, viewKeys);
      if (!former) return;
      const formerRows = new StoredRows(former);
      copyRows(store, formerRows, rootsIn(formerRows), viewKeys);
    });
    takeSteps(
      store,
      schema.steps.filter((step) => !taken.includes(step)),
      schema.steps,
    );
    return store.transaction(() => {
      const context = new Context(store);
      mendRecords(store);
      mendDatabases(context, viewKeys);
      const lost = mendDocuments(context, empty);
      mendFolder(context);
      // Null makes the next start read the first words from what is left.
      store.run('UPDATE views SET first_words = NULL WHERE layout = ?', ViewLayoutPB.Document);
      return lost;
    });
  } finally {
    store.close();
  }
}

/** Where each table and index begins, by its name. */
function rootsIn(rows: StoredRows): Map<string, number> {
  const roots = new Map<string, number>();
  for (const { values, isCut } of rows.of(1)) if (!isCut) roots.set(values[1] as string, values[3] as number);
  return roots;
}

/**
 * The documents that held no block but their page, by an index that may be whole where the blocks are damaged. In it,
 * the page of a document comes right before the blocks on it.
 */
function emptyDocuments(rows: StoredRows, roots: ReadonlyMap<string, number>): Set<string> {
  const empty = new Set<string>();
  for (const { values } of rows.of(roots.get('children_of_block') ?? 0)) {
    const [document, parent] = values as [string, string | null];
    if (parent === null) empty.add(document);
    else empty.delete(document);
  }
  return empty;
}

/** The steps that the damaged store had taken: its tables are as these have made them. */
function stepsIn(
  pages: StoredPages,
  rows: StoredRows,
  roots: ReadonlyMap<string, number>,
  steps: readonly Step[],
): readonly Step[] {
  const version = new DataView(pages.read(1).buffer).getUint32(60);
  const names = [...rows.of(roots.get('steps') ?? 0)].map(({ values }) => values[0]);
  const taken = steps.filter(({ name }) => names.includes(name));
  const isCount = version > 0 && version <= steps.length;
  const count = isCount ? version : taken.length || steps.length;
  // Where a name is damaged, they were most likely the first ones: each counts on tables of those before it.
  return taken.length === count ? taken : steps.slice(0, count);
}

/** Their rows say something even when only the first values are left. */
const withWords = ['views', 'blocks'];

/** `viewKeys` gets the keys of all database views by their ids, which the index of these has, too. */
function copyRows(
  store: Store,
  rows: StoredRows,
  roots: ReadonlyMap<string, number>,
  viewKeys: Map<string, number>,
): void {
  const names = store.tables.filter((name) => name !== 'sqlite_schema' && name !== 'steps');
  const tables = names.map((name) => new Table(store, name));
  // Where the list of the tables is lost, they mostly begin as in a new store.
  const rootOf = (name: string) => roots.get(name) ?? (roots.size === 0 ? store.rootOf(name)! : 0);
  for (const table of tables) {
    for (const row of rows.of(rootOf(table.name))) {
      const whole = table.fits(row) ? row : withWords.includes(table.name) && table.completed(row);
      if (whole) table.add(whole);
    }
  }
  for (const { values } of rows.of(rootOf('sqlite_autoindex_database_views_1'))) {
    const [id, key] = values;
    if (typeof id === 'string' && typeof key === 'number' && !viewKeys.has(id)) viewKeys.set(id, key);
  }
  // What is left then belongs to tables whose own ways are damaged.
  for (const root of roots.values()) for (const _ of rows.of(root));
  for (const found of [rows.unreached(), rows.strewn()]) {
    for (const row of found) {
      const fitting = tables.filter((table) => table.fits(row));
      if (fitting.length === 1) fitting[0]!.add(row);
    }
  }
}
