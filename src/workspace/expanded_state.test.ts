/*
 * Checks that folds are read and written correctly whatever text was stored before, including text
 * that is no JSON or no object.
 */
import { expect, test } from 'vitest';
import { services } from '~/base/services.ts';
import { KeyValueStorage, keyValueStorageKey } from '~/platform/key_value_storage.ts';
import { memoryPreferences } from '~/platform/preferences.ts';
import { isSectionExpanded, isViewExpanded, readExpandedState, setExpanded } from './expanded_state.ts';

test.each(['', 'broken', 'null', '[true]', '{"other":true}'])(
  'changes made at once are all kept, on top of "%s"',
  async (stored) => {
    const storage = new KeyValueStorage(memoryPreferences(stored ? { expandedViews: stored } : {}));
    services.register(keyValueStorageKey, () => storage);
    const before = await readExpandedState();
    expect([isViewExpanded(before, 'page'), isSectionExpanded(before, 'personal')]).toEqual([false, true]);

    // Both changes start before either is done. The second has to build on the result of the
    // first, or one of them would be lost.
    await Promise.all([setExpanded('page', true), setExpanded('personal', false)]);
    const after = await readExpandedState();
    expect([isViewExpanded(after, 'page'), isSectionExpanded(after, 'personal')]).toEqual([true, false]);
    // Only the last row holds a usable entry, which must outlive both writes.
    expect(isViewExpanded(after, 'other')).toBe(stored.includes('other'));
  },
);
