import { expect, test } from 'vitest';
import { findWords } from './find_words.ts';

const names = [
  'São Jorge 14, 2º esq',
  'Living room (3rd floor)',
  'Kids’ room',
  'Łódź, Straße',
  '한글',
  'Цветы Ёлка',
  'Bundes\u00adtags\u00adwahl\u200b heute',
  'می\u200cخواهم',
  'رحلة إلى لشبونة',
];

test.each([
  ['', names],
  ['sao', [names[0]]],
  ['jorge 2', [names[0]]],
  ['são jorge', [names[0]]],
  ['room liv', [names[1]]],
  ['liv 3rd', [names[1]]],
  ['iving', [names[1]]],
  ["KIDS' ", [names[2]]],
  ['lodz strasse', [names[3]]],
  ['하', [names[4]]],
  ['елка', [names[5]]],
  ['bundestagswahl', [names[6]]],
  ['tags\u00adwahl', [names[6]]],
  ['میخواهم', [names[7]]],
  ['الي لشبونه', [names[8]]],
  ['sao paulo', []],
])('"%s" finds %j', (wanted, found) => {
  expect(names.filter(findWords(wanted))).toEqual(found);
});

test('of a word, a long list may want the first letters', () => {
  expect(
    ['Table of contents', 'Stable', 'Simple table'].filter(findWords('tab', { atBeginnings: true })),
  ).toEqual(['Table of contents', 'Simple table']);
});
