/** What is written into one entry of the browser's history. */
export interface HistoryEntry {
  /** The layers that are open at this entry, from the lowest up: one entry each. */
  readonly ids: readonly string[];
  /** The pages among them, so that a reload or a step forward can open them again. */
  readonly saved: unknown;
}

interface LinkedStack {
  /** The open layers, from the lowest up. */
  readonly ids: () => readonly string[];
  /** The entry for the lowest `count` layers. */
  readonly entry: (count: number) => { address: string; saved: unknown };
  readonly title: () => string;
  /**
   * Called when the person has gone back or forward, with the entry; undefined for one that the app didn't write.
   * `isDrawn` tells that the browser has animated the step already, as Safari does with a swipe from the edge.
   */
  readonly onMoved: (entry: HistoryEntry | undefined, isDrawn: boolean) => void;
}

/** In milliseconds. A step back that comes later counts as the person's own, and closes a page. */
const longestWayBack = 10_000;

/** A link that was closed during its step back. The next one waits for that: the browser has one history. */
let former: HistoryLink | undefined;
/** With this the step ended. */
let endOfFormer: Event | undefined;

/**
 * Keeps the browser's history in step with the stack: one entry for each open layer.
 *
 * The stack always leads. It changes at once, and the history follows, because going back takes the
 * browser a while and nothing may be written meanwhile. All that happens in one turn is written
 * together, so a sheet that closes and opens a page becomes one changed entry.
 */
export class HistoryLink {
  #written: readonly string[] = readEntry(history.state)?.ids ?? [''];
  #lastWritten = '';
  #isScheduled = false;
  #isClosed = false;
  #arrival: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly stack: LinkedStack) {
    window.addEventListener('popstate', this.#onPopState);
  }

  close(): void {
    this.#isClosed = true;
    if (this.#arrival === undefined) this.#stopListening();
    else former = this;
  }

  #stopListening(): void {
    window.removeEventListener('popstate', this.#onPopState);
    clearTimeout(this.#arrival);
    if (former === this) former = undefined;
  }

  follow(): void {
    if (this.#isScheduled) return;
    this.#isScheduled = true;
    setTimeout(() => {
      this.#isScheduled = false;
      if (!this.#isClosed) this.#follow();
    });
  }

  /** Resolves once the browser is where the stack is. */
  async followed(): Promise<void> {
    while (!this.#isClosed && (this.#isScheduled || this.#arrival !== undefined)) {
      await new Promise((look) => setTimeout(look, 10));
    }
  }

  #follow(): void {
    const ids = this.stack.ids();
    if (former || this.#arrival !== undefined || ids.length === 0) return;
    const here = this.#written.length - 1;
    const shared = countShared(this.#written, ids);
    const lowestToWrite = Math.min(shared, ids.length - 1);
    if (here > lowestToWrite) {
      this.#goBack(here - lowestToWrite);
      return;
    }
    for (let index = lowestToWrite; index < ids.length; index++) this.#write(ids.slice(0, index + 1));
    // Only now: the browser writes it down for the entry that it is at.
    document.title = this.stack.title();
  }

  #write(ids: readonly string[]): void {
    const { address, saved } = this.stack.entry(ids.length);
    const entry: HistoryEntry = { ids, saved };
    const text = JSON.stringify([address, entry]);
    if (text === this.#lastWritten) return;
    if (ids.length > this.#written.length) history.pushState(entry, '', address);
    else history.replaceState(entry, '', address);
    this.#written = ids;
    this.#lastWritten = text;
  }

  #goBack(steps: number): void {
    const stay = () => {
      if (this.#isClosed) return this.#stopListening();
      this.#arrival = undefined;
      this.#written = this.#written.slice(0, -steps);
      this.#lastWritten = '';
      this.#follow();
    };
    // A restored tab may have lost the entries below. The one it is at is then written over.
    const { navigation } = window as Partial<Window>;
    if (navigation?.currentEntry && navigation.currentEntry.index < steps) {
      stay();
      return;
    }
    // Older browsers only say nothing when they can't go back that far.
    this.#arrival = setTimeout(stay, longestWayBack);
    history.go(-steps);
  }

  readonly #onPopState = (event: PopStateEvent): void => {
    if (this.#isClosed) {
      endOfFormer = event;
      this.#stopListening();
      return;
    }
    const entry = readEntry(event.state);
    this.#written = entry?.ids ?? [''];
    this.#lastWritten = '';
    if (this.#arrival !== undefined) {
      clearTimeout(this.#arrival);
      this.#arrival = undefined;
    } else if (event !== endOfFormer) {
      this.stack.onMoved(entry, event.hasUAVisualTransition);
    }
    this.follow();
  };
}

export const readEntry = (state: unknown): HistoryEntry | undefined =>
  state !== null &&
  typeof state === 'object' &&
  'ids' in state &&
  Array.isArray(state.ids) &&
  state.ids.length > 0
    ? (state as HistoryEntry)
    : undefined;

function countShared(a: readonly string[], b: readonly string[]): number {
  let count = 0;
  while (count < a.length && count < b.length && a[count] === b[count]) count++;
  return count;
}
