import { expect, test, vi } from 'vitest';
import { fillClipboard, readClipboard } from './clipboard.ts';

const phone = vi.hoisted(() => ({ value: '', type: 'text/plain' }));
vi.mock('./packaged.ts', () => ({ isPackaged: () => true }));
vi.mock('@capacitor/clipboard', () => ({ Clipboard: { read: async () => phone } }));

test('a phone that gives the text alone gives back all that the app has copied, and nothing of it with another text', async () => {
  vi.stubGlobal('navigator', { clipboard: { read: () => Promise.reject(new Error('not allowed')) } });
  const copied = { text: 'tea', html: '<b>tea</b>' };
  fillClipboard(
    { preventDefault() {}, clipboardData: { setData() {} } } as unknown as ClipboardEvent,
    copied,
  );
  phone.value = 'tea';
  expect(await readClipboard()).toEqual(copied);
  phone.value = 'teapot';
  expect((await readClipboard())?.html).toBeUndefined();
});
