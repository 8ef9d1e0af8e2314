import { DateFormatPB } from '~proto/type_option_pb.ts';
import { bareDay } from './bare_day.ts';
import { dateFormatIn } from './date_format.ts';
import { type Day, readOtherMonth, westernDay, westernYear } from './other_calendars.ts';
import { plainSigns } from './plain_signs.ts';
import { type DayWriting, friendlyFormat } from './write_day.ts';

/** The beginning of the day that a text names which holds nothing else, in numbers or with the name of its month. */
export function readDay(text: string, writing: DayWriting): Date | undefined {
  const plain = plainSigns(text);
  if (plain.length > longestDay || !/\d/.test(plain)) return undefined;
  const parts = readParts(plain, writing) ?? readParts(bareDay(plain, writing.locale), writing);
  if (!parts) return undefined;
  const [anyYear, month, day] = parts;
  const year = westernYear(anyYear, writing.locale);
  const date = new Date(year, month - 1, day);
  // Year 99 would be taken for 1999, and 31 April for 1 May.
  const isMeant = date.getFullYear() === year && date.getMonth() === month - 1 && date.getDate() === day;
  return isMeant ? date : undefined;
}

/** No day takes more words, and a book would take long to be read as one. */
const longestDay = 80;

function readParts(text: string, writing: DayWriting): Day | undefined {
  const { locale } = writing;
  const inNumbers = readNumbers(text, writing);
  if (inNumbers) return westernDay(inNumbers, locale);
  return readNamed(text, locale) ?? readFriendly(text, locale) ?? readOtherMonth(text, locale);
}

const between = String.raw`\s?[-/.]\s?`;
const yearFirst = new RegExp(`^(\\d{4}|\\d{2})${between}(\\d{1,2})${between}(\\d{1,2})\\.?$`);
// Swedes leave a blank before the year.
const yearLast = new RegExp(`^(\\d{1,2})${between}(\\d{1,2})(?:${between}|\\s)(\\d{4}|\\d{2})$`);

function readNumbers(text: string, writing: DayWriting): Day | undefined {
  const [, startYear, month, day] = yearFirst.exec(text) ?? [];
  if (startYear && (startYear.length === 4 || writesYearFirst(text, writing))) {
    return [fullYear(startYear, writing.locale), Number(month), Number(day)];
  }
  const toYear = yearLast.exec(text);
  if (!toYear) return undefined;
  const [first, second] = toYear.slice(1).map(Number) as Day;
  const year = fullYear(toYear[3]!, writing.locale);
  // With points the day comes first, unless the second number is too large for a month. Americans write "12.25.2027",
  // but "10.20.30" is no date.
  if (text.includes('.') && second > 12 && toYear[3]!.length === 2) return undefined;
  const isDayFirst = second <= 12 && (first > 12 || text.includes('.') || writesDayFirst(writing));
  return isDayFirst ? [year, second, first] : [year, first, second];
}

/** With two digits it is one of 1951 to 2050, but a Thai "70" is 2570, which is 2027. */
const fullYear = (year: string, locale: string) =>
  Number(year.length > 2 ? year : `${Number(year) <= 50 ? 20 : /^th\b/.test(locale) ? 25 : 19}${year}`);

/** Whether "26-5-4" is 4 May 2026: that is so where dates begin with the year and have the same sign behind it. */
export function writesYearFirst(text: string, { dateFormat, locale }: DayWriting): boolean {
  if (dateFormat === DateFormatPB.Local || dateFormat === DateFormatPB.DayMonthYear) return false;
  const [year, sign] = dateFormatIn(locale).formatToParts();
  return year?.type === 'year' && /\D/.exec(text)![0] === sign?.value.trim();
}

/** Whether 5/4/2027 is 5 April. */
export function writesDayFirst({ dateFormat, locale }: DayWriting): boolean {
  if (dateFormat === DateFormatPB.Local) return false;
  if (dateFormat === DateFormatPB.DayMonthYear) return true;
  const orderIn = (format: Intl.DateTimeFormat) => format.formatToParts().map(({ type }) => type);
  const inNumbers = orderIn(dateFormatIn(locale));
  // Swedes begin with the year, but when it comes last, the day comes before the month, as in words.
  const isYearFirst = inNumbers.indexOf('year') < inNumbers.indexOf('month');
  const order = isYearFirst ? orderIn(friendlyFormat(locale)) : inNumbers;
  return order.indexOf('day') < order.indexOf('month');
}

/**
 * "31. Dez. 2026", "31 December 2026", "Dec 31, 2026" or, as spreadsheets have it, "31-Dec-26", in the language's own
 * words or in English ones.
 */
function readNamed(written: string, locale: string): Day | undefined {
  const text = written.replace(/^(\d{1,2})([-/])(\p{L}[\p{L}\p{M}]*\.?)\2(?=\d+$)/u, '$1 $3 ');
  const yearFirst = /^(\d{4})\.?\s+(\p{L}[\p{L}\p{M}]*)\.?\s+(\d{1,2})\.?$/u.exec(text);
  const monthThen = yearFirst && monthNamed(yearFirst[2]!, locale);
  if (monthThen) return [Number(yearFirst[1]), monthThen, Number(yearFirst[3])];
  const named = /^(?:(\d{1,2})\.?\s+)?(\p{L}[\p{L}\p{M}]*)\.?\s+(?:(\d{1,2})\s*,?\s+)?(\d{4}|\d{2})$/u.exec(
    text,
  );
  const month = named && monthNamed(named[2]!, locale);
  return month ? [fullYear(named[4]!, locale), month, Number(named[1] ?? named[3])] : undefined;
}

/** The day that the language writes just like this: "2027年5月4日", "4 de maio de 2027". */
function readFriendly(text: string, locale: string): Day | undefined {
  const numbers = text.match(/\d+/g)?.map(Number) ?? [];
  const year = numbers.find((number) => number > 999);
  if (!year || numbers.length > 3) return undefined;
  for (const length of monthLengths) {
    const format = friendlyFormat(locale, length);
    for (const [index, name] of monthNames(locale, length).entries()) {
      if (!text.includes(name)) continue;
      const day = numbers.find(
        (number) => number < 32 && format.format(new Date(year, index, number)) === text,
      );
      if (day) return [year, index + 1, day];
    }
  }
  return undefined;
}

const monthLengths = ['short', 'long'] as const;

/** The month whose name, or the beginning of it, this is. */
function monthNamed(name: string, locale: string): number | undefined {
  const wanted = name.toLowerCase();
  for (const names of [locale, 'en'].flatMap((each) =>
    monthLengths.map((length) => monthNames(each, length)),
  )) {
    const month = names.findIndex((each) => [wanted, wanted.replace(basqueOf, '')].includes(plainName(each)));
    if (month >= 0) return month + 1;
  }
  return undefined;
}

/** Catalans have it within the month's name: "d’abril". */
const plainName = (month: string) =>
  month
    .toLowerCase()
    .replace(/^d(?:e |['’])/, '')
    .replace('.', '');
const basqueOf = /ren$/;

const knownNames = new Map<string, string[]>();

/** As they stand in a date: some languages call a month otherwise when it stands alone. */
function monthNames(locale: string, length: 'short' | 'long'): string[] {
  const key = `${locale} ${length}`;
  let names = knownNames.get(key);
  if (!names) {
    const format = friendlyFormat(locale, length);
    const nameOf = (month: number) =>
      format.formatToParts(new Date(2001, month, 15)).find(({ type }) => type === 'month')!.value;
    names = Array.from({ length: 12 }, (_, month) => nameOf(month));
    knownNames.set(key, names);
  }
  return names;
}
