/*
 * Checks `t` and `setLocale` against the app's real English texts. The language is state of the
 * module, so the last test puts English back.
 */
import { expect, test } from 'vitest';
import { currentLocale, setLocale, t } from './index.ts';

test('texts take values and know one from many', () => {
  expect(t('tooltip.referencePage', { name: 'Tom & Jerry <3' })).toBe('Linked to Tom & Jerry <3');
  expect(t('grid.settings.viewList', { count: 1 })).toBe('1 view');
  expect(t('grid.settings.viewList', { count: 3 })).toBe('3 views');
});

test('a name that runs the other way is set apart from the sentence', () => {
  expect(t('trash.mobile.isTrashed', { name: 'يوم 12' })).toBe('“\u2068يوم 12\u2069” moved to the trash');
});

test('a language without texts of its own is shown in English', async () => {
  // No file matches this locale, so its texts are an empty record and each lookup falls through to
  // English, plural forms included.
  await setLocale('sw');
  expect(currentLocale()).toBe('sw');
  expect(t('button.cancel')).toBe('Cancel');
  expect(t('grid.settings.viewList', { count: 3 })).toBe('3 views');
  await setLocale('en');
});
