import { logError } from '~/bridge/log.ts';

export type Change<Data> = (data: Data) => Data;

/**
 * Applies changes one after the other, in the order in which they were reported. One that must first ask
 * the core for something keeps the later ones waiting; all others are applied at once.
 */
export class ChangeQueue<Data> {
  readonly #waiting: (() => Change<Data> | Promise<Change<Data>>)[] = [];
  #isRunning = false;
  #isStopped = false;

  constructor(private readonly apply: (change: Change<Data>) => void) {}

  add(prepare: () => Change<Data> | Promise<Change<Data>>): void {
    this.#waiting.push(prepare);
    if (!this.#isRunning) void this.#run();
  }

  /** Nothing is applied from here on, whatever is still being prepared. */
  stop(): void {
    this.#isStopped = true;
  }

  async #run(): Promise<void> {
    this.#isRunning = true;
    for (let prepare = this.#waiting.shift(); prepare; prepare = this.#waiting.shift()) {
      try {
        const prepared = prepare();
        const change = prepared instanceof Promise ? await prepared : prepared;
        if (this.#isStopped) return;
        this.apply(change);
      } catch (error) {
        logError(error);
      }
    }
    this.#isRunning = false;
  }
}
