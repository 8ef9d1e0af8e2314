import { afterEach, expect, test, vi } from 'vitest';

afterEach(() => vi.unstubAllGlobals());

test('the next start has the covers that were seen last, until the person logs out', async () => {
  const kept = new Map<string, string>();
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => kept.get(key) ?? null,
    setItem: (key: string, value: string) => kept.set(key, value),
    removeItem: (key: string) => kept.delete(key),
  });
  const start = async () => {
    vi.resetModules();
    return import('./page_cover.ts');
  };
  const cover = { type: 'file', selection: 'hills.jpg' } as const;
  const { rememberCover } = await start();
  rememberCover('plain', undefined);
  for (let page = 0; page < 30; page++) rememberCover(`page ${page}`, cover);
  rememberCover('page 29', undefined);
  const { seenCovers, rememberCover: rememberLater } = await start();
  expect([...seenCovers.state.keys()]).toEqual(Array.from({ length: 20 }, (_, at) => `page ${at + 9}`));
  expect(seenCovers.state.get('page 28')).toEqual(cover);

  const { forgetKeptCovers } = await import('~/platform/kept_covers.ts');
  forgetKeptCovers();
  // The next person's, in the same window.
  rememberLater('own', cover);
  expect([...(await start()).seenCovers.state.keys()]).toEqual(['own']);
});
