import type { Node } from '~/editor/core/node.ts';

/** A stretch of a page's blocks that is drawn together. */
export interface PageSection {
  readonly key: number;
  readonly nodes: readonly Node[];
  /** Drawn in the same moment that it appears. The others of a long page may wait for the screen. */
  readonly atOnce: boolean;
}

/** A section holds about this many blocks, and at most twice as many. */
export const sectionSize = 50;

let lastKey = 0;

/**
 * Divides a page's blocks, keeping the sections of the last time wherever nothing in them has changed:
 * an edit then draws one section anew, however long the page is.
 */
export function divideIntoSections(
  children: readonly Node[],
  previous: readonly PageSection[] = [],
): readonly PageSection[] {
  const before = previous.flatMap((section) => section.nodes);
  const shorter = Math.min(before.length, children.length);
  let start = 0;
  while (start < shorter && before[start] === children[start]) start++;
  if (start === before.length && start === children.length) return previous;
  let end = 0;
  while (end < shorter - start && before[before.length - 1 - end] === children[children.length - 1 - end])
    end++;

  // The sections that the change touches, or else the one right before it.
  let first = 0;
  let firstAt = 0;
  while (first < previous.length - 1 && firstAt + previous[first]!.nodes.length < start) {
    firstAt += previous[first++]!.nodes.length;
  }
  let last = previous.length;
  let lastAt = before.length;
  while (last > first + 1 && lastAt - previous[last - 1]!.nodes.length >= before.length - end) {
    lastAt -= previous[--last]!.nodes.length;
  }
  const changed = children.slice(firstAt, children.length - (before.length - lastAt));
  return [...previous.slice(0, first), ...cut(changed, previous[first]?.key), ...previous.slice(last)];
}

/** The first piece goes on as the section that was there. */
function cut(nodes: readonly Node[], key = ++lastKey): PageSection[] {
  const pieces: PageSection[] = [];
  for (let start = 0; start < nodes.length; ) {
    const left = nodes.length - start;
    const end = start + (left > 2 * sectionSize ? sectionSize : left);
    pieces.push({
      key: start === 0 ? key : ++lastKey,
      nodes: nodes.slice(start, end),
      atOnce: pieces.length < 2,
    });
    start = end;
  }
  return pieces;
}
