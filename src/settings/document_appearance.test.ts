/*
 * Fills a storage in memory, lets the settings load from it, and then changes the font, checking
 * both the state and the stored text.
 */
import { expect, test } from 'vitest';
import { KeyValueStorage } from '~/platform/key_value_storage.ts';
import { memoryPreferences } from '~/platform/testing/memory_preferences.ts';
import { DocumentAppearanceSettings } from './document_appearance.ts';

const usual = { fontSize: 16, fontFamily: 'Poppins' };

test.each([
  ['nothing stored', {}, usual],
  [
    'all stored',
    { FontSize: '20', FontFamily: 'Lora', DefaultTextDirection: 'rtl', CursorColor: '4294901760' },
    { fontSize: 20, fontFamily: 'Lora', defaultTextDirection: 'rtl', cursorColor: 0xffff0000 },
  ],
  ['a colour in hexadecimal', { CursorColor: '0xffff0000' }, { ...usual, cursorColor: 0xffff0000 }],
  ['a colour that is none', { FontSize: '18', SelectionColor: 'red' }, { ...usual, fontSize: 18 }],
])('the look of documents, with %s', async (_, stored, expected) => {
  // The rows name only the end of each key; the prefix has to match the one that the settings put
  // in front.
  const entries = Object.entries(stored).map(([name, value]) => [`kDocumentAppearance${name}`, value]);
  const storage = new KeyValueStorage(memoryPreferences(Object.fromEntries(entries)));
  const settings = new DocumentAppearanceSettings(storage);
  // The constructor doesn't wait for its loading, so the usual look may still show at first.
  // Optional fields that are undefined don't count in toEqual.
  await expect.poll(() => settings.state).toEqual(expected);

  await settings.syncFontFamily('Inter');
  expect(settings.state).toEqual({ ...expected, fontFamily: 'Inter' });
  expect(await storage.get('kDocumentAppearanceFontFamily')).toBe('Inter');
});
