import type { StorePlace } from './open_store.ts';
import type { Sqlite } from './sqlite.ts';
import type { Store } from './store.ts';

/** All sizes are in bytes. This much of the file only a start or a deletion may use, once the device is full. */
const reserve = 2 ** 19;
/** How much the file grows ahead, so that it rarely has to. */
const growth = 2 ** 19;

/**
 * Takes the room for each change before it is stored. So what stands in the journal always finds its place in
 * the store's file, and a full device keeps nobody from opening the app and deleting.
 *
 * The file begins with the store, whose pages the tables fill but for the free ones. Behind it is room for more.
 */
export class Room {
  readonly #sqlite: Sqlite;
  readonly #store: Store;
  readonly #place: Pick<StorePlace, 'makeRoom'>;
  readonly #pageSize: number;
  /** The file has at least this size. */
  #fileSize = 0;
  /** What the tables filled at the last commit on a full device; 0 while there is room. */
  #filledBefore = 0;

  constructor(sqlite: Sqlite, store: Store, place: Pick<StorePlace, 'makeRoom'>) {
    this.#sqlite = sqlite;
    this.#store = store;
    this.#place = place;
    this.#pageSize = store.value<number>('PRAGMA page_size')!;
  }

  /** Comes before each commit, and throws when there is no room for it. */
  take(mayUseReserve: boolean): void {
    if (!this.#store.hasChanges) return;
    const storeSize = this.#storeSize;
    if (this.#growTo(storeSize + reserve)) {
      this.#filledBefore = 0;
      return;
    }
    // The device is full. What was deleted has left free pages, and these first make up the reserve again. A change
    // with which the tables fill no more than before always fits.
    const filled = this.#filledSize;
    const leavesReserve = !mayUseReserve && filled > this.#filledBefore;
    const needed = leavesReserve ? Math.max(storeSize, filled + reserve) : storeSize;
    if (needed > this.#fileSize && !this.#place.makeRoom(needed)) {
      throw new this.#sqlite.SQLite3Error(this.#sqlite.capi.SQLITE_FULL);
    }
    this.#filledBefore = filled;
  }

  /** Makes a second try worth while: the journal may have been full, or it wasn't known what the tables fill. */
  tidy(): void {
    try {
      this.#store.script('PRAGMA wal_checkpoint(passive)');
    } catch {
      // The second try tells what is wrong.
    }
    this.#filledBefore = this.#filledSize;
  }

  /** False when the device has no room for a file of this size. */
  #growTo(size: number): boolean {
    if (size <= this.#fileSize) return true;
    for (const grown of [size + growth, size]) {
      if (!this.#place.makeRoom(grown)) continue;
      this.#fileSize = grown;
      return true;
    }
    return false;
  }

  get #storeSize(): number {
    return this.#store.pageCount * this.#pageSize;
  }

  get #filledSize(): number {
    return this.#storeSize - this.#store.value<number>('PRAGMA freelist_count')! * this.#pageSize;
  }
}
