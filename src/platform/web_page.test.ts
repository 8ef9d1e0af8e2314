import { expect, test, vi } from 'vitest';
import { isPublicAddress, readWebPage } from './web_page.ts';

const inside = 'http://192.168.1.1/admin';
const device = vi.hoisted(() => ({ isPackaged: false, get: vi.fn(), fetch: vi.fn() }));
vi.mock('./packaged.ts', () => ({ isPackaged: () => device.isPackaged }));
vi.mock('./fetch_unnamed.ts', () => ({ fetchUnnamed: device.fetch }));
vi.mock('@capacitor/core', () => ({ CapacitorHttp: { get: device.get } }));

test('a phone follows a page that has moved, but never into the network where somebody sits', async () => {
  device.isPackaged = true;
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
  expect(device.get.mock.calls.map(([{ url }]) => url)).toEqual(Object.keys(answers));
});

test('a browser follows by itself, and what it finds in that network isn’t read', async () => {
  device.isPackaged = false;
  const content = new Blob(['Router'], { type: 'text/html' });
  device.fetch.mockResolvedValue({ content, address: inside });
  await expect(readWebPage('https://example.com/moved')).rejects.toThrow('public web');
});

test.each([
  'https://example.com/a',
  'http://10.example.com',
  'https://8.8.8.8',
  'https://172.32.0.1',
  'https://[2606:4700::1111]/',
])('%s is a page of the public web', (address) => expect(isPublicAddress(address)).toBe(true));

test.each([
  'file:///etc/passwd',
  'ftp://example.com',
  'example.com',
  'http://localhost:4173',
  'http://router/',
  'http://nas.local',
  'http://nas.local.',
  'http://127.1',
  'http://0x7f000001',
  'http://2130706433',
  'http://10.0.0.138',
  'http://172.16.0.1',
  'http://192.168.1.1',
  'http://169.254.169.254/latest',
  'http://[::1]',
  'http://[::ffff:192.168.1.1]',
  'http://[fd00::1]',
  'http://[fe80::1]',
])('%s isn’t', (address) => expect(isPublicAddress(address)).toBe(false));
