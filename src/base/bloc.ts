import { equals } from './equals.ts';

type Listener<State> = (state: State) => void;
type Release = () => void | Promise<void>;

/** Hears of every error that a handler throws; the launch sets it to the log. */
let observeError: (error: unknown) => void = (error) => console.error(error);
export const setBlocErrorObserver = (observer: (error: unknown) => void) => {
  observeError = observer;
};

/**
 * State logic: takes events, emits immutable states.
 *
 * Handlers start in the order of their events and may overlap, so that a cancel never waits behind
 * what it cancels. After an `await` a handler therefore reads `this.state` afresh. A state equal to
 * the current one isn't emitted, and nothing is emitted once the bloc is closed; the work of a
 * handler that is already running goes on to its end all the same.
 */
export abstract class Bloc<Event, State> {
  #state: State;
  #closed: Promise<void> | undefined;
  readonly #listeners = new Set<Listener<State>>();
  readonly #releases: Release[] = [];

  constructor(initial: State) {
    this.#state = initial;
  }

  get state(): State {
    return this.#state;
  }

  get isClosed(): boolean {
    return this.#closed !== undefined;
  }

  /** Hands an event to its handler. A closed bloc takes none. */
  readonly add = (event: Event): void => {
    if (this.isClosed) return;
    try {
      Promise.resolve(this.handle(event)).catch(observeError);
    } catch (error) {
      observeError(error);
    }
  };

  /** Calls back with each new state, until the function that it returns is called. */
  readonly subscribe = (listener: Listener<State>): (() => void) => {
    this.#listeners.add(listener);
    return () => this.#listeners.delete(listener);
  };

  /** Releases what the bloc holds, one after the other in the order in which it was taken. */
  close(): Promise<void> {
    this.#closed ??= this.#release();
    return this.#closed;
  }

  protected abstract handle(event: Event): void | Promise<void>;

  protected emit(state: State): void {
    if (this.isClosed || equals(state, this.#state)) return;
    this.#state = state;
    for (const listener of [...this.#listeners]) listener(state);
  }

  /** Names what must be let go when the bloc closes: a listener's stop, a controller's disposal. */
  protected onClose(release: Release): void {
    this.#releases.push(release);
  }

  async #release(): Promise<void> {
    for (const release of this.#releases) {
      try {
        await release();
      } catch (error) {
        observeError(error);
      }
    }
    this.#listeners.clear();
  }
}
