/*
 * Runs plainCoverOf over 500 ids, forwards and then backwards, to check that covers vary and don't
 * depend on call order.
 */
import { expect, test } from 'vitest';
import { plainCoverOf } from './plain_covers.ts';

test('pages have covers of all kinds, and each keeps its own', () => {
  const ids = Array.from({ length: 500 }, (_, index) => `page ${index}`);
  const covers = ids.map(plainCoverOf);
  // Of the 5 × 3 × 2 = 30 possible covers, at least 26 must turn up.
  expect(new Set(covers.map((cover) => Object.values(cover).join())).size).toBeGreaterThan(25);
  expect(ids.reverse().map(plainCoverOf)).toEqual(covers.reverse());
});
