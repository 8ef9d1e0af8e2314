/*
 * Checks the size limit of loaded pictures and the reading of typed addresses, with no network and
 * no kept copies, so that each load has to fetch.
 */
import { expect, test, vi } from 'vitest';
import { loadPicture, typedPictureAddress } from './load_picture.ts';
import { largestPicture } from './picture_limits.ts';

/**
 * Mock factories are lifted above the imports and can reach only what is hoisted with them.
 */
const outside = vi.hoisted(() => ({ fetch: vi.fn() }));
vi.mock('../fetch_unnamed.ts', () => ({ fetchUnnamed: outside.fetch }));
vi.mock('./kept_pictures.ts', () => ({
  findKeptPicture: async () => undefined,
  keepPicture: async () => {},
}));

test.each([
  ['a picture as large as one may be', largestPicture, true],
  ['one without an end', largestPicture + 1, false],
])('of %s, no more is read than that, and what is shown is whole', async (_, served, isShown) => {
  outside.fetch.mockImplementation(async (address: string, { most }: { most: number }) => {
    // Cuts the content at the limit asked for, as a real read would. Were that limit
    // largestPicture itself, an endless picture would arrive cut to a permitted size and be shown
    // incomplete.
    const content = new Blob([new Uint8Array(Math.min(served, most))], { type: 'image/png' });
    return { content, address };
  });
  expect((await loadPicture('https://example.com/a.png')) instanceof Blob).toBe(isShown);
});

// Without a scheme https is tried, while a typed http stays. "localhost:8000/a.png" is a valid
// link but no public address.
test.each([
  ['example.com/a.png', 'https://example.com/a.png'],
  [' http://example.com/a b.png ', 'http://example.com/a%20b.png'],
  ['example.com:8000/a.png', 'https://example.com:8000/a.png'],
  ['localhost:8000/a.png', undefined],
  ['ada@example.com', undefined],
  ['abc', undefined],
  ['', undefined],
  ['mailto:a@example.com', undefined],
  ['tel:123', undefined],
  ['javascript:alert(1)', undefined],
  ['file:///etc/passwd', undefined],
  [`example.com/${'a'.repeat(2083)}`, undefined],
])('typed for a picture, %s leads to %s', (typed, address) => {
  expect(typedPictureAddress(typed)).toBe(address);
});
