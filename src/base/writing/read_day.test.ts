/*
 * Tests how the locale is chosen, what a text means there, and whether written days are read back.
 * The table fixes single decisions, such as the order of day and month, years of two digits and
 * second calendars. The last test goes through the locales of all translations instead.
 */
import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { DateFormatPB } from '~proto/type_option_pb.ts';
import { dateFormatIn } from './date_format.ts';
import { readDay } from './read_day.ts';
import { writeDay } from './write_day.ts';
import { findLocale } from './writing_locale.ts';

const { Local, US, ISO, Friendly, DayMonthYear } = DateFormatPB;
/**
 * The names of the translation files are the locales, so a new translation is tested without a
 * change here.
 */
const languages = readdirSync(join(import.meta.dirname, '../../../assets/translations'))
  .filter((file) => file.endsWith('.json'))
  .map((file) => file.slice(0, -'.json'.length));

// The device's first locale of the chosen language wins: en-AU before en-GB. Yet zh-TW doesn't
// replace zh-CN.
test.each([
  [['en-GB'], 'en', 'en-GB'],
  [['de', 'en-AU', 'en-GB'], 'en', 'en-AU'],
  [['es-MX', 'en'], 'es-VE', 'es-MX'],
  [['C', 'hi-IN'], 'hin', 'hi-IN'],
  [['zh-TW'], 'zh-CN', 'zh-CN'],
  [['da-DK'], 'en', 'en'],
  [['da-DK'], undefined, 'da-DK'],
])('on a device that speaks %j, %s is written as in %s', (device, language, locale) => {
  expect(findLocale(language, device)).toBe(locale);
});

// Locale, text, expected day and date format, which is `Friendly` when left out. In "12.25.2027"
// 25 can't be a month, so it is the day; "10.20.30" has only two digits for the year and is
// refused.
test.each<[string, string, string | undefined, DateFormatPB?]>([
  ['en', '5/4/2027', '2027-05-04'],
  ['en-GB', '5/4/2027', '2027-04-05'],
  ['en-CA', '5/4/2027', '2027-05-04'],
  ['de-DE', '5.4.2027', '2027-04-05'],
  ['en', '5.4.2027', '2027-04-05'],
  ['fr-CA', '5/4/2027', '2027-04-05'],
  ['ar-SA', '٥/٤/٢٠٢٧', '2027-04-05'],
  ['ja-JP', '5/4/2027', '2027-05-04'],
  ['ja-JP', '2027/5/4', '2027-05-04'],
  ['sv-SE', '5/4 2027', '2027-04-05'],
  ['en', '25/12/2027', '2027-12-25'],
  ['en-GB', '12/25/2027', '2027-12-25'],
  ['en-GB', '5/4/2027', '2027-05-04', Local],
  ['en', '5/4/2027', '2027-04-05', DayMonthYear],
  ['pt-BR', '5 de abril de 2027', '2027-04-05'],
  ['de-DE', '5 April 2027', '2027-04-05'],
  ['en', '3/4/26', '2026-03-04'],
  ['de-DE', '4.3.51', '1951-03-04'],
  ['de-DE', '4. März 26', '2026-03-04'],
  ['en', '8-Aug-26', '2026-08-08'],
  ['en', '31/Dec/2026', '2026-12-31'],
  ['de-DE', '8-Okt-26', '2026-10-08'],
  ['en', '8-Aug', undefined],
  ['ko-KR', '26. 3. 4.', '2026-03-04'],
  ['ja-JP', '26/3/4', '2026-03-04'],
  ['en-CA', '26-3-4', '2026-03-04'],
  ['en-CA', '3/4/26', '2026-03-04'],
  ['sv-SE', '4/3 26', '2026-03-04'],
  ['ja-JP', '4/3/26', '2026-03-04', DayMonthYear],
  ['en', '12.25.2027', '2027-12-25'],
  ['en', '10.20.30', undefined],
  ['en', 'May 26', undefined],
  ['en', '3/4/2', undefined],
  // Some languages have a second calendar.
  ['th-TH', '12/5/2570', '2027-05-12'],
  ['th-TH', '๑๒/๕/๒๕๗๐', '2027-05-12'],
  ['th-TH', '12/5/70', '2027-05-12'],
  ['th-TH', '12/5/27', '2027-05-12'],
  ['th-TH', '12 พ.ค. 2570', '2027-05-12'],
  ['th-TH', '29 กุมภาพันธ์ พ.ศ. 2571', '2028-02-29'],
  ['th-TH', '12 May 2570', '2027-05-12'],
  ['fa', '1405/10/12', '2027-01-02'],
  ['fa', '۱۲ دی ۱۴۰۵', '2027-01-02'],
  ['fa', '۱۴۰۳/۱۲/۳۰', '2025-03-20'],
  ['fa', '۱۴۰۴/۱۲/۳۰', undefined],
  ['fa', '2027/1/2', '2027-01-02'],
  ['ar-SA', '12/5/1448', '2026-10-23'],
  ['ar-SA', '١٢/٥/١٤٤٨ هـ', '2026-10-23'],
  ['ar-SA', '29 مايو 1453', '1453-05-29'],
  ['en', '12/5/1448', '1448-12-05'],
])('where people write as in %s, "%s" is %s', (locale, text, day, dateFormat = Friendly) => {
  const date = readDay(text, { locale, dateFormat });
  // Swedish dates look like 2027-05-04 and keep the local day, which `toISOString` could shift. An
  // unread text stays undefined.
  expect(date && dateFormatIn('sv', {}).format(date)).toBe(day);
});

test('a day is read as it was written, in each language and format', () => {
  for (const locale of [...languages, 'en-GB', 'pt-PT']) {
    for (let month = 0; month < 12; month++) {
      // Month and day add up to 13: they are never equal, and both could be a month, so swapping
      // them would show.
      const day = new Date(2027, month, 12 - month);
      const written = [
        dateFormatIn(locale).format(day),
        ...[US, ISO, Friendly].map((dateFormat) => writeDay(day, { locale, dateFormat })),
      ];
      for (const text of written) {
        // Read with `Friendly`, whichever format wrote the text. Both dates are local midnight,
        // and the message names the failing locale and text.
        expect(readDay(text, { locale, dateFormat: Friendly }), `${locale}: ${text}`).toEqual(day);
      }
    }
  }
});
