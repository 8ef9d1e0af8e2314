/** A stretch of code, and what it is to its language, from the outside to the inside: "string subst". */
export type CodeRun = { readonly text: string; readonly scopes: string };

/** A line with the break that ends it. The id tells which lines are still the same. */
export type CodeLine = { readonly id: number; readonly text: string; readonly runs: readonly CodeRun[] };

let lastId = 0;

/**
 * The lines of a text that was edited. They keep the colours that they had, and what is new looks like the
 * letters before it. Lines that are as before stay the same objects.
 */
export function editedLines(before: readonly CodeLine[], text: string): readonly CodeLine[] {
  const isLine = (from: number, to: number) =>
    (from === 0 || text[from - 1] === '\n') && (to === text.length || text[to - 1] === '\n');
  let start = 0;
  let from = 0;
  for (; start < before.length; start++) {
    const line = before[start]!.text;
    if (!text.startsWith(line, from) || !isLine(from, from + line.length)) break;
    from += line.length;
  }
  if (start === before.length && from === text.length) return before;
  let end = before.length;
  let to = text.length;
  for (; end > start; end--) {
    const line = before[end - 1]!.text;
    if (to - line.length < from || !text.endsWith(line, to) || !isLine(to - line.length, to)) break;
    to -= line.length;
  }
  // Only what has changed is cut into lines: at each key of a long text, that is one.
  const changed = text.slice(from, to).match(/[^\n]*\n|[^\n]+$/g) ?? [];
  const edited = changed.map((line, index) => {
    const old = start + index < end ? before[start + index]! : null;
    const runs = old ? editedRuns(old, line) : [{ text: line, scopes: '' }];
    return { id: old?.id ?? ++lastId, text: line, runs };
  });
  return [...before.slice(0, start), ...edited, ...before.slice(end)];
}

/** The same lines in new colours. */
export function coloredLines(lines: readonly CodeLine[], colored: readonly CodeRun[]): readonly CodeLine[] {
  const runsOf: CodeRun[][] = [[]];
  for (const { text, scopes } of colored) {
    for (const part of text.split(/(?<=\n)/)) {
      runsOf.at(-1)!.push({ text: part, scopes });
      if (part.endsWith('\n')) runsOf.push([]);
    }
  }
  return lines.map((line, index) => {
    const runs = runsOf[index]!;
    return areSame(line.runs, runs) ? line : { ...line, runs };
  });
}

function editedRuns({ text: before, runs }: CodeLine, text: string): CodeRun[] {
  const start = countSame(before.length, text.length, (index) => before[index] === text[index]);
  const end = countSame(
    before.length - start,
    text.length - start,
    (index) => before.at(-1 - index) === text.at(-1 - index),
  );
  const removedTo = before.length - end;
  let added = text.slice(start, text.length - end);
  let from = 0;
  const edited: CodeRun[] = [];
  for (const run of runs) {
    const to = from + run.text.length;
    let left = before.slice(from, Math.min(to, start));
    if (to >= start) {
      left += added;
      added = '';
    }
    left += before.slice(Math.max(from, removedTo), to);
    if (left) edited.push({ ...run, text: left });
    from = to;
  }
  return edited;
}

function countSame(one: number, other: number, isSame: (index: number) => boolean): number {
  const most = Math.min(one, other);
  let count = 0;
  while (count < most && isSame(count)) count++;
  return count;
}

const areSame = (some: readonly CodeRun[], others: readonly CodeRun[]): boolean =>
  some.length === others.length &&
  some.every(({ text, scopes }, index) => text === others[index]!.text && scopes === others[index]!.scopes);
