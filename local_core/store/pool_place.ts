import type { Database } from '@sqlite.org/sqlite-wasm';
import { FilePool } from './file_pool.ts';
import type { StorePlace } from './open_store.ts';
import { installPoolVfs } from './pool_vfs.ts';
import type { Sqlite } from './sqlite.ts';

/** Each damaged store stays in the pool, and the one in use is the last. */
const nameOf = (number: number) => `/store${number || ''}.sqlite`;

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
    root: Promise<FileSystemDirectoryHandle> = navigator.storage.getDirectory(),
  ): Promise<PoolPlace> {
    const name = `store-${encodeURIComponent(path)}`;
    const pool = await FilePool.open(await (await root).getDirectoryHandle(name, { create: true }));
    try {
      await pool.provide(filesFor(lastNumber(pool)));
      return new PoolPlace(sqlite, name, pool);
    } catch (error) {
      pool.close();
      throw error;
    }
  }

  async open(): Promise<Database> {
    const filename = nameOf(lastNumber(this.#pool));
    return new this.#sqlite.oo1.DB({ filename, flags: 'c', vfs: this.#vfs });
  }

  makeRoom(size: number): boolean {
    return this.#pool.find(nameOf(lastNumber(this.#pool)))!.grow(size);
  }

  /** Nothing is copied or moved, since there may be no room for it. */
  async putAside(): Promise<void> {
    const number = lastNumber(this.#pool) + 1;
    await this.#pool.provide(filesFor(number));
    this.#pool.create(nameOf(number));
  }

  /** Lets go of the files. The store must be closed. */
  release(): void {
    this.#uninstall();
    this.#pool.close();
  }
}

/** Two for each damaged store and for the one in use, and some to spare. */
const filesFor = (number: number) => 2 * number + 4;

function lastNumber(pool: FilePool): number {
  let number = 0;
  while (pool.find(nameOf(number + 1))) number++;
  return number;
}
