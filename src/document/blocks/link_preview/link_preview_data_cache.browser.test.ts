/*
 * Checks the preview cache against the card store beneath it: what is set can be read back, and
 * clearing the store empties the cache. Broken or unkeepable entries must read as null and not
 * throw.
 */
import { expect, test } from 'vitest';
import { keptLinkCards } from '~/platform/link_cards.ts';
import { longestAddress } from '~/platform/links.ts';
import { linkPreviewDataCache } from './link_preview_data_cache.ts';

const preview = { title: 'Plan', description: null, imageUrl: null };

test('a preview that was seen is there again, until the cards are cleared away', async () => {
  await linkPreviewDataCache.set('https://example.com/plan', preview);
  expect(await linkPreviewDataCache.get('https://example.com/plan')).toEqual(preview);
  expect(await linkPreviewDataCache.get('https://example.com/')).toBeNull();

  await keptLinkCards.clear();
  expect(await linkPreviewDataCache.get('https://example.com/plan')).toBeNull();
});

test('a preview that can’t be read is none, and an address that no browser opens gets none', async () => {
  // Written past the cache, since its own set always stores whole JSON.
  await keptLinkCards.keep('https://example.com/plan', '{"title":');
  expect(await linkPreviewDataCache.get('https://example.com/plan')).toBeNull();

  // The 20 characters before the repeated letter take it over the limit.
  const tooLong = `https://example.com/${'a'.repeat(longestAddress)}`;
  await linkPreviewDataCache.set(tooLong, preview);
  expect(await linkPreviewDataCache.get(tooLong)).toBeNull();
});
