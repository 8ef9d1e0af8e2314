import { Broadcast } from './broadcast.ts';
import { equals } from './equals.ts';

/**
 * State that is held once, however many show it. Elements read it with `useStore`. What changes it is a
 * method, or what the core reports; it emits a new state and never writes into the old one.
 */
export abstract class Store<State> {
  #state: State;
  readonly #changes = new Broadcast<State>();

  constructor(initial: State) {
    this.#state = initial;
  }

  get state(): State {
    return this.#state;
  }

  /** Calls back with each new state, until the function that it returns is called. */
  readonly subscribe = this.#changes.subscribe;

  /** A state equal to the current one is none: nobody hears of it. */
  protected emit(state: State): void {
    if (equals(state, this.#state)) return;
    this.#state = state;
    this.#changes.emit(state);
  }
}

/**
 * A state that its owner sets: `menu.shown.state = next`. Elements read it with `useStore`, too. Listeners hear of each
 * new state, also of one that equals the last.
 */
export class SettableState<State> {
  #state: State;
  readonly #changes = new Broadcast<State>();

  constructor(initial: State) {
    this.#state = initial;
  }

  get state(): State {
    return this.#state;
  }

  set state(state: State) {
    this.#state = state;
    this.#changes.emit(state);
  }

  readonly subscribe = this.#changes.subscribe;

  /** Nobody hears of it any more. */
  close(): void {
    this.#changes.close();
  }
}
