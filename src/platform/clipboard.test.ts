/*
 * Checks the clipboard module against a stubbed `navigator`, whose `read` is refused. With
 * `isPackaged` mocked as true, `readClipboard` then falls back to the plugin's mock, which answers
 * with the shared `phone` object. The module remembers its last copy from one test to the next.
 */
import { expect, test, vi } from 'vitest';
import { contentOfEvent, fillClipboard, readClipboard, writeWhenWhole } from './clipboard.ts';

/**
 * Mock factories are moved above the imports, so what they use has to be hoisted too.
 */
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
  // The same text as the remembered copy gives back that whole copy, formatting included; "teapot"
  // differs and comes alone.
  phone.value = 'tea';
  expect(await readClipboard()).toEqual(copied);
  phone.value = 'teapot';
  expect((await readClipboard())?.html).toBeUndefined();
});

test('a paste brings a copy whose whole is still being read, and nothing takes the place of a later copy', async () => {
  const written: unknown[] = [];
  // Awaits the parts as a browser would: one that rejects makes the whole write fail.
  const write = async ([item]: { parts: { [type: string]: Promise<Blob> } }[]) => {
    for (const part of Object.values(item!.parts)) written.push(await (await part).text());
  };
  vi.stubGlobal('navigator', { clipboard: { write, read: () => Promise.reject(new Error('not allowed')) } });
  vi.stubGlobal(
    'ClipboardItem',
    class {
      constructor(readonly parts: object) {}
    },
  );
  let end = (_: object) => {};
  // Each call replaces `end`, so the first one has to be kept before the second copy.
  const copy = (text: string) =>
    writeWhenWhole({ text }, new Promise((resolve) => (end = (more) => resolve({ text, ...more }))));
  const first = copy('tea');
  const endFirst = end;
  expect(await readClipboard()).toEqual({ text: 'tea' });
  const second = copy('pot');
  expect(await readClipboard()).toEqual({ text: 'pot' });
  // The second copy is already remembered, so the first one's parts reject and nothing of it is
  // written, yet it still answers true.
  endFirst({ html: '<b>tea</b>' });
  end({ html: '<b>pot</b>' });
  expect(await Promise.all([first, second])).toEqual([true, true]);
  expect(written).toEqual(['pot', '<b>pot</b>']);
  // No copy is awaited any more, so the phone is asked again.
  phone.value = 'cup';
  expect(await readClipboard()).toEqual({ text: 'cup' });
});

test('pictures that were copied as files come without their names', () => {
  const textWith = (text: string, ...names: string[]) => {
    const files = names.map((name) => new File([], name, { type: name.endsWith('png') ? 'image/png' : '' }));
    const clipboardData = { files, getData: (type: string) => (type === 'text/plain' ? text : '') };
    return contentOfEvent({ clipboardData } as unknown as ClipboardEvent).text;
  };
  expect(textWith('tea.png', 'tea.png')).toBe('');
  // Folders are cut off before the lines are compared with the file names.
  expect(textWith('/home/ann/tea.png\r\n/home/ann/my cup.png', 'tea.png', 'my cup.png')).toBe('');
  expect(textWith('tea', 'image.png')).toBe('tea');
  // Without an image type the file is no picture, and its name stays as text.
  expect(textWith('tea.pdf', 'tea.pdf')).toBe('tea.pdf');
  expect(textWith('https://tea.example/')).toBe('https://tea.example/');
});
