import { ServiceKey, services } from '~/base/services.ts';
import { whileCoreAnswers } from '~/bridge/while_core_answers.ts';

/** Names a cell to the core. */
export interface CellIds {
  readonly viewId: string;
  readonly rowId: string;
  readonly fieldId: string;
}

/** Sent right before a cell is changed. What is asked of the core at this moment still gets the former content. */
export interface CellChange {
  readonly cell: CellIds;
  /** The same for all that belongs together, such as the cells of a pasted sheet, or the words of a text. */
  readonly step: symbol;
  /** Refused words in whose place others were typed. */
  readonly replaced: string | undefined;
  /** Whether the core takes the change. */
  readonly isTaken: Promise<boolean>;
}

/**
 * Keeps changes in the order in which people make them, however long the core takes for each, and tells its followers
 * of each cell that is changed. Turns without followers are for changes that aren't the person's own.
 */
export class Turns {
  #last: Promise<unknown> | undefined;

  constructor(
    private readonly followers = new Set<(change: CellChange) => void>(),
    /** All that is changed in these turns is one step. */
    readonly step?: symbol,
  ) {}

  /** Sends a single request. The core keeps those in their order, so this only waits while something holds the turn. */
  send<Value>(request: () => Promise<Value>): Promise<Value> {
    return this.#last ? this.#last.then(request) : request();
  }

  /** All that changes a cell is sent by this. */
  change<Answer extends { readonly kind: 'success' | 'failure' }>(
    cell: CellIds,
    request: () => Promise<Answer>,
    step = this.step ?? Symbol(),
    replaced?: string,
  ): Promise<Answer> {
    return this.send(() => {
      let answer = (_isTaken: boolean) => {};
      const isTaken = new Promise<boolean>((resolve) => {
        answer = resolve;
      });
      for (const follower of this.followers) follower({ cell, step, replaced, isTaken });
      const sent = request();
      void sent.then(
        ({ kind }) => answer(kind === 'success'),
        () => answer(false),
      );
      return sent;
    });
  }

  /** Holds the turn for work of several requests. Its own are sent by `own`, and make one step of the history. */
  hold<Value>(work: (own: Turns) => Promise<Value>): Promise<Value> {
    const done = this.send(() => work(new Turns(this.followers, this.step ?? Symbol())));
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

  get isFree(): boolean {
    return this.#last === undefined;
  }

  /** Resolves when nothing holds the turn any more. */
  async whenFree(): Promise<void> {
    while (this.#last) await this.#last;
  }

  /** Turns for changes of the same step whose order doesn't matter. */
  beside(): Turns {
    return new Turns(this.followers, this.step);
  }

  /** Hears of each cell that is changed, right before that, until the function that it returns is called. */
  follow(follower: (change: CellChange) => void): () => void {
    this.followers.add(follower);
    return () => this.followers.delete(follower);
  }
}

/** When the app goes on in another tab, what holds the turn is finished first, such as a pasted sheet. */
const cellTurnsKey = new ServiceKey<Turns>('CellTurns', {
  make: () => new Turns(),
  dispose: (turns) => whileCoreAnswers(turns.whenFree()),
});

/** For all that changes cells. */
export const cellTurns = (): Turns => services.get(cellTurnsKey);
