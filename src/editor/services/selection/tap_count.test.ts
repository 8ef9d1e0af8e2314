/*
 * Taps come 100 ms apart, within both time windows, so with a reach of 40 only the distance
 * decides the counts.
 */
import { expect, test } from 'vitest';
import { TapCount } from './tap_count.ts';

test.each([
  ['the same spot, as well as a finger finds it', [0, 8, 3], [1, 2, 3]],
  ['one spot after the other', [0, 90, 180], [1, 1, 1]],
  ['a wrong spot, and then twice the right one', [0, 90, 95], [1, 1, 2]],
])('quick taps on %s', (_, places, counts) => {
  const taps = new TapCount(40);
  expect(places.map((x, index) => taps.tap(index * 100, { x, y: 0 }))).toEqual(counts);
});
