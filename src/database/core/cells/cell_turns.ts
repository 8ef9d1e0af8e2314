import { ServiceKey, services } from '~/base/services.ts';
import { whileCoreAnswers } from '~/bridge/while_core_answers.ts';

/** Names a cell to the core. */
export interface CellIds {
  readonly viewId: string;
  readonly rowId: string;
  readonly fieldId: string;
}

/** A cell is about to be changed: what is asked of the core at this moment still finds what the cell held before. */
export interface CellChange {
  readonly cell: CellIds;
  /** The same for all that belongs together, such as the cells of a pasted sheet, or the words of a text. */
  readonly step: symbol;
  /** Whether the core takes the change. */
  readonly isTaken: Promise<boolean>;
}

/**
 * Keeps changes in the order in which people make them, however long the core takes for each, and tells of each cell that
 * they change. Turns that nobody follows tell nobody: what is sent by these is nothing that people have done.
 */
export class Turns {
  #last: Promise<unknown> | undefined;

  constructor(
    private readonly followers = new Set<(change: CellChange) => void>(),
    /** All that is changed in these turns is one step. */
    readonly step?: symbol,
  ) {}

  /** For what takes a single request: the core has them in their order. Nothing waits unless something holds the turn. */
  send<Value>(request: () => Promise<Value>): Promise<Value> {
    return this.#last ? this.#last.then(request) : request();
  }

  /** All that changes a cell is sent by this. */
  change<Answer extends { readonly kind: 'success' | 'failure' }>(
    cell: CellIds,
    request: () => Promise<Answer>,
    step = this.step ?? Symbol(),
  ): Promise<Answer> {
    return this.send(() => {
      let answer = (_isTaken: boolean) => {};
      const isTaken = new Promise<boolean>((resolve) => {
        answer = resolve;
      });
      for (const follower of this.followers) follower({ cell, step, isTaken });
      const sent = request();
      void sent.then(
        ({ kind }) => answer(kind === 'success'),
        () => answer(false),
      );
      return sent;
    });
  }

  /**
   * For what takes several requests: all that comes after it waits. Its own take their turns in `own`, and are one step.
   */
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

  /** Resolves when nothing holds the turn any more. */
  async whenFree(): Promise<void> {
    while (this.#last) await this.#last;
  }

  /** For what needs no order among the rest of its step. */
  beside(): Turns {
    return new Turns(this.followers, this.step);
  }

  /** Hears of each cell that is changed, right before that, until the function that it returns is called. */
  follow(follower: (change: CellChange) => void): () => void {
    this.followers.add(follower);
    return () => this.followers.delete(follower);
  }
}

/** What holds the turn, as a pasted sheet does, is whole before the pages go to another tab. */
const cellTurnsKey = new ServiceKey<Turns>('CellTurns', {
  make: () => new Turns(),
  dispose: (turns) => whileCoreAnswers(turns.whenFree()),
});

/** For all that changes cells. */
export const cellTurns = (): Turns => services.get(cellTurnsKey);
