import { ServiceKey, services } from '~/base/services.ts';

/** Keeps changes in the order in which people make them, however long the core takes for each. */
export class Turns {
  #last: Promise<unknown> | undefined;

  /** For what takes a single request: the core has them in their order. Nothing waits unless something holds the turn. */
  send<Value>(request: () => Promise<Value>): Promise<Value> {
    return this.#last ? this.#last.then(request) : request();
  }

  /** For what takes several: all that comes after it waits. Its own requests take their turns in `own`. */
  hold<Value>(work: (own: Turns) => Promise<Value>): Promise<Value> {
    const done = this.send(() => work(new Turns()));
    const last: Promise<void> = done.then(
      () => {},
      () => {},
    );
    this.#last = last;
    void last.then(() => {
      if (this.#last === last) this.#last = undefined;
    });
    return done;
  }
}

/** A restart has no use for what an earlier core never answers. */
const cellTurnsKey = new ServiceKey<Turns>('CellTurns', { make: () => new Turns() });

/** For all that changes cells. */
export const cellTurns = (): Turns => services.get(cellTurnsKey);
