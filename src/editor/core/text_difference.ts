import diff from 'fast-diff';

type TextSlice = { readonly kind: 'insert' | 'delete' | 'equal'; readonly length: number };

/** Above this many pairs of characters the search for what two texts share would be felt. */
const searchLimit = 1_000_000;

/** A stretch that both texts have: where it begins in each, and its length. */
type Shared = { before: number; after: number; length: number };

/**
 * How one plain text becomes another. No slice begins or ends inside a pair of code units that makes
 * up one character.
 */
export function textDifference(before: string, after: string): TextSlice[] {
  const slices: TextSlice[] = [];
  const add = (kind: TextSlice['kind'], length: number) => length > 0 && slices.push({ kind, length });
  let [inBefore, inAfter] = [0, 0];
  for (const found of sharedStretches(before, after)) {
    const shared = withoutHalves(found, before, after);
    if (shared.length <= 0) continue;
    add('delete', shared.before - inBefore);
    add('insert', shared.after - inAfter);
    add('equal', shared.length);
    inBefore = shared.before + shared.length;
    inAfter = shared.after + shared.length;
  }
  add('delete', before.length - inBefore);
  add('insert', after.length - inAfter);
  return slices;
}

function sharedStretches(before: string, after: string): Shared[] {
  const most = Math.min(before.length, after.length);
  let start = 0;
  while (start < most && before.charCodeAt(start) === after.charCodeAt(start)) start++;
  let end = 0;
  while (end < most - start && before.at(-1 - end) === after.at(-1 - end)) end++;

  const stretches: Shared[] = [{ before: 0, after: 0, length: start }];
  const removed = before.slice(start, before.length - end);
  const added = after.slice(start, after.length - end);
  if (removed.length * added.length <= searchLimit) {
    let [inBefore, inAfter] = [start, start];
    for (const [kind, { length }] of diff(removed, added, undefined, true)) {
      if (kind === diff.EQUAL) stretches.push({ before: inBefore, after: inAfter, length });
      if (kind !== diff.INSERT) inBefore += length;
      if (kind !== diff.DELETE) inAfter += length;
    }
  }
  stretches.push({ before: before.length - end, after: after.length - end, length: end });
  return stretches;
}

/** Leaves to the changes around it what is only one half of a character. */
function withoutHalves({ before, after, length }: Shared, textBefore: string, textAfter: string): Shared {
  const splits = (at: number) => splitsPair(textBefore, before + at) || splitsPair(textAfter, after + at);
  const start = splits(0) ? 1 : 0;
  const end = splits(length) ? length - 1 : length;
  return { before: before + start, after: after + start, length: end - start };
}

const splitsPair = (text: string, index: number): boolean =>
  index > 0 && text.charCodeAt(index - 1) < 0xdc00 && (text.codePointAt(index - 1) ?? 0) > 0xffff;
