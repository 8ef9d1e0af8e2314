import { lengthOf, partOf, type TextOperation } from './text_operation.ts';

/**
 * Reads operations in slices of any length. Behind the last one it yields plain retains without end:
 * a change leaves alone whatever it doesn't speak of.
 */
export class DeltaIterator {
  readonly #operations: readonly TextOperation[];
  #index = 0;
  #offset = 0;

  constructor(operations: Iterable<TextOperation>) {
    this.#operations = Array.isArray(operations) ? operations : [...operations];
  }

  get hasNext(): boolean {
    return this.#index < this.#operations.length;
  }

  /** The current operation, whole, also when a part of it is already read. */
  get peek(): TextOperation | undefined {
    return this.#operations[this.#index];
  }

  /** How much of the current operation is still unread. */
  get peekLength(): number {
    const current = this.peek;
    return current ? lengthOf(current) - this.#offset : Number.POSITIVE_INFINITY;
  }

  /** Reads on, by `length` at most and never beyond the current operation. */
  next(length = Number.POSITIVE_INFINITY): TextOperation {
    const current = this.peek;
    if (!current) return { retain: length };
    const start = this.#offset;
    const left = lengthOf(current) - start;
    if (length < left) {
      this.#offset += length;
      return partOf(current, start, length);
    }
    this.#index++;
    this.#offset = 0;
    return partOf(current, start, left);
  }

  /** Everything unread; it stays unread. */
  get rest(): readonly TextOperation[] {
    if (this.#offset === 0) return this.#operations.slice(this.#index);
    const current = this.peek!;
    const left = partOf(current, this.#offset, this.peekLength);
    return [left, ...this.#operations.slice(this.#index + 1)];
  }
}
