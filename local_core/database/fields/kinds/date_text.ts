import { momentOfDay } from '~/base/calendar_day.ts';
import { plainClock, splitMoment } from '~/base/writing/read_moment.ts';
import { readDayOfYear } from '~/base/writing/read_typed_day.ts';
import { type TimeWriting, withEnglishHalf, writeTime } from '~/base/writing/time_of_day.ts';
import { type DayWriting, writeDay } from '~/base/writing/write_day.ts';
import { splitZone } from './written_zone.ts';

/** How a field writes its dates. */
export type DateWriting = DayWriting & TimeWriting;

/** All times are whole seconds since 1970, and all texts are in the time zone of the device. */
export const dateOf = (time: number) => new Date(time * 1000);
export const timeOf = (date: Date) => Math.floor(date.getTime() / 1000);

const firstTime = timeOf(new Date('0001-01-02T00:00:00Z'));
const lastTime = timeOf(new Date('9999-12-30T00:00:00Z'));
/** Whether the time lies in a year that people can write. */
export const isTime = (time: number) => time >= firstTime && time <= lastTime;

export const dateText = (time: number, writing: DateWriting): string => writeDay(dateOf(time), writing);

export const timeText = (time: number, writing: DateWriting): string => writeTime(dateOf(time), writing);

/** The same day at the time that a text names, in either way of writing. Undefined when it names none. */
export function atTimeOfDay(time: number, text: string, locale: string): number | undefined {
  const [, hours, minutes, half] =
    /^(\d{1,2}):(\d{2})\s*([ap]m)?$/i.exec(withEnglishHalf(plainClock(text), locale)) ?? [];
  let hour = Number(hours);
  if (half && hour <= 12) hour = (hour % 12) + (half.toLowerCase() === 'pm' ? 12 : 0);
  // Not a number compares false, too.
  if (!(hour < 24 && Number(minutes) < 60)) return undefined;
  const date = dateOf(time);
  date.setHours(hour, Number(minutes), 0, 0);
  return timeOf(date);
}

/** No date is longer, and long texts would take long to be read as one. */
const longestText = 80;

/** The time that a text stands for which holds nothing but a date, in any way of writing. */
export function readDateText(
  text: string,
  writing: DateWriting,
  readDay = readDayOfYear,
): { time: number; hasTime: boolean } | undefined {
  const bare = text.trim();
  if (bare.length > longestText) return undefined;
  const now = new Date();
  const mereDay = readDay(bare, now, writing);
  if (mereDay) return { time: timeOf(momentOfDay(mereDay)), hasTime: false };
  const zone = splitZone(bare);
  const { day = '', clock = '' } = splitMoment(zone?.local ?? bare, writing.locale) ?? {};
  const date = readDay(day, now, writing);
  const time = date && atTimeOfDay(timeOf(date), clock, writing.locale);
  if (time === undefined) return undefined;
  if (!zone) return { time, hasTime: true };
  // Midnight in Greenwich stands for the day: in America it would be the evening before.
  if (zone.ahead === 0 && /^0?0:00$/.test(clock)) return { time: timeOf(momentOfDay(date!)), hasTime: false };
  return { time: timeThere(dateOf(time), zone.ahead), hasTime: true };
}

/** The moment at which clocks in a time zone `ahead` minutes ahead of UTC show the same as `shown` does here. */
function timeThere(shown: Date, ahead: number): number {
  const moment = new Date(0);
  moment.setUTCFullYear(shown.getFullYear(), shown.getMonth(), shown.getDate());
  moment.setUTCHours(shown.getHours(), shown.getMinutes() - ahead);
  return timeOf(moment);
}
