import type { Database } from '@sqlite.org/sqlite-wasm';
import type { StorePlace } from './open_store.ts';
import type { Sqlite } from './sqlite.ts';

/** A store in memory. It begins with the bytes given, and keeps its own between closing and opening. */
export class MemoryPlace implements StorePlace {
  readonly #sqlite: Sqlite;
  #bytes: Uint8Array | undefined;
  /** The files that couldn't be read. */
  readonly damaged: Uint8Array[] = [];

  constructor(sqlite: Sqlite, bytes?: Uint8Array) {
    this.#sqlite = sqlite;
    this.#bytes = bytes;
  }

  async open(): Promise<Database> {
    const { capi, oo1, wasm } = this.#sqlite;
    const database = new oo1.DB(':memory:');
    if (this.#bytes) {
      const size = this.#bytes.length;
      const flags = capi.SQLITE_DESERIALIZE_FREEONCLOSE | capi.SQLITE_DESERIALIZE_RESIZEABLE;
      const data = wasm.allocFromTypedArray(this.#bytes);
      database.checkRc(capi.sqlite3_deserialize(database.pointer!, 'main', data, size, size, flags));
    }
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

  async putAside(): Promise<void> {
    if (this.#bytes) this.damaged.push(this.#bytes);
    this.#bytes = undefined;
  }
}
