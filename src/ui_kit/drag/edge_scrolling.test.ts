/*
 * Gives `EdgePace` made-up times, a scroll every 16 ms, so no real clock is needed.
 */
import { expect, test } from 'vitest';
import { EdgePace } from './edge_scrolling.ts';

test('a list moves faster the longer something is held at its edge, and begins anew after a pause', () => {
  const pace = new EdgePace();
  const paceAfter = (from: number, held: number) => {
    for (let time = from; time <= from + held; time += 16) pace.scrolled(time);
    return pace.accelerationAt(from + held);
  };
  const first = pace.accelerationAt(0);
  const later = paceAfter(0, 2000);
  expect(later).toBeGreaterThan(first);
  // The second run follows without a pause, so four seconds count: 2 + 4 * 64 = 258, capped at
  // 180.
  expect(paceAfter(2000, 2000)).toBeGreaterThan(later);
  expect(pace.accelerationAt(5000)).toBe(first);
  expect(paceAfter(5000, 0)).toBe(first);
});
