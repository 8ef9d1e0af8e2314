import type { Database, SAHPoolUtil } from '@sqlite.org/sqlite-wasm';
import type { StorePlace } from './open_store.ts';
import type { Sqlite } from './sqlite.ts';

const fileName = '/store.sqlite';
const journalName = `${fileName}-wal`;

/**
 * A store in the browser's private file system. SQLite's pool opens its files ahead, so that reading and
 * writing need no waiting. It works only in a worker, and only one pool at a time may hold a folder.
 */
export class PoolPlace implements StorePlace {
  readonly #folder: string;
  readonly #pool: SAHPoolUtil;

  private constructor(folder: string, pool: SAHPoolUtil) {
    this.#folder = folder;
    this.#pool = pool;
  }

  /** `path` is the path of the data folder as the app knows it; each has a folder of its own. */
  static async at(sqlite: Sqlite, path: string): Promise<PoolPlace> {
    const folder = `store-${encodeURIComponent(path)}`;
    const options = {
      name: folder,
      directory: folder,
      initialCapacity: 4,
      // Or a start after a failed one would be given the same failure again.
      forceReinitIfPreviouslyFailed: true,
    };
    const pool = await sqlite.installOpfsSAHPoolVfs(options);
    await pool.unpauseVfs();
    return new PoolPlace(folder, pool);
  }

  async open(): Promise<Database> {
    return new this.#pool.OpfsSAHPoolDb(fileName);
  }

  async keepAside(): Promise<string> {
    const name = `damaged-${new Date().toISOString().replaceAll(':', '-')}.sqlite`;
    const root = await navigator.storage.getDirectory();
    const folder = await root.getDirectoryHandle(this.#folder);
    const present = this.#pool.getFileNames();
    for (const [from, to] of [
      [fileName, name],
      [journalName, `${name}-wal`],
    ] as const) {
      if (present.includes(from)) await writeFile(folder, to, this.#pool.exportFile(from));
    }
    // Only now that the copies are safely written.
    this.#pool.unlink(fileName);
    this.#pool.unlink(journalName);
    return name;
  }

  /** Lets go of the files. The store must be closed. */
  release(): void {
    this.#pool.pauseVfs();
  }
}

async function writeFile(folder: FileSystemDirectoryHandle, name: string, bytes: Uint8Array): Promise<void> {
  const file = await folder.getFileHandle(name, { create: true });
  const stream = await file.createWritable();
  await stream.write(bytes as Uint8Array<ArrayBuffer>);
  await stream.close();
}
