/*
 * Draws 10,000 ids, so the pool of 256 is refilled many times.
 */
import { expect, it } from 'vitest';
import { isId, newId } from './ids.ts';

it('never gives an id twice', () => {
  const ids = Array.from({ length: 10_000 }, newId);
  expect(new Set(ids).size).toBe(10_000);
  expect(ids.filter((id) => !isId(id))).toEqual([]);
});
