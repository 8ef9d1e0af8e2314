import { Observed } from '~/base/broadcast.ts';
import { type CoreResult, send } from '~/bridge/dispatch.ts';
import { logError } from '~/bridge/log.ts';
import { type BlockChanges, joinChanges } from './block_actions.ts';

/** `notSaved`: the core has refused the oldest change; it is kept and sent again. */
export type SaveState = 'saved' | 'saving' | 'notSaved';

type Request = () => Promise<CoreResult<unknown>>;

const firstPause = 1000;
const longestPause = 30_000;

/**
 * Sends a document's changes one after the other, each once the one before it is stored. What waits
 * meanwhile becomes one change, so that even a slow core is never far behind a fast writer. A refused
 * change stays in front and is tried again: nothing that comes later can overtake it.
 */
export class SaveQueue {
  readonly state = new Observed<SaveState>('saved');
  readonly #documentId: string;
  /** What is left of the change that is on its way. Only the requests of one batch go out together. */
  #batches: Request[][] = [];
  #waiting: BlockChanges | null = null;
  #sending = false;
  #pause = firstPause;
  #timer: ReturnType<typeof setTimeout> | undefined;
  #whenEmpty: (() => void)[] = [];

  constructor(documentId: string) {
    this.#documentId = documentId;
  }

  add(changes: BlockChanges): void {
    if (this.#waiting) joinChanges(this.#waiting, changes);
    else this.#waiting = changes;
    if (this.state.value === 'saved') this.#show('saving');
    if (!this.#sending && this.#timer === undefined) void this.#send();
  }

  /** Tries again now what was refused. */
  retry(): void {
    if (this.#timer === undefined) return;
    clearTimeout(this.#timer);
    this.#timer = undefined;
    void this.#send();
  }

  /** Forgets what isn't stored yet: there is nothing left to store it in. */
  drop(): void {
    clearTimeout(this.#timer);
    this.#timer = undefined;
    this.#batches = [];
    this.#waiting = null;
    if (!this.#sending) this.#finish();
  }

  /** Resolves once everything is stored, or dropped. */
  whenEmpty(): Promise<void> {
    if (this.state.value === 'saved') return Promise.resolve();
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
        logError(`A change of a document was refused: ${refused.failure.code} ${refused.failure.msg}`);
        this.#batches[0] = batch.filter((_, index) => results[index]!.kind === 'failure');
        this.#sending = false;
        this.#show('notSaved');
        this.#timer = setTimeout(() => this.retry(), this.#pause);
        this.#pause = Math.min(this.#pause * 2, longestPause);
        return;
      }
      this.#pause = firstPause;
      this.#batches.shift();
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
      this.#batches = [
        changes.texts.map(
          ({ event, textId, delta }) =>
            () =>
              send(event, { documentId, textId, delta: JSON.stringify(delta.toJson()) }),
        ),
        [() => send('ApplyAction', { documentId, actions: changes.actions })],
      ];
    }
    return this.#batches[0];
  }

  #finish(): void {
    this.#show('saved');
    for (const done of this.#whenEmpty.splice(0)) done();
  }

  #show(state: SaveState): void {
    if (this.state.value === state) return;
    this.state.value = state;
    // A window that closes now would take words along. Node has no windows.
    if (state === 'saved') globalThis.removeEventListener?.('beforeunload', this.#askBeforeClosing);
    else globalThis.addEventListener?.('beforeunload', this.#askBeforeClosing);
  }

  readonly #askBeforeClosing = (event: Event) => event.preventDefault();
}
