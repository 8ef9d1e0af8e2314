import { expect, it } from 'vitest';
import { momentOfDay } from '~/base/calendar_day.ts';
import { DateFormatPB, TimeFormatPB } from '~proto/type_option_pb.ts';
import { type DateWriting, dateText, readDateText, timeText } from './date_text.ts';

const { Local, US, ISO, Friendly, DayMonthYear } = DateFormatPB;
const { TwelveHour, TwentyFourHour } = TimeFormatPB;
const writing = (dateFormat: DateFormatPB, timeFormat = TwelveHour, locale = 'en'): DateWriting => ({
  dateFormat,
  timeFormat,
  locale,
});
const secondsOf = (...parts: [number, number, number, number?, number?]) =>
  new Date(...parts).getTime() / 1000;
const secondsOfDay = (...parts: [number, number, number]) => momentOfDay(new Date(...parts)).getTime() / 1000;

it.each<[DateWriting, string, string]>([
  [writing(Local), '5/4/2027', '12:05 AM'],
  [writing(US, TwentyFourHour), '2027/5/4', '00:05'],
  [writing(ISO), '2027-5-4', '12:05 AM'],
  [writing(Friendly), 'May 4, 2027', '12:05 AM'],
  [writing(Friendly, TwentyFourHour, 'de'), '4. Mai 2027', '00:05'],
  [writing(Friendly, TwentyFourHour, 'ja-JP'), '2027年5月4日', '00:05'],
  [writing(Friendly, TwentyFourHour, 'pt-PT'), '4 de maio de 2027', '00:05'],
  [writing(DayMonthYear), '4/5/2027', '12:05 AM'],
  [writing(Friendly, TwelveHour, 'es-ES'), '4 may 2027', '12:05 a. m.'],
  [writing(Friendly, TwelveHour, 'hu-HU'), '2027. máj. 4.', 'de. 12:05'],
  [writing(Friendly, TwelveHour, 'ja-JP'), '2027年5月4日', '午前12:05'],
  [writing(US, TwelveHour, 'fr-CA'), '2027/5/4', '12:05 a.m.'],
])('writes dates, and reads what it has written', (way, date, time) => {
  const moment = secondsOf(2027, 4, 4, 0, 5);
  expect([dateText(moment, way), timeText(moment, way)]).toEqual([date, time]);
  expect(readDateText(`${date} ${time}`, way)).toEqual({ time: moment, hasTime: true });
});

it.each<[string, number | undefined]>([
  ['2027-05-04', secondsOfDay(2027, 4, 4)],
  ['4 May 2027 3:05 pm', secondsOf(2027, 4, 4, 15, 5)],
  ['4. September 2027', secondsOfDay(2027, 8, 4)],
  ['Sep 4 2027 15:05', secondsOf(2027, 8, 4, 15, 5)],
  ['31/12/2027', secondsOfDay(2027, 11, 31)],
  ['4.5.2027', secondsOfDay(2027, 4, 4)],
  ['31 April 2027', undefined],
  ['2027-13-01', undefined],
  ['May 2027', undefined],
  ['5/4/2027 25:00', undefined],
  ['12.5', undefined],
  [`${'May '.repeat(100)}4, 2027`, undefined],
])('reads "%s"', (text, time) => {
  expect(readDateText(text, writing(Local))?.time).toBe(time);
});

it('gives up on a long text at once', () => {
  const blanks = ' '.repeat(200_000);
  expect(readDateText(`${blanks}4 May 2027${blanks}!`, writing(Local))).toBeUndefined();
});
