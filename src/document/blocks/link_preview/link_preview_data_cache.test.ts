/*
 * Checks that previews and settings stay apart even when a link is spelled exactly like a
 * setting's key.
 */
import { expect, test } from 'vitest';
import { services } from '~/base/services.ts';
import { KeyValueStorage, keyValueStorageKey } from '~/platform/key_value_storage.ts';
import { memoryPreferences } from '~/platform/testing/memory_preferences.ts';
import { linkPreviewDataCache } from './link_preview_data_cache.ts';

const preview = { title: 'Plan', description: null, imageUrl: null };

test('a link that reads like the key of a setting neither changes nor shows it', async () => {
  // The setting's value would itself parse as a preview titled 0, so a cache that read the bare
  // key would give that instead of null.
  const storage = new KeyValueStorage(memoryPreferences({ kCloudType: '{"title":"0"}' }));
  services.register(keyValueStorageKey, () => storage);
  expect(await linkPreviewDataCache.get('kCloudType')).toBeNull();
  await linkPreviewDataCache.set('kCloudType', preview);
  expect(await linkPreviewDataCache.get('kCloudType')).toEqual(preview);
  expect(await storage.get('kCloudType')).toBe('{"title":"0"}');
});
