/*
 * Checks that number formats are found by their names in the app's language, whatever the case and
 * the spaces around the words.
 */
import { afterEach, expect, test } from 'vitest';
import { setLocale } from '~/ui_kit/translations/index.ts';
import { currencyDisplayName, findNumberFormats } from './number_formats.ts';

// The locale outlives a single test, so it is put back to English.
afterEach(() => setLocale('en'));

test.each([
  ['en', 'hong', ['Hong Kong dollar']],
  ['en', ' KRON', ['Krona', 'Norwegian krone']],
  ['en', 'franken', []],
  ['de-DE', 'franken', ['Schweizer Franken']],
  ['de-DE', 'pro', ['Prozent']],
  // In a sentence it begins with a small letter.
  ['fr-FR', 'franc', ['Franc suisse']],
])('in %s "%s" finds what people there call so', async (locale, text, names) => {
  // Awaited first, because both the search and the names compared read the current locale.
  await setLocale(locale);
  expect(findNumberFormats(text).map(currencyDisplayName)).toEqual(names);
});
