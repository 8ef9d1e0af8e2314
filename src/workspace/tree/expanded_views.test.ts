/*
 * Checks that folds changed while the stored text is still being read survive, both in the store
 * that made them and in a later one on the same storage.
 */
import { expect, test } from 'vitest';
import { services } from '~/base/services.ts';
import { KeyValueStorage, keyValueStorageKey } from '~/platform/key_value_storage.ts';
import { memoryPreferences } from '~/platform/testing/memory_preferences.ts';
import { ExpandedViews } from './expanded_views.ts';

test.each(['', 'broken', 'null', '[true]', '{"other":true}'])(
  'changes made at once are all kept, on top of "%s"',
  async (stored) => {
    const storage = new KeyValueStorage(memoryPreferences(stored ? { expandedViews: stored } : {}));
    services.register(keyValueStorageKey, () => storage);
    const before = new ExpandedViews();
    expect([before.isViewExpanded('page'), before.isSectionExpanded('personal')]).toEqual([false, true]);

    // Both changes are in the state before the read ends, and `load` spreads that state over what
    // it has read.
    await Promise.all([
      before.load(),
      before.setExpanded('page', true),
      before.setExpanded('personal', false),
    ]);
    const after = new ExpandedViews();
    await after.load();
    for (const views of [before, after]) {
      expect([views.isViewExpanded('page'), views.isSectionExpanded('personal')]).toEqual([true, false]);
      // Only the last case stores a readable flag; an array counts as none.
      expect(views.isViewExpanded('other')).toBe(stored.includes('other'));
    }
  },
);
