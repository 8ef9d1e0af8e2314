import { coverColors, coverDrawings, type PlainCoverProps } from './plain_cover.tsx';

/** The cover of a page without one of its own: always the same, since people know the page again by it. */
export function plainCoverOf(viewId: string): PlainCoverProps {
  let sum = 0;
  for (const letter of viewId) sum = (sum * 31 + letter.charCodeAt(0)) % 1_000_003;
  const choose = (count: number) => {
    const choice = sum % count;
    sum = Math.floor(sum / count);
    return choice;
  };
  return {
    color: coverColors[choose(coverColors.length)]!,
    drawing: coverDrawings[choose(coverDrawings.length)]!,
    isMirrored: choose(2) === 1,
  };
}
