/*
 * Checks that a day typed without its year is read in the order and words of its locale. One test
 * formats days with `Intl` and reads them back, the other holds typed texts with expected results.
 * Both use `read`, whose fixed `now` supplies the year.
 */
import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { DateFormatPB } from '~proto/type_option_pb.ts';
import { dateFormatIn } from './date_format.ts';
import { readTypedDay } from './read_typed_day.ts';

const now = new Date(2027, 6, 3, 15);
const read = (text: string, locale: string) =>
  readTypedDay(text, now, { locale, dateFormat: DateFormatPB.Friendly })?.toDateString();

test('a day without its year is read as each language writes it', () => {
  const languages = readdirSync(join(import.meta.dirname, '../../../assets/translations')).flatMap(
    (file) => /^(.+)\.json$/.exec(file)?.[1] ?? [],
  );
  const wrong: string[] = [];
  for (const locale of [...languages, 'en-GB', 'pt-PT', 'en-CA']) {
    for (const month of ['numeric', 'short', 'long'] as const) {
      // July 8 reveals a swapped order, since 7/8 would turn into August 7. December 31 fits one
      // order only, because there is no month 31.
      for (const day of [new Date(2027, 6, 8), new Date(2027, 11, 31), new Date(2027, 2, 1)]) {
        const text = dateFormatIn(locale, { day: 'numeric', month }).format(day);
        const found = read(text, locale);
        if (found !== day.toDateString()) wrong.push(`${locale}: ${text} ${day.getMonth() + 1} is ${found}`);
      }
    }
  }
  expect(wrong).toEqual([]);
});

// The point that `readTypedDay` appends on its second try makes "24.12" a day, while "10.30" stays
// unread, as 30 is no month.
test.each([
  ['en', 'June 3', 'Thu Jun 03 2027'],
  ['ja-JP', '７月８日', 'Thu Jul 08 2027'],
  ['fa', '۷/۸', 'Thu Jul 08 2027'],
  ['en', 'tomorrow', 'Sun Jul 04 2027'],
  ['de-DE', 'Übermorgen', 'Mon Jul 05 2027'],
  ['de-DE', 'yesterday', 'Fri Jul 02 2027'],
  ['en', '24-Dec', 'Fri Dec 24 2027'],
  ['de-DE', '24-Okt', 'Sun Oct 24 2027'],
  ['en', '24.12', 'Fri Dec 24 2027'],
  ['ar-SA', '٧\u200f/٣', 'Sun Mar 07 2027'],
  // A month, an amount, a time.
  ['en', 'Dec-24', undefined],
  ['en', '12.50', undefined],
  ['en', '10.30', undefined],
  ['en', '7', undefined],
  ['en', 'soon', undefined],
])('where people write as in %s, "%s" is %s', (locale, text, day) => {
  expect(read(text, locale)).toBe(day);
});
