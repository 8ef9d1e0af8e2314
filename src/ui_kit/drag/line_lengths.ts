/**
 * How long the items of a list are, most of which have never been drawn: those count as long as the first ones
 * were. What was measured counts from then on, so nothing in sight jumps.
 */
export class LineLengths {
  readonly #measured = new Map<string, number>();
  #usual: number;

  constructor(usual: number) {
    this.#usual = usual;
  }

  of(id: string): number {
    return this.#measured.get(id) ?? this.#usual;
  }

  /** Whether the list lies otherwise now, which only the first ones can tell. */
  measure(lengths: ReadonlyMap<string, number>): boolean {
    const isFirst = this.#measured.size === 0 && lengths.size > 0;
    for (const [id, length] of lengths) this.#measured.set(id, length);
    if (!isFirst) return false;
    const before = this.#usual;
    this.#usual = [...lengths.values()].reduce((sum, length) => sum + length, 0) / lengths.size;
    return this.#usual !== before;
  }
}

/** Where each item begins, and behind them where the last one ends. */
export function startsOf(ids: readonly string[], lengthOf: (id: string) => number): Float64Array {
  const starts = new Float64Array(ids.length + 1);
  for (let index = 0; index < ids.length; index++) starts[index + 1] = starts[index]! + lengthOf(ids[index]!);
  return starts;
}

/** The item that lies at an offset, or the nearest one. */
export function indexAt(starts: Float64Array, offset: number): number {
  let [low, high] = [0, Math.max(0, starts.length - 2)];
  while (low < high) {
    const middle = (low + high + 1) >> 1;
    if (starts[middle]! <= offset) low = middle;
    else high = middle - 1;
  }
  return low;
}

/**
 * The place that something of this length takes among the others, held with its start at `offset`: the one whose gap
 * lies nearest. The gap itself plays no part in it, so it never opens and closes by turns.
 */
export function placeAt(starts: Float64Array, offset: number): number {
  const last = starts.length - 1;
  if (last === 0) return 0;
  const index = indexAt(starts, offset);
  return offset > (starts[index]! + starts[index + 1]!) / 2 ? index + 1 : index;
}
