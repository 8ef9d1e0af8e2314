/** A stretch of a long list that is drawn together. */
export interface Section<Item> {
  readonly key: number;
  readonly items: readonly Item[];
  /** Drawn in the same moment that it appears. The others of a long page may wait for the screen. */
  readonly atOnce: boolean;
}

let lastKey = 0;

/**
 * Divides a list into sections of about `size` items, and at most twice as many. The sections of the last
 * time stay wherever nothing in them has changed: an edit then draws one section anew, however long the
 * list is.
 */
export function divideIntoSections<Item>(
  items: readonly Item[],
  size: number,
  previous: readonly Section<Item>[] = [],
): readonly Section<Item>[] {
  const before = previous.flatMap((section) => section.items);
  const shorter = Math.min(before.length, items.length);
  let start = 0;
  while (start < shorter && before[start] === items[start]) start++;
  if (start === before.length && start === items.length) return previous;
  let end = 0;
  while (end < shorter - start && before[before.length - 1 - end] === items[items.length - 1 - end]) end++;

  // The sections that the change touches, or else the one right before it.
  let first = 0;
  let firstAt = 0;
  while (first < previous.length - 1 && firstAt + previous[first]!.items.length < start) {
    firstAt += previous[first++]!.items.length;
  }
  let last = previous.length;
  let lastAt = before.length;
  while (last > first + 1 && lastAt - previous[last - 1]!.items.length >= before.length - end) {
    lastAt -= previous[--last]!.items.length;
  }
  const changed = items.slice(firstAt, items.length - (before.length - lastAt));
  const keys = previous.slice(first, last).map(({ key }) => key);
  return [...previous.slice(0, first), ...cut(changed, size, keys), ...previous.slice(last)];
}

/** The pieces go on as the sections that were there. */
function cut<Item>(items: readonly Item[], size: number, keys: readonly number[]): Section<Item>[] {
  const pieces: Section<Item>[] = [];
  for (let start = 0; start < items.length; ) {
    const left = items.length - start;
    const end = start + (left > 2 * size ? size : left);
    pieces.push({
      key: keys[pieces.length] ?? ++lastKey,
      items: items.slice(start, end),
      atOnce: pieces.length < 2,
    });
    start = end;
  }
  return pieces;
}
