/*
 * Serves the app's requests from a store on this device. `asyncEvent` queues them, `#serveQueue`
 * hands them to the dispatcher in batches, and answers and notifications leave through the
 * function given to `storePostObject`. Starts, stops, work on files and serving take turns through
 * `#next`, so that none of them meets a store that another is just closing; only `waitForStore`
 * waits outside. A start takes ownership of the folder, opens the store, and then makes the upkeep
 * and the dispatcher. Closing goes the opposite way.
 */
import { describeError } from '~/base/describe_error.ts';
import { takeTurns } from '~/base/take_turns.ts';
import {
  CoreStart,
  type DeviceCore,
  type PostObject,
  type StoreDamage,
} from '~/bridge/protocol/native_core.ts';
import { ErrorCode, FFIResponseSchema, FFIStatusCode, NuvexErrorSchema } from '~proto/envelope_pb.ts';
import { readMissingFirstWords } from './document/first_words.ts';
import { isTableMissed } from './document/shown_tables.ts';
import { Context } from './engine/context.ts';
import { Dispatcher, type Request } from './engine/dispatcher.ts';
import { encode } from './engine/encoded.ts';
import type { Host, Ownership } from './engine/host.ts';
import { nextTurn } from './engine/next_turn.ts';
import { loadFurtherFeatures, makeFeatures } from './features.ts';
import { arePagesOfRowsInTrash } from './folder/views.ts';
import { schema } from './schema.ts';
import { appLanguage } from './settings/app_language.ts';
import { openStore, type StorePlace } from './store/open_store.ts';
import { Store } from './store/store.ts';
import { storeFailureOf } from './store/store_failure.ts';
import { Upkeep } from './store/upkeep.ts';
import { loadTexts } from './texts/texts.ts';
import { admit } from './users/session.ts';

const warningLevel = 3;
const errorLevel = 4;

/** The core that keeps everything on this device. */
export class LocalCore implements DeviceCore {
  readonly #host: Host;
  readonly #handlers;
  #post: PostObject = () => {};
  #streamPort = 0;

  /** Requests that have arrived and aren't served yet. */
  #queue: Request[] = [];
  #dispatcher: Dispatcher | undefined;
  #store: Store | undefined;
  #upkeep: Upkeep | undefined;
  /**
   * An open store needs this, but it can also be set without one, as after `waitForStore`.
   */
  #owned: { path: string; ownership: Ownership } | undefined;
  /** Lasts while another core has the store and this one waits for it. */
  #waiting = new AbortController();
  /** The work in hand, whose parts follow each other: a start, or serving what had arrived. */
  readonly #next = takeTurns();
  /**
   * Requests are kept while this is `waiting`. The first start or stop ends that for good; from
   * then on they are served or refused.
   */
  #state: 'waiting' | 'open' | 'failed' = 'waiting';

  constructor(host: Host, handlers = makeFeatures(host)) {
    this.#host = host;
    this.#handlers = handlers;
  }

  storePostObject(post: PostObject): void {
    this.#post = post;
  }

  setStreamPort(port: number): void {
    this.#streamPort = port;
  }

  backendLog(level: number, text: string): void {
    this.#host.log(level, text);
  }

