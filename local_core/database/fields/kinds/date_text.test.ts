/*
 * Checks that dates are written in the way of a field and a language, and that texts from people
 * and programs are read back as the same moment. Most cases are tables of a text and the seconds
 * it must give, or undefined where the text holds something besides a date. Expected moments are
 * built in the time zone of the device, as the reading does, except where the text names a zone of
 * its own. The last two tests try the formats of `Intl` for every translated language, and a text
 * too long to be a date.
 */
import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { momentOfDay } from '~/base/calendar_day.ts';
import { DateFormatPB, TimeFormatPB } from '~proto/type_option_pb.ts';
import { type DateWriting, dateText, readDateText, timeText } from './date_text.ts';

const { Local, US, ISO, Friendly, DayMonthYear } = DateFormatPB;
const { TwelveHour, TwentyFourHour } = TimeFormatPB;
/**
 * The language matters for reading, too: it decides which names of months are known and whether
 * "5/4" begins with the day.
 */
const writing = (dateFormat: DateFormatPB, timeFormat = TwelveHour, locale = 'en'): DateWriting => ({
  dateFormat,
  timeFormat,
  locale,
});
/**
 * Months count from zero, as in `Date`: 2027, 4, 4 is the 4th of May.
 */
const secondsOf = (...parts: [number, number, number, number?, number?]) =>
  new Date(...parts).getTime() / 1000;
/**
 * A date without a time is expected at the moment that `momentOfDay` gives, which is also what
 * `readDateText` uses for a mere day.
 */
const secondsOfDay = (...parts: [number, number, number]) => momentOfDay(new Date(...parts)).getTime() / 1000;

// Five past midnight shows the odd hour of the twelve-hour clock: "12:05 AM" must become hour 0,
// as 12 % 12 + 0, and not 12. The 4th of May could also be read as the 5th of April, so a mix-up
// of day and month shows.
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
  // It must be read with the same writing: "5/4/2027" and "4/5/2027" are the same day here, each
  // in its own format.
  expect(readDateText(`${date} ${time}`, way)).toEqual({ time: moment, hasTime: true });
});

// A number above 12 settles what is the day, as in "31/12/2027", though this writing puts the
// month first. Days, months and hours that don't exist give nothing instead of rolling over into
// the next ones. The repeated "May" makes a text of more than 80 characters, which is given up
// before it is read.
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

// Here the zone in the text counts and not that of the device, so the results are compared in UTC.
// "23:30" at +02:00 is 21:30, and "04:00" at -0530 is 09:30.
it.each([
  ['2027-05-01T10:00:00Z', '10:00'],
  ['2027-05-01T10:00Z', '10:00'],
  ['2027-05-01T23:30:00.000+02:00', '21:30'],
  ['2027-05-01 10:00:00 UTC', '10:00'],
  ['May 1, 2027 10:00 AM (GMT+2)', '08:00'],
  ['Sat, 01 May 2027 04:00:00 -0530', '09:30'],
  ['Sat May 01 2027 10:00:00 GMT+0200 (Central European Summer Time)', '08:00'],
])('reads "%s" as programs write it: %s UTC', (text, clock) => {
  const time = Date.parse(`2027-05-01T${clock}:00Z`) / 1000;
  expect(readDateText(text, writing(Local))).toEqual({ time, hasTime: true });
});

it('reads midnight in Greenwich as the day, and no range as a zone', () => {
  const day = { time: secondsOfDay(2027, 4, 1), hasTime: false };
  expect(readDateText('2027-05-01T00:00:00.000Z', writing(Local))).toEqual(day);
  // "-11:00" looks like a zone behind UTC, but here it is the end of a range, so the whole text is
  // refused.
  expect(readDateText('2027-05-01 10:00-11:00', writing(Local))).toBeUndefined();
});

const at = (hours: number, minutes = 0) => secondsOf(2027, 3, 5, hours, minutes);
const fifth = secondsOfDay(2027, 3, 5);
const inThisYear = secondsOfDay(new Date().getFullYear(), 3, 5);

