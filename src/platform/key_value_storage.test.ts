/*
 * Starts a slow update, a failing write and a faster update on one storage without awaiting them,
 * then checks that each result builds on the one before and that the failure reaches only its own
 * caller.
 */
import { expect, test } from 'vitest';
import { KeyValueStorage } from './key_value_storage.ts';
import { memoryPreferences } from './testing/memory_preferences.ts';

test('operations follow one another, however long each takes and whether or not it succeeds', async () => {
  const preferences = memoryPreferences({ list: 'a' });
  let delay = 6;
  const storage = new KeyValueStorage({
    ...preferences,
    // Each is faster than the one before, and would overtake it.
    get: async (key) => {
      // The reads wait 4, 2 and 0 ms. Side by side, the second update would read "a" before the
      // first had written "ab".
      await new Promise((resolve) => setTimeout(resolve, (delay -= 2)));
      return preferences.get(key);
    },
    set: async (key, value) => {
      if (value === 'refused') throw new Error('The device is full');
      await preferences.set(key, value);
    },
  });
  const first = storage.update('list', (list) => `${list}b`);
  const refused = storage.set('list', 'refused');
  const second = storage.update('list', (list) => `${list}c`);
  await expect(refused).rejects.toThrow('The device is full');
  expect([await first, await second, await storage.get('list')]).toEqual(['ab', 'abc', 'abc']);
});
