/*
 * Tests how `QueryDate` reads texts in many languages while the clock stands at 5 May 2027,
 * 09:30:15. `read` starts a new core for each text, with one language for the device and one for
 * the app. Only `Date` is faked, so real timers still run while the core works.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { TestCore } from '../testing/test_core.ts';

// A Wednesday.
vi.useFakeTimers({ now: new Date(2027, 4, 5, 9, 30, 15), toFake: ['Date'] });
afterEach(() => {
  vi.unstubAllGlobals();
});

async function read(query: string, languageCode = 'en', device = languageCode): Promise<string> {
  // The device's language has to be in place before the core starts. `afterEach` takes the stub
  // away again.
  vi.stubGlobal('navigator', { languages: [device] });
  const core = await TestCore.start();
  await core.send('SetAppearanceSetting', { locale: { languageCode } });
  return (await core.send('QueryDate', { query })).date;
}

// A text without a time keeps that of the clock, 09:30:15, while "yesterday 3pm" gives 15:00:00
// with no seconds left over.
it.each([
  ['today', '2027-05-05T09:30:15'],
  ['Tomorrow', '2027-05-06T09:30:15'],
  ['yesterday 3pm', '2027-05-04T15:00:00'],
  ['day after tomorrow', '2027-05-07T09:30:15'],
  ['day before yesterday', '2027-05-03T09:30:15'],
  ['friday', '2027-05-07T09:30:15'],
  ['next friday', '2027-05-14T09:30:15'],
  ['last monday', '2027-05-03T09:30:15'],
  ['in 3 days', '2027-05-08T09:30:15'],
  ['2 weeks ago', '2027-04-21T09:30:15'],
  ['5 May 2028', '2028-05-05T09:30:15'],
  ['2027-01-02', '2027-01-02T09:30:15'],
  ['2027-01-02 15:00', '2027-01-02T15:00:00'],
])('reads "%s"', async (text, date) => {
  expect(await read(text)).toBe(date);
});

// Strokes follow the region: "5/4" is 4 May in en-US and 5 April in en-GB. Points put the day
// first even in en-US. Korean and Hindi have no reader in `day_readers.ts`, so their words must be
// found without one.
it.each([
  ['en', 'en-US', '5/4/2027', '2027-05-04'],
  ['en', 'en-US', '5/4', '2027-05-04'],
  ['en', 'en-US', '5.4.', '2027-04-05'],
  ['en', 'en-GB', '5/4/2027', '2027-04-05'],
  ['en', 'en-GB', '5/4', '2027-04-05'],
  ['de', 'de', '5.4.2027', '2027-04-05'],
  ['de', 'de', '5.4.', '2027-04-05'],
  ['de', 'de', 'Übermorgen', '2027-05-07'],
  ['de', 'de', 'nächsten Freitag', '2027-05-14'],
  ['de', 'de', 'next friday', '2027-05-14'],
  ['fr', 'fr', '5/4/2027', '2027-04-05'],
  ['fr', 'fr', 'après-demain', '2027-05-07'],
  ['ar', 'ar', '٥/٤/٢٠٢٧', '2027-04-05'],
  ['ar', 'ar', 'الجمعة', '2027-05-07'],
  ['ja', 'ja', '2027/4/5', '2027-04-05'],
  ['ja', 'ja', '明後日', '2027-05-07'],
  ['ko', 'ko', '모레', '2027-05-07'],
  ['hin', 'hi', 'परसों', '2027-05-07'],
])('in an app in %s on a device in %s, "%s" is %s', async (language, device, text, date) => {
  expect(await read(text, language, device)).toBe(`${date}T09:30:15`);
});

// The nearest Monday is 3 May, which is over, and read as on 2 May it is still 3 May, so seven
// days are added: 10 May. "Last monday" gives another day when read again, so it stays. "May 3"
// names its day and stays too.
it.each([
  ['en', 'monday', '2027-05-10'],
  ['en', 'on monday at 3pm', '2027-05-10'],
  ['en', 'wednesday', '2027-05-05'],
  ['en', 'last monday', '2027-05-03'],
  ['en', 'monday last week', '2027-05-03'],
  ['en', 'may 3', '2027-05-03'],
  ['ar', 'الاثنين', '2027-05-10'],
  ['ar', 'الاثنين الماضي', '2027-05-03'],
  ['de', 'Montag', '2027-05-10'],
  ['de', 'letzten Montag', '2027-05-03'],
  ['es', 'lunes', '2027-05-10'],
  ['fr', 'lundi', '2027-05-10'],
  ['fr', 'lundi dernier', '2027-05-03'],
  ['id', 'senin', '2027-05-10'],
  ['id', 'senin lalu', '2027-05-03'],
  ['it', 'lunedì', '2027-05-10'],
  ['it', 'lunedì scorso', '2027-05-03'],
  ['ja', '月曜日', '2027-05-10'],
  ['ja', '前の月曜日', '2027-05-03'],
  ['pt', 'segunda-feira', '2027-05-10'],
  ['ru', 'в понедельник', '2027-05-10'],
  ['ru', 'в прошлый понедельник', '2027-05-03'],
  ['sv', 'måndag', '2027-05-10'],
  ['uk', 'понеділок', '2027-05-10'],
  ['vi', 'thứ hai', '2027-05-10'],
  ['zh-CN', '星期一', '2027-05-10'],
  ['zh-TW', '禮拜一', '2027-05-10'],
])('on a Wednesday in %s, "%s" is %s: a mere weekday is the next one to come', async (locale, text, date) => {
  expect((await read(text, locale)).slice(0, 10)).toBe(date);
});

it('takes a day without a year for the nearest one, or in a cell for that of this year', async () => {
  // From 5 January, the last 24 December is 12 days back and the next one 353 days ahead, so the
  // nearest is in 2026. This clock also holds for the test below.
  vi.setSystemTime(new Date(2027, 0, 5));
  const core = await TestCore.start();
  for (const [query, ...days] of [
    ['Dec 24 at noon', '2026-12-24', '2027-12-24'],
    ['Jan 5', '2027-01-05', '2027-01-05'],
    ['Dec-24', '2026-12-24', '2027-12-24'],
    ['next friday', '2027-01-15', '2027-01-15'],
  ]) {
    for (const inThisYear of [false, true]) {
      const { date } = await core.send('QueryDate', { query: query!, inThisYear });
      // False picks the first day of the row, true the second.
      expect(date.slice(0, 10)).toBe(days[Number(inThisYear)]);
    }
  }
});

it('says when a text is no day, or more than one', async () => {
  const core = await TestCore.start();
  // These fail for different reasons: a day with other words around it, a range, a month without a
  // day, and ten million characters, which are refused for their length before any reader sees
  // them.
  const texts = [
    '',
    'remember the milk',
    '2 points, see you tomorrow',
    'first friday of march',
    'Ben on Tuesday',
    'Monday to Friday',
    'May',
    '1',
    'in 999999999999 days',
    'may '.repeat(2_500_000),
  ];
  for (const query of texts) {
    expect(await core.codeOf(core.send('QueryDate', { query })), query.slice(0, 40)).toBe(
      ErrorCode.InvalidDateTimeFormat,
    );
  }
});