// The language settles what "5/4" means, and which words may stand around a date: weekdays,
// articles, "at", "Uhr". Any other word makes the text more than a date, as in "with Ana". A lone
// number is no time either: "8am" is read, but the "8" in "5 April 2027, 8" is not.
it.each<[string, string, number | undefined]>([
  ['en', 'April 5th, 2027', fifth],
  ['en', 'Monday, April 5, 2027', fifth],
  ['en', 'Mon 5 April 2027', fifth],
  ['en', 'the 5th of April 2027', fifth],
  ['en', '5 April 2027, Monday', fifth],
  ['en', 'April 5, 2027 at 4:30 PM', at(16, 30)],
  ['en', 'Mon, Apr 5th 2027, 4:30pm', at(16, 30)],
  ['en', 'Apr 5, 2027 at 4 PM', at(16)],
  ['en', '8am, 5 April 2027', at(8)],
  ['en', '5 April 2027, 8', undefined],
  ['en', '2027-04-05 16:30:00', at(16, 30)],
  ['en', '2027-04-05T16:30', at(16, 30)],
  ['en', '16:30, April 5, 2027', at(16, 30)],
  ['en-GB', '5/4/2027 @ 16.30', at(16, 30)],
  ['de-DE', 'Montag, 5. April 2027', fifth],
  ['de-DE', 'Mo., 5.4.2027', fifth],
  ['de-DE', 'Mo 05.04.27', fifth],
  ['de-DE', '5. April 2027, 16:30 Uhr', at(16, 30)],
  ['de-DE', 'am 5. April 2027 um 16 Uhr', at(16)],
  ['de-DE', '5.4.2027 16.30 Uhr', at(16, 30)],
  ['fr-FR', '1er avril 2027', secondsOfDay(2027, 3, 1)],
  ['fr-FR', 'le lundi 5 avril 2027', fifth],
  ['fr-FR', '5 avril 2027 à 16h05', at(16, 5)],
  ['fr-CA', '5 avril 2027, 16 h 05', at(16, 5)],
  ['es-VE', 'lunes 5 de abril del 2027', fifth],
  ['es-VE', '1º de abril de 2027', secondsOfDay(2027, 3, 1)],
  ['es-VE', 'lunes, 5 de abril de 2027 a las 4:30 p. m.', at(16, 30)],
  ['it-IT', 'lunedì 5 aprile 2027 alle ore 16:30', at(16, 30)],
  ['it-IT', '1º aprile 2027', secondsOfDay(2027, 3, 1)],
  ['pt-BR', 'segunda, 5 de abril de 2027 às 16h30', at(16, 30)],
  ['ca-ES', "dilluns, 5 d'abril de 2027", fifth],
  ['sv-SE', 'måndag den 5:e april 2027 kl. 16.30', at(16, 30)],
  ['pl-PL', 'poniedziałek, 5 kwietnia 2027, godz. 16:30', at(16, 30)],
  ['ru-RU', '5-го апреля 2027 г. в 16:30', at(16, 30)],
  ['hu-HU', '2027. április 5-én, hétfőn', undefined],
  ['hu-HU', '2027. április 5-én', fifth],
  ['tr-TR', '5 Nisan 2027 Pazartesi saat 16:30', at(16, 30)],
  ['vi-VN', 'ngày 5 tháng 4 năm 2027', fifth],
  ['vi-VN', '16h30 ngày 5 tháng 4 năm 2027', at(16, 30)],
  ['ja-JP', '2027年4月5日(月)', fifth],
  ['ja-JP', '2027年4月5日 16時30分', at(16, 30)],
  ['ja-JP', '2027年4月5日16:30', at(16, 30)],
  ['ja-JP', '2027年4月5日（月）午後4時', at(16)],
  ['ja-JP', '２０２７／４／５ １６：３０', at(16, 30)],
  ['zh-CN', '2027年4月5日 星期一 晚上7点30分', at(19, 30)],
  ['zh-CN', '2027年4月5日星期一下午4点30分', at(16, 30)],
  ['ko-KR', '2027년 4월 5일 (월) 16시 30분', at(16, 30)],
  ['ko-KR', '2027년 4월 5일 오후 4시 30분', at(16, 30)],
  ['th-TH', 'วันจันทร์ที่ 5 เมษายน 2027 เวลา 16:30 น.', at(16, 30)],
  ['ar-SA', 'الاثنين، ٥ أبريل ٢٠٢٧', fifth],
  // A date without a year is in this year.
  ['en', 'April 5th', inThisYear],
  ['en', '5-Apr', inThisYear],
  ['en-GB', '5/4', inThisYear],
  ['de-DE', 'Mo 5.4.', inThisYear],
  ['ja-JP', '4月5日(月)', inThisYear],
  // These hold something else, too, or not enough.
  ['en', 'Monday, April 5, 2027 with Ana', undefined],
  ['en', 'Flight 5 April 2027', undefined],
  ['en', 'April', undefined],
  ['en', 'Apr-27', undefined],
  ['en', 'Monday 16:30', undefined],
  ['en', '16:30', undefined],
  ['en', '5 April 2027 25:30', undefined],
  ['de-DE', '5. April 2027 in Ulm', undefined],
  ['fr-FR', '16h05', undefined],
  ['en', '192.168.10.27', undefined],
  ['en', '10:20 30.40', undefined],
])('where people write as in %s, "%s" is what it says', (locale, text, time) => {
  expect(readDateText(text, writing(Friendly, TwelveHour, locale))?.time).toBe(time);
});