  asyncEvent(port: number, bytes: Uint8Array): void {
    this.#queue.push({ port, bytes });
    // Only the first request in an empty queue asks for a turn. Of three that arrive together, the
    // other two just join it and are served in the same batch.
    if (this.#queue.length === 1) this.#next(() => nextTurn().then(() => this.#serveQueue()));
  }

  /** Comes again on every restart of the app. What is queued is finished first. */
  initSdk(configuration: string): Promise<number> {
    // The path is read inside the restart, so that a bad configuration is answered with `Failed`
    // like other errors of a start.
    return this.#restart(() => this.#start(pathIn(configuration)));
  }

  carryOver(configuration: string): Promise<number> {
    return this.#restart(async () => {
      const path = pathIn(configuration);
      // `#own` leaves the store open when the folder stays the same, so it must be closed here
      // before its file is replaced.
      this.#closeStore();
      const owned = await this.#own(path);
      if (!owned) return CoreStart.InUse;
      const { sqlite, place } = owned;
      // Few will ever need this, and everybody waits for the core.
      const { carryOver, tellOfLostTexts } = await import('./rescue/carry_over.ts');
      // Read before `replace`, which puts a new database in this place.
      const damaged = place.contents();
      let lost: string[] = [];
      await place.replace((database) => {
        lost = carryOver(sqlite, damaged, database, schema);
      });
      const code = await this.#start(path);
      const store = this.#store;
      // Only now is the person's language known.
      if (store && lost.length > 0) store.transaction(() => tellOfLostTexts(new Context(store), lost));
      return code;
    });
  }

  damagedFiles(configuration: string): Promise<readonly File[]> {
    // Whether a store is open is asked only after `#own`, which closes it when the folder changes.
    return this.#atPlace(configuration, (place) => place.files(this.#store !== undefined));
  }

  async removeDamagedFiles(configuration: string): Promise<void> {
    await this.#atPlace(configuration, async (place) => place.removeKept());
  }

  async waitForStore(configuration: string): Promise<boolean> {
    const path = pathIn(configuration);
    // Kept from before the wait: `stop` puts a new controller in place, whose signal wouldn't show
    // that this wait was called off.
    const { signal } = this.#waiting;
    const ownership = await this.#host.own(path, signal);
    if (!ownership) return false;
    // `stop` may come just as the folder is won. Nobody else knows of this ownership then, so it
    // is given back here.
    if (signal.aborted) await ownership.release();
    else this.#owned = { path, ownership };
    return !signal.aborted;
  }

  /** What is queued is served, and another core may have the store. */
  stop(): Promise<void> {
    // Done at once and not in turn, so that a wait ends even while other work is in hand. The new
    // controller serves later waits.
    this.#waiting.abort();
    this.#waiting = new AbortController();
    return this.#next(async () => {
      await this.#serveQueue();
      // With this state, requests that are served later get `notOpen`; as `waiting` they would
      // stay in the queue.
      this.#state = 'failed';
      await this.#letGo();
    });
  }

  readLogFiles(): Promise<readonly File[]> {
    return this.#host.readLogFiles();
  }

  async whenDamaged(): Promise<StoreDamage | undefined> {
    return this.#upkeep?.damage;
  }

  async hasLostStore(): Promise<boolean> {
    return this.#owned?.ownership.place.isLost() ?? false;
  }

  /** The open store; for measurements and tests. */
  get store(): Store | undefined {
    return this.#store;
  }

  #restart(start: () => Promise<number>): Promise<number> {
    return this.#next(async () => {
      // Serves what the former store was asked. Before the first start this does nothing, and the
      // requests stay for the new store.
      await this.#serveQueue();
      let code: number;
      try {
        code = await start();
      } catch (error) {
        this.#host.log(errorLevel, `The store can't be opened: ${describeError(error)}`);
        // The start may have failed after it took the folder, which another core or a later start
        // must be able to get.
        await this.#letGo();
        code = isFull(error) ? CoreStart.Full : CoreStart.Failed;
      }
      this.#state = code === CoreStart.Ready ? 'open' : 'failed';
      // These three run after this turn, in this order, so requests go before tidying and the
      // caller gets its code without waiting. Awaiting them here would never end, as they wait for
      // this very turn.
      this.#next(() => this.#serveQueue());
      this.#next(() => this.#tidyUp(arePagesOfRowsInTrash, loadDeletionOfLostPages));
      // Earlier versions left tables in the trash that texts still show.
      this.#next(() => this.#tidyUp(isTableMissed, loadReturnOfTables));
      return code;
    });
  }

  /** Undefined when another core keeps the folder. */
  async #own(path: string): Promise<Ownership | undefined> {
    if (this.#owned?.path !== path) {
      // The former folder is given up before the new one is asked for. If another core has the new
      // one, this core ends up with neither.
      await this.#letGo();
      const ownership = await this.#host.own(path);
      if (!ownership) return undefined;
      this.#owned = { path, ownership };
    }
    return this.#owned.ownership;
  }

  /** Works with the store's files, also while no store is open. */
  #atPlace<Result>(configuration: string, work: (place: StorePlace) => Promise<Result>): Promise<Result> {
    return this.#next(async () => {
      const owned = await this.#own(pathIn(configuration));
      if (!owned) throw new Error('Another core has the store.');
      try {
        return await work(owned.place);
      } finally {
        // Without a store the folder was taken only for this work. With one it must stay owned,
        // since the store still uses the files.
        if (!this.#store) await this.#letGo();
      }
    });
  }

  async #start(path: string): Promise<number> {
    this.#closeStore();
    const owned = await this.#own(path);
    if (!owned) return CoreStart.InUse;
    const { sqlite, place } = owned;
    const store = await openStore(sqlite, place, schema);
    // Anything but a `Store` is a start code such as `Damaged`, which is returned after the folder
    // is released.
    if (!(store instanceof Store)) {
      if (store === CoreStart.Damaged) this.#host.log(errorLevel, 'The store is damaged.');
      await this.#letGo();
      return store;
    }
    // Texts and first words come before the dispatcher exists, so the first requests already find
    // them. Both steps log their failures themselves, and the start goes on.
    await this.#learnLanguage(store);
    this.#readFirstWords(store);
    this.#store = store;
    const upkeep = new Upkeep(store, place);
    this.#upkeep = upkeep;
    // These functions look up `#post` and `#streamPort` at each call, so a function or port that
    // is set later is used without a new dispatcher.
    const outlet = {
      answer: (port: number, response: Uint8Array) => this.#post(port, response),
      notify: (notification: Uint8Array) => this.#post(this.#streamPort, notification),
      logError: (text: string, fault?: unknown) => this.#host.log(errorLevel, text, fault),
      logWarning: (text: string) => this.#host.log(warningLevel, text),
      failed: (error: unknown) => upkeep.failed(error),
      // Called directly and not through `#next`: a request being served already holds the turn,
      // and would wait for itself.
      makeRoom: () => this.#tidyUp(arePagesOfRowsInTrash, loadGivingUpPagesOfRows),
    };
    this.#dispatcher = new Dispatcher(store, this.#handlers, admit, outlet, loadFurtherFeatures);
    return CoreStart.Ready;
  }

  /** Tidies the store, and loads the code for that only when `isNeeded`. */
  async #tidyUp(
    isNeeded: (store: Store) => boolean,
    load: () => Promise<(context: Context) => void>,
  ): Promise<void> {
    const store = this.#store;
    if (!store) return;
    try {
      // Asked inside the `try`, so that a failing query, too, only delays the tidying.
      if (!isNeeded(store)) return;
      // Loaded before the transaction, whose work runs in one go and can't wait for an import.
      const work = await load();
      const context = new Context(store);
      store.transaction(() => {
        work(context);
        store.room.take(true);
      });
      if (context.leavesNoTrace) store.wipeJournal();
      // Posted only once the transaction is through, so the app doesn't hear of changes that
      // failed.
      for (const notification of context.notifications) this.#post(this.#streamPort, notification);
    } catch (error) {
      this.#host.log(warningLevel, `The store isn't tidy yet: ${describeError(error)}`);
    }
  }

  async #learnLanguage(store: Store): Promise<void> {
    try {
      await loadTexts(appLanguage(store));
    } catch (error) {
      this.#host.log(warningLevel, `The core goes on in English: ${describeError(error)}`);
    }
  }

  /** A failure is only logged: pages open without first words, too. */
  #readFirstWords(store: Store): void {
    try {
      readMissingFirstWords(store);
    } catch (error) {
      this.#host.log(warningLevel, `Some pages have no first words: ${describeError(error)}`);
    }
  }

  #closeStore(): void {
    // The dispatcher and the upkeep work on the store, so they go before it is closed. When
    // nothing is open, calling this does nothing.
    this.#dispatcher = undefined;
    this.#upkeep?.end();
    this.#upkeep = undefined;
    this.#store?.close();
    this.#store = undefined;
  }

  async #letGo(): Promise<void> {
    this.#closeStore();
    const owned = this.#owned;
    // Forgotten before the release is awaited, so that this folder doesn't count as owned if
    // releasing it fails.
    this.#owned = undefined;
    await owned?.ownership.release();
  }

  async #serveQueue(): Promise<void> {
    if (this.#state === 'waiting') return;
    const requests = this.#queue;
    // Replaced before anything is awaited. Requests that come during the serving start a new
    // queue, and the first of them asks for the next turn.
    this.#queue = [];
    if (this.#dispatcher) {
      await this.#dispatcher.serve(requests);
      // Runs once after the whole batch, not after each request.
      this.#upkeep?.afterWork();
    } else for (const { port } of requests) this.#post(port, notOpen);
  }
}

