/*
 * Checks the calendar's date arithmetic with fixed days: which weeks a month shows, how far the
 * months reach, how taps build a range and how long weekday names get. Days go in and come out as
 * ISO-like text, so that expectations can be read at a glance.
 */
import { afterEach, expect, test } from 'vitest';
import { setLocale, supportedLocales } from '../translations/index.ts';
import { daysShownIn, extendRange, monthOf, monthsAround, weekdayNames } from './calendar_month.ts';

// The last test switches the locale, which also bears on the weekday that weeks begin with.
afterEach(() => setLocale('en'));

/**
 * Without a zone, a date with a time is read as local time; a bare date would be read as UTC and
 * could fall on the day before.
 */
const day = (text: string) => new Date(`${text}T00:00`);
/**
 * Swedish writes dates as 2026-09-18, in local time.
 */
const text = (date: Date | undefined) => date?.toLocaleDateString('sv');

// February 2026 begins on a Sunday and has 28 days, so it fills exactly 4 weeks. August begins on
// a Saturday: 6 days before it and its own 31 make 37, which round up to 42, or 6 weeks.
test.each([
  { month: '2026-09-18', first: '2026-08-30', last: '2026-10-03', weeks: 5 },
  { month: '2026-02-01', first: '2026-02-01', last: '2026-02-28', weeks: 4 },
  { month: '2026-08-01', first: '2026-07-26', last: '2026-09-05', weeks: 6 },
  { month: '1955-05-14', first: '1955-05-01', last: '1955-06-04', weeks: 5 },
])('$month is shown from $first to $last', ({ month, first, last, weeks }) => {
  const days = daysShownIn(monthOf(day(month)));
  expect([text(days[0]), text(days.at(-1)), days.length / 7]).toEqual([first, last, weeks]);
});

test('a calendar reaches as far as the days that it shows', () => {
  // January 2100 is month 130 * 12 = 1560.
  const usual = { first: 0, last: monthOf(day('2100-01-01')) };
  expect(monthsAround(day('2026-09-18'), undefined)).toEqual(usual);
  const birthday = day('1955-05-14');
  // May 1955 lies before the count begins: -15 * 12 + 4 = -176.
  expect(monthsAround(birthday, day('2026-09-18'))).toEqual({ ...usual, first: monthOf(birthday) });
});

test('two taps make a range, in either order, and a third begins anew', () => {
  const one = extendRange({}, day('2026-09-18'));
  const two = extendRange(one, day('2026-09-03'));
  expect([text(two.start), text(two.end)]).toEqual(['2026-09-03', '2026-09-18']);
  // The range has its end by now, so this day replaces both, though it lies between them.
  const three = extendRange(two, day('2026-09-05'));
  expect([text(three.start), three.end]).toEqual(['2026-09-05', undefined]);
});

test.each(supportedLocales)('the names of the weekdays fit narrow columns in %s', async (locale) => {
  await setLocale(locale);
  const week = daysShownIn(monthOf(day('2026-09-18'))).slice(0, 7);
  // Seven characters is also the limit above which `weekdayNames` turns to the narrow names.
  expect(weekdayNames(week, true).filter((name) => name.length > 7)).toEqual([]);
});
