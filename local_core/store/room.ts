import type { StorePlace } from './open_store.ts';
import type { Sqlite } from './sqlite.ts';
import type { Store } from './store.ts';

/** Room in the store's file that on a full device only a start or a deletion may use. */
const reserve = 2 ** 19;
/** How much the file grows ahead, so that it rarely has to. */
const growth = 2 ** 19;

/**
 * Takes the room for each change before it is stored. So what stands in the journal always finds its place in
 * the store's file, and a full device keeps nobody from opening the app and deleting.
 */
export class Room {
  readonly #sqlite: Sqlite;
  readonly #store: Store;
  readonly #place: Pick<StorePlace, 'makeRoom'>;
  readonly #pageSize: number;
  /** How large the store's file is known to be. */
  #taken = 0;
  /** What the tables took before, on a full device. */
  #used = 0;

  constructor(sqlite: Sqlite, store: Store, place: Pick<StorePlace, 'makeRoom'>) {
    this.#sqlite = sqlite;
    this.#store = store;
    this.#place = place;
    this.#pageSize = store.value<number>('PRAGMA page_size')!;
  }

  /** Comes before each commit, and throws when there is no room for it. */
  take(mayUseReserve: boolean): void {
    if (!this.#store.hasChanges) return;
    const end = this.#end();
    if (end + reserve <= this.#taken || this.#grow(end + reserve)) {
      this.#used = 0;
      return;
    }
    // What was deleted gives room, and first fills up the reserve. What takes no more than before always fits.
    const used = end - this.#free();
    const isOrdinary = !mayUseReserve && used > this.#used;
    const needed = isOrdinary ? Math.max(end, used + reserve) : end;
    if (needed > this.#taken && !this.#place.makeRoom(needed)) {
      throw new this.#sqlite.SQLite3Error(this.#sqlite.capi.SQLITE_FULL);
    }
    this.#used = used;
  }

  /** Makes a second try worth while: the journal may have been full, or it wasn't known what the tables take. */
  tidy(): void {
    try {
      this.#store.script('PRAGMA wal_checkpoint(passive)');
    } catch {
      // The second try tells what is wrong.
    }
    this.#used = this.#end() - this.#free();
  }

  #grow(size: number): boolean {
    for (const grown of [size + growth, size]) {
      if (!this.#place.makeRoom(grown)) continue;
      this.#taken = grown;
      return true;
    }
    return false;
  }

  #end(): number {
    return this.#store.pageCount * this.#pageSize;
  }

  #free(): number {
    return this.#store.value<number>('PRAGMA freelist_count')! * this.#pageSize;
  }
}