/**
 * Each of these imports its module only when called, so a store that needs no tidying doesn't load
 * that code.
 */
const loadDeletionOfLostPages = async () => (await import('./folder/lost_pages.ts')).deleteLostPages;
const loadGivingUpPagesOfRows = async () => (await import('./folder/lost_pages.ts')).giveUpPagesOfRows;
const loadReturnOfTables = async () => (await import('./folder/missed_tables.ts')).takeTablesFromTrash;

/**
 * Encoded once and posted to each port that asks while no store is open. The error is a message of
 * its own within the response's payload.
 */
const notOpen = encode(FFIResponseSchema, {
  code: FFIStatusCode.Err,
  payload: encode(NuvexErrorSchema, {
    code: ErrorCode.RocksdbIOError,
    msg: "The data on this device can't be opened.",
  }),
});

/** The engine has a number for it; where it hasn't yet begun, the browser itself refuses. */
const isFull = (error: unknown): boolean =>
  storeFailureOf(error) === 'full' || (error instanceof Error && error.name === 'QuotaExceededError');

/** The data folder that the configuration names. */
function pathIn(configuration: string): string {
  // Text that isn't JSON throws here as well. In a start that becomes `Failed`; elsewhere the
  // caller's promise is rejected.
  const path = JSON.parse(configuration).custom_app_path;
  if (typeof path !== 'string' || !path) throw new Error('The configuration names no data folder.');
  return path;
}
