import { DateFormatPB } from '~proto/type_option_pb.ts';
import { noCents, plainNumberSigns, plainSigns } from './plain_signs.ts';
import { writesYearFirst } from './read_day.ts';
import { readDayOfYear } from './read_typed_day.ts';
import type { DayWriting } from './write_day.ts';

/*
 * "3/4/2026" or "1.250" can mean two things. People write a whole column in one way, so "13/4/2026" or "12,50" in
 * another cell tells which is meant. These functions learn that from the clear texts of a column, and return a function
 * that rewrites the others unambiguously. Where no text decides, or two contradict each other, all stay as they are and
 * are read by the rules of the locale.
 */
export type Clarify = (text: string) => string;
const asItStands: Clarify = (text) => text;

/** "3/4/2026" becomes "2026-4-3" in a column with "13/4/2026", and so does a mere "3/4" with this year. */
export function clarifyDays(texts: readonly string[], writing: DayWriting): Clarify {
  const { DayMonthYear, Local } = DateFormatPB;
  const now = new Date();
  const readAs = (text: string, dateFormat: DateFormatPB) =>
    readDayOfYear(text, now, { ...writing, dateFormat });
  const orders = new Set<DateFormatPB>();
  for (const [date, first, second] of texts
    .filter(isShort)
    .flatMap(endsOfRange)
    .flatMap((end) => [...end.matchAll(datesIn(end))])) {
    if (isYearFirst(date, writing)) continue;
    const day = readAs(date, DayMonthYear);
    const isClear =
      day && Number(first) !== Number(second) && day.getTime() === readAs(date, Local)?.getTime();
    if (isClear) orders.add(Number(second) > 12 ? Local : DayMonthYear);
  }
  const [order] = orders;
  if (order === undefined || orders.size > 1) return asItStands;
  const write = (date: string) => {
    const day = isYearFirst(date, writing) ? undefined : readAs(date, order);
    return day ? `${day.getFullYear()}-${day.getMonth() + 1}-${day.getDate()}` : date;
  };
  const clarify = (end: string) => end.replace(datesIn(end), write);
  return (text) => (isShort(text) ? endsOfRange(text).map(clarify).join(arrow) : text);
}

/** A book is no date, and may hold many. */
const isShort = (text: string) => text.length < 200;

const arrow = '→';
const endsOfRange = (text: string) => plainSigns(text).split(arrow);

const between = String.raw`\s?[-/.]\s?`;
const dayAndMonth = String.raw`(\d{1,2})${between}(\d{1,2})`;
const andNoMore = String.raw`(?![\d:]|[-/.]\d)`;
const withYear = new RegExp(
  String.raw`(?<![\d.,/-])${dayAndMonth}(?:${between}|\s)(?:\d{4}|\d{2})${andNoMore}`,
  'g',
);
/** A day without a year counts only at the beginning of a text: elsewhere "10.30" is a time. */
const withoutYear = new RegExp(String.raw`(?<=^\s*(?:\p{L}+[.,،]?\s+)?)${dayAndMonth}\.?${andNoMore}`, 'gu');

/** Finds the dates in numbers with the year behind, wherever they stand in a text, or else the day with which it begins. */
const datesIn = (text: string) => (text.search(withYear) < 0 ? withoutYear : withYear);

/** "26-5-4", where people write so. */
const isYearFirst = (date: string, writing: DayWriting): boolean =>
  /^\d+\D+\d+\D+\d{2}$/.test(date) && writesYearFirst(date, writing);

/** "1.250" becomes "1250" in a column with "12,50", and "1,250" has decimals there. */
export function clarifyNumbers(texts: readonly string[], locale: string): Clarify {
  const plain = (text: string) => plainNumberSigns(text, locale);
  const signs = new Set(texts.flatMap((text) => decimalSign(plain(text)) ?? []));
  const [decimals] = signs;
  if (decimals === undefined || signs.size > 1) return asItStands;
  // The Arabic sign begins decimals wherever it stands.
  return (text) =>
    plain(text).replace(doubtful, (_, whole, sign, rest) => whole + (sign === decimals ? '٫' : '') + rest);
}

/** Three digits behind the only sign: thousands, or decimals. */
const doubtful = /(?<![\d.,'’]\s?)([1-9]\d{0,2})([.,])(\d{3})(?!\s?[\d.,'’])/;

/** The sign that stands before the decimals of the number in a text, as far as the number itself tells. */
function decimalSign(text: string): string | undefined {
  const [, beforeCents] = noCents.exec(text) ?? [];
  if (beforeCents) return beforeCents;
  const [, number] = /^\D*(\d(?:[\d.,'’\s]*\d)?)\D*$/.exec(text) ?? [];
  if (!number || doubtful.test(number)) return undefined;
  const signs = number.replace(/\d/g, '');
  const last = signs.at(-1);
  if (last !== '.' && last !== ',') return undefined;
  if (signs.indexOf(last) === signs.length - 1) return last;
  // What stands more than once, stands between thousands.
  const isInThousands = /^\d{1,3}(?:(?:\.\d{3})+|(?:,\d{2,3})*,\d{3})$/.test(number);
  return isInThousands ? (last === '.' ? ',' : '.') : undefined;
}
