import { Store } from './store.ts';

type Release = () => void | Promise<void>;

/** Hears of every error that a handler throws; the launch sets it to the log. */
let observeError: (error: unknown) => void = (error) => console.error(error);
export const setBlocErrorObserver = (observer: (error: unknown) => void) => {
  observeError = observer;
};

/**
 * What runs over time on one screen, such as a sign-in: takes events, emits states, and ends with the
 * screen. What others show too belongs into a store of its own.
 *
 * Handlers start in the order of their events and may overlap, so that a cancel never waits behind
 * what it cancels. After an `await` a handler therefore reads `this.state` afresh. Nothing is emitted
 * once the bloc is closed; the work of a handler that is already running goes on to its end all the same.
 */
export abstract class Bloc<Event, State> extends Store<State> {
  #closed: Promise<void> | undefined;
  readonly #releases: Release[] = [];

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

  /** Releases what the bloc holds, one after the other in the order in which it was taken. */
  close(): Promise<void> {
    this.#closed ??= this.#release();
    return this.#closed;
  }

  protected abstract handle(event: Event): void | Promise<void>;

  protected override emit(state: State): void {
    if (!this.isClosed) super.emit(state);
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
  }
}