it('reads what the programs of each language write, with the weekday and the time', () => {
  const translations = join(import.meta.dirname, '../../../../assets/translations');
  // The languages come from the names of the translation files, so a new translation is tested
  // without a change here. Files of another kind add nothing to the list.
  const languages = readdirSync(translations).flatMap((file) => /^(.+)\.json$/.exec(file)?.[1] ?? []);
  const styles: Intl.DateTimeFormatOptions[] = [
    { dateStyle: 'full', timeStyle: 'short' },
    { dateStyle: 'long', timeStyle: 'medium' },
    { dateStyle: 'medium', timeStyle: 'short' },
  ];
  // These are tried besides the usual calendar. Their years have other numbers: 2027 is 2570 in
  // the Buddhist one.
  const further = { 'th-TH': 'buddhist', fa: 'persian', 'ar-SA': 'islamic-umalqura' };
  const calendars = [...languages.map((locale) => [locale, 'gregory']), ...Object.entries(further)];
  for (const [locale = '', calendar] of calendars) {
    for (const style of styles) {
      // From the month follow the day and the hour: 0 gives the 1st of January at 8:05, 4 the 9th
      // of May at 12:05, and 11 the 23rd of December at 19:05. So morning, noon and evening all
      // occur, and days that could be months as well as days that couldn't.
      for (const month of [0, 2, 4, 7, 11]) {
        const moment = new Date(2027, month, 2 * month + 1, 8 + month, 5);
        const text = new Intl.DateTimeFormat(locale, { calendar, ...style }).format(moment);
        const read = readDateText(text, writing(Friendly, TwelveHour, locale));
        // An unread text stays undefined and fails with the language and the text in the message,
        // which would otherwise be hard to find among so many rounds.
        expect(read && new Date(read.time * 1000), `${locale}: ${text}`).toEqual(moment);
      }
    }
  }
});

// Trimming takes away only the blanks in front, since the "!" holds those behind. What is left is
// far beyond the longest text, so no pattern has to run over it.
it('gives up on a long text at once', () => {
  const blanks = ' '.repeat(200_000);
  expect(readDateText(`${blanks}4 May 2027${blanks}!`, writing(Local))).toBeUndefined();
});
