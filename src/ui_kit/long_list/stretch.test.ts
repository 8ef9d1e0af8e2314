/*
 * Checks the rounding in `stretchBetween` with worked numbers, for a list before, across and
 * beyond what is in sight.
 */
import { expect, test } from 'vitest';
import { stretchBetween } from './stretch.ts';

const pace = { spare: 100, step: 50 };

// In the second row `from` is floor((50 - 30 - 100) / 50) * 50 = -100, and `to` is ceil((800 - 30
// + 100) / 50) * 50 = 900.
test.each([
  { what: 'at its start', listStart: 50, seen: [50, 800], stretch: [-100, 850] },
  { what: 'scrolled by less than a step', listStart: 30, seen: [50, 800], stretch: [-100, 900] },
  { what: 'scrolled far', listStart: -5000, seen: [50, 800], stretch: [4950, 5900] },
  { what: 'below what can be seen', listStart: 2000, seen: [50, 800], stretch: [-2050, -1100] },
  { what: 'behind an edge that covers all of it', listStart: 0, seen: [900, 800], stretch: [800, 1000] },
])('the stretch of a list that is $what', ({ listStart, seen: [start, end], stretch: [from, to] }) => {
  expect(stretchBetween(listStart, start!, end!, pace)).toEqual({ from, to });
});
