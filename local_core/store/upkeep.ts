import type { StoreDamage } from '~/bridge/protocol/native_core.ts';
import type { StorePlace } from './open_store.ts';
import type { Store } from './store.ts';
import { storeFailureOf } from './store_failure.ts';

/** After so long without a request the journal is moved, and after some more the store is checked. */
const rest = 1000;
const restBeforeCheck = 4000;
/** Nothing stays in the journal for longer, even if the requests never end. */
const longestInJournal = 10_000;
/** Whoever comes back during a check waits at most for this part of the time that they were away. */
const partForCheck = 1 / 40;
const pagesAtOnce = 128;

/** Says whether something is whole, or undefined when it took longer than so many milliseconds. */
type Check = (longest: number) => boolean | undefined;

const sleep = (time: number) => new Promise((resolve) => setTimeout(resolve, time));

/**
 * Looks after the open store while nobody needs it. A few wrong bytes in the journal keep SQLite from all that was
 * stored after them, so its contents soon move into the store's file; and that is checked once after each start.
 */
export class Upkeep {
  /** Known once a part of the store turns out to be damaged; nothing when the store closes before. */
  readonly damage: Promise<StoreDamage | undefined>;
  #tell!: (damage: StoreDamage | undefined) => void;
  readonly #store: Store;
  readonly #place: StorePlace;
  #lastWork = performance.now();
  #isMoving = false;
  #isOver = false;

  constructor(store: Store, place: StorePlace) {
    this.#store = store;
    this.#place = place;
    this.damage = new Promise((resolve) => {
      this.#tell = resolve;
    });
    // What a killed core has left.
    this.afterWork();
    void this.#guard(() => this.#check());
  }

  /** Comes after requests were served. */
  afterWork(): void {
    this.#lastWork = performance.now();
    if (this.#isMoving) return;
    this.#isMoving = true;
    void this.#guard(() => this.#moveJournal());
  }

  /** To be called when a request fails with an error: the store may be damaged, or its files lost. */
  failed(error: unknown): void {
    if (storeFailureOf(error) === 'damaged') this.#tell('damaged');
    else if (this.#place.isLost()) this.#tell('lost');
  }

  end(): void {
    this.#isOver = true;
    this.#tell(undefined);
  }

  async #moveJournal(): Promise<void> {
    const begin = performance.now();
    do await sleep(rest);
    while (this.#restedFor < rest && performance.now() - begin < longestInJournal);
    this.#isMoving = false;
    if (this.#isOver) return;
    this.#store.wipeJournal();
    if (await this.#place.isRemoved()) this.#tell('removed');
  }

  async #check(): Promise<void> {
    let needed = restBeforeCheck;
    await sleep(needed);
    for (const isWhole of this.#checks()) {
      for (let answer: boolean | undefined; answer === undefined; ) {
        // Requests that have arrived come first.
        do await sleep(Math.max(0, needed - this.#restedFor));
        while (this.#restedFor < needed);
        if (this.#isOver) return;
        answer = isWhole(needed * partForCheck);
        if (answer === false) return this.#tell('damaged');
        if (answer === undefined) needed *= 2;
      }
    }
  }

  /** In small parts, as no request is served meanwhile. */
  *#checks(): Generator<Check> {
    const store = this.#store;
    for (let page = 0; !this.#isOver && page < store.pageCount; page += pagesAtOnce) {
      yield () => {
        store.wipeJournal();
        return this.#place.areSound(page, Math.min(pagesAtOnce, store.pageCount - page));
      };
    }
    // The bytes may be those that were written, and yet not fit together.
    for (const table of this.#isOver ? [] : store.tables) yield (longest) => store.isWhole(table, longest);
  }

  get #restedFor(): number {
    return performance.now() - this.#lastWork;
  }

  /** What fails here is no request's fault; the next one that meets it says so. */
  async #guard(work: () => Promise<void>): Promise<void> {
    try {
      await work();
    } catch (error) {
      this.failed(error);
    }
  }
}
