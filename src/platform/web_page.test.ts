/*
 * Tests both ways of reading a web page, with the phone's requests and the browser's fetch
 * replaced. The address checks are not mocked, so they decide what is refused.
 */
import { expect, test, vi } from 'vitest';
import { readWebPage } from './web_page.ts';

const inside = 'http://192.168.1.1/admin';
/**
 * Mock factories run before the file's own constants exist, so what they use is hoisted too.
 * `isPackaged` is looked up at each call, which lets a test switch it.
 */
const device = vi.hoisted(() => ({ isPackaged: false, get: vi.fn(), fetch: vi.fn() }));
vi.mock('./packaged.ts', () => ({ isPackaged: () => device.isPackaged }));
vi.mock('./fetch_unnamed.ts', () => ({ fetchUnnamed: device.fetch }));
vi.mock('@capacitor/core', () => ({ CapacitorHttp: { get: device.get } }));

test('a phone follows a page that has moved, but never into the network where somebody sits', async () => {
  device.isPackaged = true;
  // "/new" is resolved against the address that was asked, and the header's name counts in either
  // case.
  const answers: Record<string, object> = {
    'https://example.com/old': { status: 301, headers: { Location: '/new' } },
    'https://example.com/new': { status: 200, headers: { 'Content-Type': 'text/html' }, data: btoa('Tea') },
    'https://example.com/trap': { status: 302, headers: { location: inside } },
  };
  device.get.mockImplementation(async ({ url }) => answers[url]);
  expect(await readWebPage('https://example.com/old')).toEqual({
    address: 'https://example.com/new',
    html: 'Tea',
  });
  await expect(readWebPage('https://example.com/trap')).rejects.toThrow('public web');
  // The address inside the network is missing here: it was refused before any request.
  expect(device.get.mock.calls.map(([{ url }]) => url)).toEqual(Object.keys(answers));
});

test('a browser follows by itself, and what it finds in that network isn’t read', async () => {
  device.isPackaged = false;
  const content = new Blob(['Router'], { type: 'text/html' });
  // The browser has already followed the redirect, so only the final address gives it away.
  device.fetch.mockResolvedValue({ content, address: inside });
  await expect(readWebPage('https://example.com/moved')).rejects.toThrow("can't be read");
});
