import { expect, test } from 'vitest';
import { readTime } from './read_time.ts';

test.each([
  ['9', 9, 0],
  [' 17:30 ', 17, 30],
  ['1730', 17, 30],
  ['930', 9, 30],
  ['5.30 pm', 17, 30],
  ['12:05 AM', 0, 5],
  ['12p', 12, 0],
  ['١٠:٣٠', 10, 30],
  ['۱۷:۰۵', 17, 5],
])('reads %s', (text, hours, minutes) => {
  expect(readTime(text)).toEqual({ hours, minutes });
});

test.each(['', '24:00', '10:60', '13 pm', '0 am', 'noon', '10:3', '10:300'])('refuses "%s"', (text) => {
  expect(readTime(text)).toBeUndefined();
});
