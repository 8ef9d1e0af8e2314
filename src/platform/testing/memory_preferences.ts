/*
 * Keeps preferences in a Map of its own for each call, so tests share nothing.
 */
import type { Preferences } from '../preferences.ts';

/** Preferences that last as long as the test. */
export function memoryPreferences(entries: Record<string, string> = {}): Preferences {
  const held = new Map(Object.entries(entries));
  return {
    get: async (key) => held.get(key),
    set: async (key, value) => void held.set(key, value),
    remove: async (key) => void held.delete(key),
    clear: async (beginning = '') => {
      // A Map's keys can be walked while entries are deleted; an empty beginning matches all.
      for (const key of held.keys()) if (key.startsWith(beginning)) held.delete(key);
    },
  };
}
