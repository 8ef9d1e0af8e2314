import { ServiceKey } from '~/base/services.ts';
import { Store } from '~/base/store.ts';
import { type CoreResult, send } from '~/bridge/dispatch.ts';
import { logRefusal } from '~/bridge/log_refusal.ts';
import { holdUnsaved } from '~/bridge/unsaved/unsaved.ts';
import type { Document } from '~/editor/core/document.ts';
import { askBeforeClosing } from '~/platform/ask_before_closing.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { actionsToSend, type BlockChanges, joinChanges } from './block_actions.ts';
import { receiveTables } from './shown_tables.ts';
import { describeUnsaved } from './unsaved_document.ts';

/** `notSaved`: the core has refused the oldest change; it is kept and sent again. `noRoom`: as the device is full. */
export type SaveState = 'saved' | 'saving' | 'notSaved' | 'noRoom';

/** The saving of the document that an editor shows. */
export const saveQueueKey = new ServiceKey<SaveQueue>('the saving');

type Request = () => Promise<CoreResult<unknown>>;

const firstPause = 1000;
const longestPause = 30_000;

/** Changes that wait, with the number of their first edit among those of all documents. */
interface Waiting {
  readonly since: number;
  readonly changes: BlockChanges;
}

let edits = 0;
/** The queues that have something to save. */
const saving = new Set<SaveQueue>();

/**
 * Sends a document's changes one after the other, each once the one before it is stored. What waits
 * meanwhile becomes one change, so that even a slow core is never far behind a fast writer. A refused
 * change stays in front and is tried again: nothing that comes later can overtake it. What isn't stored when the
 * app ends is stored at its next start.
 *
 * A table that comes into a text waits for the earlier changes of other documents, too: it may have been cut there,
 * and would come as a copy while it still stands in the old place.
 */
export class SaveQueue extends Store<SaveState> {
  readonly #documentId: string;
  readonly #document: Document;
  /** What is left of the change that is on its way. Only the requests of one batch go out together. */
  #batches: Request[][] = [];
  #onItsWay: Waiting | null = null;
  #waiting: Waiting[] = [];
  #release = () => {};
  #stopAsking = () => {};
  #sending = false;
  #pause = firstPause;
  #timer: ReturnType<typeof setTimeout> | undefined;
  #whenEmpty: (() => void)[] = [];
  #whenFurther: (() => void)[] = [];
  #isDropped = false;

  constructor(documentId: string, document: Document) {
    super('saved');
    this.#documentId = documentId;
    this.#document = document;
  }

