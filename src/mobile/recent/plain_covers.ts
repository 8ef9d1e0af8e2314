import { coverColors, coverDrawings, type PlainCoverProps } from './plain_cover.tsx';

/**
 * The covers of these pages, in their order. Each page has its own, by which people know it again, but two
 * neighbours share neither colour nor drawing.
 */
export function plainCoversOf(viewIds: readonly string[]): PlainCoverProps[] {
  const covers: PlainCoverProps[] = [];
  let behind: PlainCoverProps | undefined;
  // The last one chooses first: a page that comes to the front changes none behind it.
  for (const viewId of [...viewIds].reverse()) {
    const sum = sumOf(viewId);
    behind = {
      color: choose(coverColors, sum, behind?.color),
      drawing: choose(coverDrawings, sum, behind?.drawing),
    };
    covers.unshift(behind);
  }
  return covers;
}

function choose<Choice>(choices: readonly Choice[], wish: number, taken: Choice | undefined): Choice {
  const own = choices[wish % choices.length]!;
  return own === taken ? choices[(wish + 1) % choices.length]! : own;
}

const sumOf = (text: string) => [...text].reduce((sum, letter) => sum + letter.charCodeAt(0), 0);
