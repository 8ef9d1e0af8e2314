/*
 * Writes one day with the date format of each supported locale and expects the reader to return
 * that same day, whatever the order of its numbers.
 */
import { afterEach, expect, test } from 'vitest';
import { dateFormat, setLocale, supportedLocales } from '~/ui_kit/translations/index.ts';
import { readNumericDate } from './read_numeric_date.ts';

afterEach(() => setLocale('en'));

test.each(supportedLocales)('reads a day as people write it in %s', async (locale) => {
  await setLocale(locale);
  const written = dateFormat({}).format(new Date('2087-04-30T12:00'));
  expect(readNumericDate(written, dateFormat({}))?.toDateString()).toBe('Wed Apr 30 2087');
});
