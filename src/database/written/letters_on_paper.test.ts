/*
 * Checks the size of letters for tables of one row, with the same text in each column.
 */
import { expect, test } from 'vitest';
import { lettersOnPaper } from './letters_on_paper.ts';

const row = (word: string, columns: number) => [Array<string>(columns).fill(word)];

test.each([
  ['a few columns have letters as always', row('Telephone', 5), 13],
  ['a dozen smaller ones', row('Telephone', 12), 8],
  ['words count, not what they are a part of', row('a few words at a time', 12), 13],
  ['an address may end anywhere', row(`https://example.org/${'a'.repeat(500)}`, 3), 13],
  ['some languages have no blanks', row('私たちは明日の朝に会います', 12), 13],
  ['too many columns have no room for whole words', row('Telephone', 30), undefined],
  ['an empty table', [[]], 13],
])('%s', (_, rows, size) => {
  // Twelve columns of nine letters give (700 - 156) / (108 * 0.6), about 8.4, hence 8. Undefined
  // skips the rounding.
  const letters = lettersOnPaper(rows);
  expect(letters && Math.floor(letters)).toBe(size);
});
