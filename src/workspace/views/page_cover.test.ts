/*
 * Checks that covers outlive a start of the app, are forgotten on request, and that unusable
 * stored text does no harm. A start is played by loading the module afresh while the stubbed
 * storage stays the same within a test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { storageInMemory } from '~/bridge/testing/storage_in_memory.ts';

beforeEach(() => vi.stubGlobal('localStorage', storageInMemory()));
afterEach(() => vi.unstubAllGlobals());

/**
 * `page_cover.ts` reads the stored covers while it is being loaded. Without the reset the import
 * would return the module already loaded, with its old state.
 */
const start = async () => {
  vi.resetModules();
  return import('./page_cover.ts');
};
const cover = { type: 'file', selection: 'hills.jpg' } as const;

test('the next start has the covers that were seen last, until the person logs out', async () => {
  const { rememberCover } = await start();
  rememberCover('plain', undefined);
  for (let page = 0; page < 30; page++) rememberCover(`page ${page}`, cover);
  rememberCover('page 29', undefined);
  const { seenCovers, rememberCover: rememberLater } = await start();
  // 30 pages get a cover, then `page 29` loses its own, which leaves pages 0 to 28. The last 20 of
  // these are pages 9 to 28. `plain` never had a cover and left no entry.
  expect([...seenCovers.state.keys()]).toEqual(Array.from({ length: 20 }, (_, at) => `page ${at + 9}`));
  expect(seenCovers.state.get('page 28')).toEqual(cover);

  // Imported after the second start, so that it is the same instance that this start's
  // `seenCovers` listens to.
  const { forgetKeptCovers } = await import('~/platform/kept_covers.ts');
  forgetKeptCovers();
  // The next person's, in the same window.
  rememberLater('own', cover);
  // Had only the storage been emptied, remembering `own` would have written the earlier covers
  // back from memory.
  expect([...(await start()).seenCovers.state.keys()]).toEqual(['own']);
});

test.each([
  '{',
  'null',
  '5',
  '{}',
  '[null]',
  '[["page"]]',
  '[["page", null]]',
  '[["page", { "type": "file" }]]',
])('a start goes on when something else lies in the place of the covers: %s', async (left) => {
  // Must be in place before the start, which reads it on import.
  localStorage.setItem('covers', left);
  const { seenCovers, rememberCover } = await start();
  expect(seenCovers.state.size).toBe(0);
  // Remembering a cover replaces the unusable text, so the start after this one reads it normally.
  rememberCover('page', cover);
  expect((await start()).seenCovers.state.get('page')).toEqual(cover);
});
