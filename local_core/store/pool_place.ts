import type { Database } from '@sqlite.org/sqlite-wasm';
import { FilePool, type PoolFile } from './file_pool.ts';
import { journalMark } from './journal.ts';
import { entriesIn } from './journal_entries.ts';
import type { StoredContents, StorePlace } from './open_store.ts';
import { installPoolVfs } from './pool_vfs.ts';
import type { Sqlite } from './sqlite.ts';
import { arePagesSound, sumSize } from './store_file.ts';

/** Each damaged store stays in the pool until it is removed, and the one in use is the last. */
const nameOf = (number: number) => `/store${number || ''}.sqlite`;
/** SQLite's name for a store's journal. */
const journalOf = (name: string) => `${name}-wal`;
/** A store that is being made. */
const nextName = '/next.sqlite';

/** A store in the browser's private file system. It works only in a worker. */
export class PoolPlace implements StorePlace {
  readonly #sqlite: Sqlite;
  readonly #vfs: string;
  readonly #pool: FilePool;
  readonly #uninstall: () => void;

  private constructor(sqlite: Sqlite, vfs: string, pool: FilePool) {
    this.#sqlite = sqlite;
    this.#vfs = vfs;
    this.#pool = pool;
    this.#uninstall = installPoolVfs(sqlite, vfs, pool);
  }

  /** `path` is the path of the data folder as the app knows it; each has a folder of its own in `root`. */
  static async at(
    sqlite: Sqlite,
    path: string,
    root = () => navigator.storage.getDirectory(),
  ): Promise<PoolPlace> {
    const name = `store-${encodeURIComponent(path)}`;
    const pool = await FilePool.open(async () => (await root()).getDirectoryHandle(name, { create: true }));
    try {
      findLostNames(pool);
      await pool.provide(filesFor(numbersIn(pool).length));
      return new PoolPlace(sqlite, name, pool);
    } catch (error) {
      pool.close();
      throw error;
    }
  }

  async open(): Promise<Database> {
    const journal = this.#pool.find(journalOf(this.#name));
    // SQLite would take an empty file for a new store. One that has a journal wasn't always empty.
    const isEmptied = journal && !this.#pool.find(this.#name)?.size;
    if (isEmptied || (journal && entriesIn(journal).dropped.size > 0)) {
      throw new this.#sqlite.SQLite3Error(this.#sqlite.capi.SQLITE_CORRUPT);
    }
    return this.#open(this.#name);
  }

  makeRoom(size: number): boolean {
    return this.#pool.find(this.#name)!.grow(size);
  }

  areSound(firstPage: number, count: number): boolean {
    return arePagesSound(this.#pool.find(this.#name)!, firstPage, count);
  }

  async isRemoved(): Promise<boolean> {
    return (await this.#pool.find(this.#name)?.isRemoved()) ?? true;
  }

  isLost(): boolean {
    return this.#pool.isLost;
  }

  contents(): StoredContents {
    const nothing = { read: () => 0 };
    return {
      file: this.#pool.find(this.#name) ?? nothing,
      journal: this.#pool.find(journalOf(this.#name)) ?? nothing,
    };
  }

  async replace(make: (database: Database) => void): Promise<void> {
    const number = (numbersIn(this.#pool).at(-1) ?? 0) + 1;
    // The core may have ended while it made one.
    this.#pool.find(nextName)?.rename('');
    await this.#pool.forgetRemoved(this.#pool.files.filter(({ name }) => !name));
    await this.#pool.provide(filesFor(numbersIn(this.#pool).length + 1));
    try {
      make(this.#open(nextName));
    } catch (error) {
      this.#pool.find(nextName)?.rename('');
      throw error;
    }
    const made = this.#pool.find(nextName)!;
    made.flush();
    made.rename(nameOf(number));
    await this.#pool.forgetRemoved();
  }

  async files(isInUse: boolean): Promise<readonly File[]> {
    const files: File[] = [];
    for (const file of this.#filesOf(isInUse ? this.#kept : numbersIn(this.#pool))) {
      if (isEmpty(file) || (await file.isRemoved())) continue;
      files.push(new File([await file.contents()], file.name.slice(1)));
    }
    return files;
  }

  removeKept(): void {
    for (const file of this.#filesOf(this.#kept)) file.rename('');
  }

  /** Lets go of the files. The store must be closed. */
  async release(): Promise<void> {
    await this.#pool.forgetRemoved();
    this.#uninstall();
    this.#pool.close();
  }

  get #name(): string {
    return nameOf(numbersIn(this.#pool).at(-1) ?? 0);
  }

  get #kept(): number[] {
    return numbersIn(this.#pool).slice(0, -1);
  }

  #filesOf(numbers: number[]): PoolFile[] {
    // The journals first: a store without one may end in the middle of its removal.
    const names = numbers.flatMap((number) => [journalOf(nameOf(number)), nameOf(number)]);
    return names.flatMap((name) => this.#pool.find(name) ?? []);
  }

  #open(filename: string): Database {
    const { capi, oo1, wasm } = this.#sqlite;
    const database = new oo1.DB({ filename, flags: 'c', vfs: this.#vfs });
    // This counts only for a store that has nothing in it yet.
    const size = wasm.alloc(4);
    wasm.poke32(size, sumSize);
    capi.sqlite3_file_control(database.pointer!, 'main', capi.SQLITE_FCNTL_RESERVE_BYTES, size);
    wasm.dealloc(size);
    return database;
  }
}

/** Two for each store, for one that is being made, and some to spare. */
const filesFor = (stores: number) => 2 * Math.max(stores, 1) + 2;

/** The numbers of all stores, in their order. */
const numbersIn = (pool: FilePool): number[] =>
  pool.files
    .flatMap(({ name }) => /^\/store(\d*)\.sqlite(-wal)?$/.exec(name)?.[1] ?? [])
    .map(Number)
    .filter((number, place, all) => all.indexOf(number) === place)
    .sort((a, b) => a - b);

const isEmpty = (file: PoolFile): boolean => {
  const beginning = new Uint8Array(32);
  file.read(beginning, 0);
  return beginning.every((byte) => byte === 0);
};

/** Where damage has taken the name of a file, its contents and its journal tell what it was. */
function findLostNames(pool: FilePool): void {
  for (const file of pool.files) {
    if (file.size === 0 || file.name === nextName || /^\/store\d*\.sqlite(-wal|-journal)?$/.test(file.name))
      continue;
    const present = nameOf(numbersIn(pool).at(-1) ?? 0);
    const start = new Uint8Array(4);
    file.read(start, 0);
    const isJournal = isEmpty(file) || new DataView(start.buffer).getUint32(0) === journalMark;
    const name = isJournal ? journalOf(present) : present;
    if (!pool.find(name)) file.rename(name);
  }
}
