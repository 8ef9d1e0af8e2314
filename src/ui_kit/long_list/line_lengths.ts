/** What an empty id stands for: the room for something that comes in from another list. */
export const gap = '';

/**
 * How long the items of a list are, most of which have never been drawn: those count as long as the first ones
 * were. What was measured counts from then on, so nothing in sight jumps.
 */
export class LineLengths {
  readonly #measured = new Map<string, number>();
  #usual: number;
  #starts = new WeakMap<readonly string[], Float64Array>();

  constructor(usual: number) {
    this.#usual = usual;
  }

  of(id: string): number {
    return this.#measured.get(id) ?? this.#usual;
  }

  /** For one that differs from the others, whose usual length is known. Says by how much it has changed. */
  set(id: string, length: number): number {
    const by = length - this.of(id);
    if (by === 0) return 0;
    this.#measured.set(id, length);
    this.#starts = new WeakMap();
    return by;
  }

  /** Whether the list lies otherwise now, which only the first ones can tell. */
  measure(lengths: ReadonlyMap<string, number>): boolean {
    const isFirst = this.#measured.size === 0 && lengths.size > 0;
    for (const [id, length] of lengths) {
      if (this.#measured.get(id) === length) continue;
      this.#measured.set(id, length);
      this.#starts = new WeakMap();
    }
    if (!isFirst) return false;
    const before = this.#usual;
    this.#usual = [...lengths.values()].reduce((sum, length) => sum + length, 0) / lengths.size;
    return this.#usual !== before;
  }

  /** Where each item of a list begins, and behind them where the last one ends. */
  startsOf(ids: readonly string[], gapLength = 0): Float64Array {
    const known = this.#starts.get(ids);
    if (known) return known;
    const starts = new Float64Array(ids.length + 1);
    // Looking up each of 100,000 ids takes longer than the rest.
    const areAlike = this.#measured.size === 0;
    for (let index = 0; index < ids.length; index++) {
      const id = ids[index]!;
      starts[index + 1] = starts[index]! + (id === gap ? gapLength : areAlike ? this.#usual : this.of(id));
    }
    this.#starts.set(ids, starts);
    return starts;
  }
}

/** The item that lies at an offset, or the nearest one. */
export const indexAt = (starts: Float64Array, offset: number): number =>
  lastBefore(offset, starts.length - 1, (index) => starts[index]!);

function lastBefore(offset: number, count: number, startOf: (index: number) => number): number {
  let [low, high] = [0, Math.max(0, count - 1)];
  while (low < high) {
    const middle = (low + high + 1) >> 1;
    if (startOf(middle) <= offset) low = middle;
    else high = middle - 1;
  }
  return low;
}

/**
 * The place that something takes among the others, held with its start at `offset`: the one whose gap lies nearest.
 * Its own place, if it comes from this list, plays no part in it, so the gap never opens and closes by turns.
 */
export function placeAt(starts: Float64Array, offset: number, own = Number.POSITIVE_INFINITY): number {
  const length = own < starts.length ? starts[own + 1]! - starts[own]! : 0;
  const startOf = (place: number) => (place < own ? starts[place]! : starts[place + 1]! - length);
  const count = starts.length - (own < starts.length ? 2 : 1);
  if (count === 0) return 0;
  const index = lastBefore(offset, count, startOf);
  return offset > (startOf(index) + startOf(index + 1)) / 2 ? index + 1 : index;
}
