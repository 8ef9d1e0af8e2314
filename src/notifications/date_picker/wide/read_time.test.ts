/*
 * Checks which typed times of day `readTime` takes and which it refuses. A row without a locale of
 * its own is read as English.
 */
import { expect, test } from 'vitest';
import { readTime } from './read_time.ts';

// "5pm" stands with a Japanese locale because an English half of the day must be read in other
// languages, too.
test.each<[string, number, number, string?]>([
  ['9', 9, 0],
  [' 17:30 ', 17, 30],
  ['1730', 17, 30],
  ['930', 9, 30],
  ['5.30 pm', 17, 30],
  ['12:05 AM', 0, 5],
  ['12p', 12, 0],
  ['١٠:٣٠', 10, 30],
  ['۱۷:۰۵', 17, 5],
  ['下午 3:05', 15, 5, 'zh-CN'],
  ['午前5', 5, 0, 'ja-JP'],
  ['16h05', 16, 5],
  ['16 h 05', 16, 5],
  ['16h', 16, 0],
  ['16:30 Uhr', 16, 30],
  ['16 Uhr', 16, 0],
  ['16時5分', 16, 5],
  ['晚上7点30分', 19, 30, 'zh-CN'],
  ['5pm', 17, 0, 'ja-JP'],
  ['3.05 pm', 15, 5, 'es-ES'],
  ['12:05 p. m.', 12, 5, 'es-ES'],
])('reads %s', (text, hours, minutes, locale = 'en') => {
  expect(readTime(text, locale)).toEqual({ hours, minutes });
});

// "24:00" and "10:60" break the ranges, "13 pm" and "0 am" the twelve-hour clock, and "10:3" lacks
// a digit.
test.each(['', '24:00', '10:60', '13 pm', '0 am', 'noon', '10:3', '10:300'])('refuses "%s"', (text) => {
  expect(readTime(text, 'en')).toBeUndefined();
});
