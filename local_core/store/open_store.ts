import type { Database } from '@sqlite.org/sqlite-wasm';
import { CoreStart } from '~/bridge/protocol/native_core.ts';
import { journalRoom } from './journal.ts';
import { Room } from './room.ts';
import type { Sqlite } from './sqlite.ts';
import { missingSteps, type Step, takeSteps } from './steps.ts';
import { Store } from './store.ts';
import { storeFailureOf } from './store_failure.ts';

/** Where a store's file lies: the browser's private file system, or memory. */
export interface StorePlace {
  /** Opens the file, an empty one when there is none yet. */
  open(): Promise<Database>;
  /** Sees to it that the file can grow to so many bytes; false when the device is full. */
  makeRoom(size: number): boolean;
  /** Whether pages of the file are as they were written. Page 0 is the first, and the journal has to be empty. */
  areSound(firstPage: number, count: number): boolean;
  /** Whether the browser has removed the file, as when a person clears its data: the open store doesn't notice. */
  isRemoved(): Promise<boolean>;
  /** Whether the browser has taken the open files away from this page: only one that begins anew has them again. */
  isLost(): boolean;
  /** The store's file and its journal, for who reads past SQLite. The store must be closed. */
  contents(): StoredContents;
  /** Has another store made in an empty file. Once that is whole it takes the place of this one, which is kept. */
  replace(make: (database: Database) => void): Promise<void>;
  /** The files of all stores that are kept, oldest first; that of the present one, too, unless it is in use. */
  files(isInUse: boolean): Promise<readonly File[]>;
  /** Removes those that are kept. */
  removeKept(): void;
}

/** What can be read at any place, such as a file. */
export interface Readable {
  /** Fills `into`, and gives the number of bytes that were there to read. */
  read(into: Uint8Array, at: number): number;
}

export interface StoredContents {
  file: Readable;
  journal: Readable;
}

export interface Schema {
  /** In the order in which a new store takes them. */
  steps: readonly Step[];
  /** Tables without which nobody gets to any page. All others may have unreadable parts. */
  essential: readonly string[];
  /** Temporary tables, which hold what lasts only until the core stops. */
  memory: string;
}

/**
 * Opens the store and brings it to the newest version. One that a newer version of the app has written is
 * left as it is, and so is a damaged one.
 */
export async function openStore(
  sqlite: Sqlite,
  place: StorePlace,
  schema: Schema,
): Promise<Store | typeof CoreStart.TooNew | typeof CoreStart.Damaged> {
  try {
    return open(sqlite, await place.open(), place, schema) ?? CoreStart.TooNew;
  } catch (error) {
    if (storeFailureOf(error) !== 'damaged') throw error;
    return CoreStart.Damaged;
  }
}

function open(sqlite: Sqlite, database: Database, place: StorePlace, schema: Schema): Store | undefined {
  const store = new Store(sqlite, database);
  // Closing moves the journal into the file. Not so while it is unsure whose file this is.
  store.keepJournal(true);
  try {
    // The first statement has to be this one: without it a file in WAL mode can't be read here.
    store.script('PRAGMA locking_mode = exclusive');
    const missing = missingSteps(store, schema.steps);
    if (!missing) {
      // Damage can look like a version that nobody has written yet.
      const isSound = [1, store.rootOf('steps') ?? 1].every((page) => place.areSound(page - 1, 1));
      if (!isSound) throw new sqlite.SQLite3Error(sqlite.capi.SQLITE_CORRUPT);
      store.close();
      return undefined;
    }
    store.script(`
      PRAGMA journal_mode = wal;
      PRAGMA synchronous = full;
      PRAGMA temp_store = memory;
      PRAGMA cache_size = -32000;
      PRAGMA secure_delete = on;
      PRAGMA journal_size_limit = ${journalRoom};
    `);
    store.room = new Room(sqlite, store, place);
    takeSteps(store, missing, schema.steps);
    // Not sooner: a table that a step makes anew would take along the rows that refer to it.
    store.script('PRAGMA foreign_keys = on');
    for (const table of schema.essential) store.value(`SELECT count(*) FROM ${table} NOT INDEXED`);
    if (schema.memory) store.script(schema.memory);
    store.keepJournal(false);
    return store;
  } catch (error) {
    store.close();
    throw error;
  }
}
