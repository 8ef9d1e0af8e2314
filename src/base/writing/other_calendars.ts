import { dateFormatIn } from './date_format.ts';

export type Day = [year: number, month: number, day: number];

/** Thai dates have the usual months, but count the years from 543 BC. Nobody means a day 400 years ahead. */
export const westernYear = (year: number, locale: string): number =>
  /^th\b/.test(locale) && year >= 2400 ? year - 543 : year;

/** The calendars that some languages have beside the one that the app writes, with months and years of their own. */
const calendars: Readonly<Record<string, string>> = { fa: 'persian', ar: 'islamic-umalqura' };
/** Whether a year is one of such a calendar: nobody there writes a date of the Middle Ages in numbers. */
const isOwnYear = (year: number) => year >= 1300 && year < 1500;

const calendarOf = (locale: string) => calendars[locale.split('-')[0]!];

/** Converts a date in numbers from such a calendar to the western one. Undefined when there is no such day. */
export function westernDay(day: Day, locale: string): Day | undefined {
  const calendar = calendarOf(locale);
  return calendar && isOwnYear(day[0]) ? findDay(day, calendar) : day;
}

/** "17 تیر 1406": the day whose month has a name of such a calendar. */
export function readOtherMonth(text: string, locale: string): Day | undefined {
  const calendar = calendarOf(locale);
  const [first, second, ...more] = text.match(/\d+/g)?.map(Number) ?? [];
  if (!calendar || first === undefined || second === undefined || more.length > 0) return undefined;
  const [year, day] = first > second ? [first, second] : [second, first];
  if (!isOwnYear(year)) return undefined;
  const name = text.replace(/[\d\s،,]+/g, ' ').trim();
  const format = dateFormatIn(locale, { calendar, month: 'long' });
  for (let month = 1; month <= 12; month++) {
    const found = findDay([year, month, 1], calendar)!;
    if (format.format(dateOf(found)) === name) return findDay([year, month, day], calendar);
  }
  return undefined;
}

const dateOf = ([year, month, day]: Day) => new Date(year, month - 1, day, 12);
/** To compare days of one calendar. */
const inOrder = ([year, month, day]: Day) => (year * 100 + month) * 100 + day;

/** `Intl` only converts western dates to other calendars. So the day is found by halving the range in which it lies. */
function findDay(wanted: Day, calendar: string): Day | undefined {
  const format = dateFormatIn('en', { calendar, year: 'numeric', month: 'numeric', day: 'numeric' });
  const numberOf = (date: Date) => {
    const parts = format.formatToParts(date);
    const part = (name: string) => Number(parts.find(({ type }) => type === name)!.value);
    return inOrder([part('year'), part('month'), part('day')]);
  };
  // All years from 1300 to 1500 of these calendars lie in this range, in days from 1882 on.
  let [from, to] = [0, 90_000];
  const dayAt = (days: number) => dateOf([1882, 1, 1 + days]);
  while (from < to) {
    const middle = Math.floor((from + to) / 2);
    if (numberOf(dayAt(middle)) < inOrder(wanted)) from = middle + 1;
    else to = middle;
  }
  const found = dayAt(from);
  return numberOf(found) === inOrder(wanted)
    ? [found.getFullYear(), found.getMonth() + 1, found.getDate()]
    : undefined;
}
