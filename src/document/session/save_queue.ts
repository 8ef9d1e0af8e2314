import { ServiceKey } from '~/base/services.ts';
import { Store } from '~/base/store.ts';
import { type CoreResult, send } from '~/bridge/dispatch.ts';
import { logRefusal } from '~/bridge/log_refusal.ts';
import { holdUnsaved } from '~/bridge/unsaved/unsaved.ts';
import type { Document } from '~/editor/core/document.ts';
import { askBeforeClosing } from '~/platform/ask_before_closing.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { type BlockChanges, joinChanges } from './block_actions.ts';
import { describeUnsaved } from './unsaved_document.ts';

/** `notSaved`: the core has refused the oldest change; it is kept and sent again. `noRoom`: as the device is full. */
export type SaveState = 'saved' | 'saving' | 'notSaved' | 'noRoom';

/** The saving of the document that an editor shows. */
export const saveQueueKey = new ServiceKey<SaveQueue>('the saving');

type Request = () => Promise<CoreResult<unknown>>;

const firstPause = 1000;
const longestPause = 30_000;

/**
 * Sends a document's changes one after the other, each once the one before it is stored. What waits
 * meanwhile becomes one change, so that even a slow core is never far behind a fast writer. A refused
 * change stays in front and is tried again: nothing that comes later can overtake it. What isn't stored when the
 * app ends is stored at its next start.
 */
export class SaveQueue extends Store<SaveState> {
  readonly #documentId: string;
  readonly #document: Document;
  /** What is left of the change that is on its way. Only the requests of one batch go out together. */
  #batches: Request[][] = [];
  #onItsWay: BlockChanges | null = null;
  #waiting: BlockChanges | null = null;
  #release = () => {};
  #stopAsking = () => {};
  #sending = false;
  #pause = firstPause;
  #timer: ReturnType<typeof setTimeout> | undefined;
  #whenEmpty: (() => void)[] = [];
  #isDropped = false;

  constructor(documentId: string, document: Document) {
    super('saved');
    this.#documentId = documentId;
    this.#document = document;
  }

  add(changes: BlockChanges): void {
    if (this.#isDropped) return;
    if (this.#waiting) joinChanges(this.#waiting, changes);
    else this.#waiting = changes;
    if (this.state === 'saved') {
      this.#show('saving');
      this.#release = holdUnsaved(`document ${this.#documentId}`, () =>
        describeUnsaved(
          this.#documentId,
          this.#document,
          [this.#onItsWay, this.#waiting].filter((changes) => changes !== null),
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
    this.#waiting = null;
    if (!this.#sending) this.#finish();
  }

  /** Stops trying what was refused. It stays held, for the next start. */
  stop(): void {
    clearTimeout(this.#timer);
    this.#stopAsking();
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
    for (let batch = this.#first(); batch; batch = this.#first()) {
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
        return;
      }
      this.#pause = firstPause;
      this.#batches.shift();
      if (this.#batches.length === 0) this.#onItsWay = null;
      if (this.#batches.length > 0 || this.#waiting) this.#show('saving');
    }
    this.#sending = false;
    this.#finish();
  }

  /** What to send next. The texts of a change come before the blocks that name them. */
  #first(): Request[] | undefined {
    const changes = this.#waiting;
    if (this.#batches.length === 0 && changes) {
      const documentId = this.#documentId;
      this.#waiting = null;
      this.#onItsWay = changes;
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
        [() => send('ApplyAction', { documentId, actions: changes.actions })],
      ];
    }
    return this.#batches[0];
  }

  #finish(): void {
    this.#show('saved');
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
