/*
 * Offers a store in memory through the same interface as one on disk. The bytes pass in a circle:
 * opening copies them into a new SQLite database, and closing exports that database back into
 * them. While a database is open the bytes are therefore those from before, and whoever wants the
 * newest has to close it first.
 */
import type { Database } from '@sqlite.org/sqlite-wasm';
import type { StoredContents, StorePlace } from './open_store.ts';
import type { Sqlite } from './sqlite.ts';

/** A store in memory. It begins with the bytes given, and keeps its own between closing and opening. */
export class MemoryPlace implements StorePlace {
  readonly #sqlite: Sqlite;
  #bytes: Uint8Array | undefined;
  #kept: Uint8Array[] = [];

  constructor(sqlite: Sqlite, bytes?: Uint8Array) {
    this.#sqlite = sqlite;
    this.#bytes = bytes;
  }

  async open(): Promise<Database> {
    const { capi, oo1, wasm } = this.#sqlite;
    const database = new oo1.DB(':memory:');
    if (this.#bytes) {
      const size = this.#bytes.length;
      // SQLite takes over the allocated memory: it frees it on closing, and may enlarge it when
      // the store grows beyond the bytes given.
      const flags = capi.SQLITE_DESERIALIZE_FREEONCLOSE | capi.SQLITE_DESERIALIZE_RESIZEABLE;
      const data = wasm.allocFromTypedArray(this.#bytes);
      database.checkRc(capi.sqlite3_deserialize(database.pointer!, 'main', data, size, size, flags));
    }
    // The export has to come before the closing, since afterwards there is no database left to
    // read.
    database.onclose = {
      before: () => {
        this.#bytes = capi.sqlite3_js_db_export(database);
      },
    };
    return database;
  }

  makeRoom(): boolean {
    return true;
  }

  areSound(): boolean {
    return true;
  }

  async isRemoved(): Promise<boolean> {
    return false;
  }

  isLost(): boolean {
    return false;
  }

  contents(): StoredContents {
    const bytes = this.#bytes ?? new Uint8Array();
    // Reading past the end gives fewer bytes, or 0: with 100 bytes, a read of 64 at 80 fills 20.
    const read = (into: Uint8Array, at: number) => {
      const there = bytes.subarray(at, at + into.length);
      into.set(there);
      return there.length;
    };
    return { file: { read }, journal: { read: () => 0 } };
  }

  /**
   * `make` has to close the database it gets, because only that fills the bytes of `next`. If it
   * throws, this store stays as it was.
   */
  async replace(make: (database: Database) => void): Promise<void> {
    const next = new MemoryPlace(this.#sqlite);
    make(await next.open());
    if (this.#bytes) this.#kept.push(this.#bytes);
    this.#bytes = next.#bytes;
  }

  async files(isInUse: boolean): Promise<readonly File[]> {
    // The bytes of a store in use may be out of date, so they are left out.
    const present = isInUse || !this.#bytes ? [] : [this.#bytes];
    return [...this.#kept, ...present].map(
      (bytes) => new File([bytes as Uint8Array<ArrayBuffer>], 'store.sqlite'),
    );
  }

  removeKept(): void {
    this.#kept = [];
  }
}
