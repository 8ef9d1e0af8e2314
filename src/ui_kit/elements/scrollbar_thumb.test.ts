/*
 * Checks the thumb's geometry and its inverse with plain numbers, without a DOM.
 */
import { expect, test } from 'vitest';
import { scrolledByThumb, thumbOf } from './scrollbar_thumb.ts';

// In the long case the share gives 100 * 100 / 10000 = 1, raised to 60; halfway through the
// remaining 40 is 20.
test.each([
  ['content as long as the viewport', 300, 0, 0, null],
  ['short content at its start', 300, 300, 0, { length: 150, start: 0 }],
  ['short content at its end', 300, 300, 300, { length: 150, start: 150 }],
  ['long content: never shorter than 60', 100, 9900, 4950, { length: 60, start: 20 }],
  ['pulled past the end', 300, 300, 340, { length: 150, start: 150 }],
  ['a viewport shorter than the shortest thumb', 40, 400, 0, { length: 40, start: 0 }],
])('%s', (_, viewportExtent, maxExtent, pixels, thumb) => {
  expect(thumbOf({ viewportExtent, maxExtent, pixels })).toEqual(thumb);
});

test('dragging the thumb scrolls as far as the content is longer, and stops at the ends', () => {
  // One pixel of thumb is 1000 / 100 = 10 of content, so -50 would reach -300 and stops at 0.
  const state = { viewportExtent: 100, maxExtent: 900, pixels: 200 };
  expect([10, -10, -50, 500].map((delta) => scrolledByThumb(state, delta))).toEqual([300, 100, 0, 900]);
});