  add(changes: BlockChanges): void {
    if (this.#isDropped) return;
    edits += 1;
    const last = this.#waiting.at(-1);
    if (last && changes.tables.length === 0) joinChanges(last.changes, changes);
    else this.#waiting.push({ since: edits, changes });
    if (this.state === 'saved') {
      saving.add(this);
      this.#show('saving');
      this.#release = holdUnsaved(`document ${this.#documentId}`, () =>
        describeUnsaved(
          this.#documentId,
          this.#document,
          [...(this.#onItsWay ? [this.#onItsWay] : []), ...this.#waiting].map(({ changes }) => changes),
        ),
      );
    }
    if (!this.#sending && this.#timer === undefined) void this.#send();
  }

  /** Tries again now what was refused. */
  retry(): void {
    if (this.#timer === undefined) return;
    clearTimeout(this.#timer);
    this.#timer = undefined;
    void this.#send();
  }

  /** Forgets what isn't stored yet, and all that comes: there is nothing left to store it in. */
  drop(): void {
    this.#isDropped = true;
    clearTimeout(this.#timer);
    this.#timer = undefined;
    this.#batches = [];
    this.#onItsWay = null;
    this.#waiting = [];
    if (!this.#sending) this.#finish();
  }

  /** Stops trying what was refused. It stays held, for the next start. */
  stop(): void {
    clearTimeout(this.#timer);
    this.#stopAsking();
    saving.delete(this);
    this.#tellOthers();
  }

  /** Resolves once everything is stored, or, with false, something has been refused. */
  settled(): Promise<boolean> {
    return new Promise((resolve) => {
      let stop = () => {};
      const look = () => {
        if (this.state === 'saving') return;
        stop();
        resolve(this.state === 'saved');
      };
      stop = this.subscribe(look);
      look();
    });
  }

  /** Resolves once everything is stored, or dropped. */
  whenEmpty(): Promise<void> {
    if (this.state === 'saved') return Promise.resolve();
    return new Promise((done) => this.#whenEmpty.push(done));
  }

  async #send(): Promise<void> {
    this.#sending = true;
    for (;;) {
      for (let other = this.#otherInFront(); other; other = this.#otherInFront()) await other.#further();
      const batch = this.#first();
      if (!batch) break;
      const results = await Promise.all(batch.map((request) => request()));
      // Dropped meanwhile: the answers no longer matter.
      if (this.#batches[0] !== batch) continue;
      const refused = results.find((result) => result.kind === 'failure');
      if (refused) {
        logRefusal(refused.failure);
        this.#batches[0] = batch.filter((_, index) => results[index]!.kind === 'failure');
        this.#sending = false;
        this.#show(refused.failure.code === ErrorCode.ExcessStorageLimited ? 'noRoom' : 'notSaved');
        this.#timer = setTimeout(() => this.retry(), this.#pause);
        this.#pause = Math.min(this.#pause * 2, longestPause);
        this.#tellOthers();
        return;
      }
      this.#pause = firstPause;
      this.#batches.shift();
      if (this.#batches.length === 0) this.#onItsWay = null;
      if (this.#batches.length > 0 || this.#waiting.length > 0) this.#show('saving');
      this.#tellOthers();
    }
    this.#sending = false;
    this.#finish();
  }

  /** What to send next. The texts of a change come before the blocks that name them. */
  #first(): Request[] | undefined {
    if (this.#batches.length === 0 && this.#waiting.length > 0) {
      const documentId = this.#documentId;
      this.#onItsWay = this.#waiting.shift()!;
      const { changes } = this.#onItsWay;
      this.#batches = [
        changes.texts.map(
          ({ event, textId, delta }) =>
            () =>
              send(event, {
                documentId,
                textId,
                delta: typeof delta === 'string' ? delta : JSON.stringify(delta.toJson()),
              }),
        ),
        [() => this.#sendActions(changes)],
      ];
    }
    return this.#batches[0];
  }

  async #sendActions(changes: BlockChanges): Promise<CoreResult<unknown>> {
    const result = await send('ApplyAction', {
      documentId: this.#documentId,
      actions: actionsToSend(changes),
    });
    if (result.kind === 'success') receiveTables(changes.tables, result.value.items);
    return result;
  }

  /** Another document's queue whose earlier changes come before the table that is to be sent next. */
  #otherInFront(): SaveQueue | undefined {
    const next = this.#batches.length === 0 ? this.#waiting[0] : undefined;
    if (!next || next.changes.tables.length === 0) return undefined;
    return [...saving].find((queue) => queue !== this && queue.#oldest < next.since);
  }

  /** Infinity after a refused change, so that other documents don't wait for it. */
  get #oldest(): number {
    const first = this.#onItsWay ?? this.#waiting[0];
    return first && this.state === 'saving' ? first.since : Number.POSITIVE_INFINITY;
  }

  /** Resolves when one more change is stored, refused or dropped. */
  #further(): Promise<void> {
    return new Promise((done) => this.#whenFurther.push(done));
  }

  #tellOthers(): void {
    for (const done of this.#whenFurther.splice(0)) done();
  }

  #finish(): void {
    this.#show('saved');
    saving.delete(this);
    this.#tellOthers();
    this.#release();
    for (const done of this.#whenEmpty.splice(0)) done();
  }

  #show(state: SaveState): void {
    if (this.state === state) return;
    this.emit(state);
    // A window that closes now would take words along. Node has no windows.
    this.#stopAsking();
    this.#stopAsking = state === 'saved' ? () => {} : askBeforeClosing();
  }
}
