import type { Database, SAHPoolUtil } from '@sqlite.org/sqlite-wasm';
import type { StorePlace } from './open_store.ts';
import type { Sqlite } from './sqlite.ts';

/** Each damaged store stays in the pool, and the one in use is the last. */
const nameOf = (number: number) => `/store${number || ''}.sqlite`;

/** The store, its journal, and some to spare. */
const filesNeeded = 4;

/**
 * A store in the browser's private file system. SQLite's pool opens its files ahead, so that reading and
 * writing need no waiting. It works only in a worker, and only one pool at a time may hold a folder.
 */
export class PoolPlace implements StorePlace {
  readonly #pool: SAHPoolUtil;

  private constructor(pool: SAHPoolUtil) {
    this.#pool = pool;
  }

  /** `path` is the path of the data folder as the app knows it; each has a folder of its own. */
  static async at(sqlite: Sqlite, path: string): Promise<PoolPlace> {
    const folder = `store-${encodeURIComponent(path)}`;
    const options = {
      name: folder,
      directory: folder,
      initialCapacity: filesNeeded,
      // Or a start after a failed one would be given the same failure again.
      forceReinitIfPreviouslyFailed: true,
    };
    const pool = await sqlite.installOpfsSAHPoolVfs(options);
    await pool.unpauseVfs();
    return new PoolPlace(pool);
  }

  async open(): Promise<Database> {
    return new this.#pool.OpfsSAHPoolDb(nameOf(this.#lastNumber()));
  }

  /** Nothing is copied or moved, since there may be no room for it. */
  async putAside(): Promise<void> {
    await this.#pool.reserveMinimumCapacity(this.#pool.getFileNames().length + filesNeeded);
    new this.#pool.OpfsSAHPoolDb(nameOf(this.#lastNumber() + 1)).close();
  }

  /** Lets go of the files. The store must be closed. */
  release(): void {
    this.#pool.pauseVfs();
  }

  #lastNumber(): number {
    const names = this.#pool.getFileNames();
    let number = 0;
    while (names.includes(nameOf(number + 1))) number++;
    return number;
  }
}
