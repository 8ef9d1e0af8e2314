/** In pixels: what a sheet has beside its edges, and a cell beside its words. */
const sheet = 700;
const edges = 13;

/** In pixels. Nobody reads smaller ones. */
const [smallest, usual] = [7, 13];
const widthOfLetter = 0.6;

/** Longer ones are addresses, which may end anywhere in a line. */
const longestWord = 20;

/** Lines can end between any two signs of these scripts. */
const wordEnd = /[\s\p{scx=Han}\p{scx=Hira}\p{scx=Kana}\p{scx=Thai}\p{scx=Laoo}\p{scx=Khmr}\p{scx=Mymr}]/u;

const lengthOfWord = (text: string): number =>
  text.split(wordEnd).reduce((most, { length }) => Math.max(most, length), 1);

export const isLongWord = (text: string): boolean => lengthOfWord(text) > longestWord;

/**
 * How large the letters of a table can be, in pixels, so that all of its columns stand on a sheet with their words whole.
 * Undefined for one that has too many.
 */
export function lettersOnPaper(rows: readonly (readonly string[])[]): number | undefined {
  const longest: number[] = [];
  for (const cells of rows) {
    cells.forEach((text, column) => {
      longest[column] = Math.max(longest[column] ?? 1, Math.min(lengthOfWord(text), longestWord));
    });
  }
  const letters = longest.reduce((sum, length) => sum + length, 0);
  const size = (sheet - longest.length * edges) / (letters * widthOfLetter);
  return size < smallest ? undefined : Math.min(size, usual);
}
