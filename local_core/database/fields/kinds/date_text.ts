import { momentOfDay } from '~/base/calendar_day.ts';
import { DateFormatPB, TimeFormatPB } from '~proto/type_option_pb.ts';

/** How a field writes its dates. */
export interface DateWriting {
  dateFormat: DateFormatPB;
  timeFormat: TimeFormatPB;
  /** For the names of months; undefined is the device's own. */
  language: string | undefined;
}

/** All times are whole seconds since 1970, and all texts are in the time zone of the device. */
export const dateOf = (time: number) => new Date(time * 1000);
export const timeOf = (date: Date) => Math.floor(date.getTime() / 1000);

const firstTime = timeOf(new Date('0001-01-02T00:00:00Z'));
const lastTime = timeOf(new Date('9999-12-30T00:00:00Z'));
/** Whether the time lies in a year that people can write. */
export const isTime = (time: number) => time >= firstTime && time <= lastTime;

export function dateText(time: number, { dateFormat, language }: DateWriting): string {
  const date = dateOf(time);
  const [day, month, year] = [date.getDate(), date.getMonth() + 1, date.getFullYear()];
  switch (dateFormat) {
    case DateFormatPB.US:
      return `${year}/${month}/${day}`;
    case DateFormatPB.ISO:
      return `${year}-${month}-${day}`;
    case DateFormatPB.Friendly:
      return friendlyFormat(language).format(date);
    case DateFormatPB.DayMonthYear:
      return `${day}/${month}/${year}`;
    default:
      return `${month}/${day}/${year}`;
  }
}

/** What `Intl` would otherwise count by other calendars in some languages, and write in their digits. */
const byOneCalendar = { calendar: 'gregory', numberingSystem: 'latn' } as const;

const friendlyFormats = new Map<string | undefined, Intl.DateTimeFormat>();

/** As the language writes a day with its month: "Dec 31, 2026", "31. Dez. 2026", "2026年12月31日". */
function friendlyFormat(language: string | undefined): Intl.DateTimeFormat {
  let format = friendlyFormats.get(language);
  if (!format) {
    format = new Intl.DateTimeFormat(language, {
      ...byOneCalendar,
      day: 'numeric',
      month: 'short',
      year: 'numeric',
    });
    friendlyFormats.set(language, format);
  }
  return format;
}

export function timeText(time: number, { timeFormat }: DateWriting): string {
  const date = dateOf(time);
  const [hour, minute] = [date.getHours(), twoDigits(date.getMinutes())];
  if (timeFormat === TimeFormatPB.TwentyFourHour) return `${twoDigits(hour)}:${minute}`;
  return `${twoDigits(hour % 12 || 12)}:${minute} ${hour < 12 ? 'AM' : 'PM'}`;
}

const twoDigits = (number: number) => String(number).padStart(2, '0');

/** The same day at the time that a text names, in either way of writing. Undefined when it names none. */
export function atTimeOfDay(time: number, text: string): number | undefined {
  const [, hours, minutes, half] = /^\s*(\d{1,2}):(\d{2})\s*(?:([ap]m)\s*)?$/i.exec(text) ?? [];
  let hour = Number(hours);
  if (half && hour <= 12) hour = (hour % 12) + (half.toLowerCase() === 'pm' ? 12 : 0);
  // Not a number compares false, too.
  if (!(hour < 24 && Number(minutes) < 60)) return undefined;
  const date = dateOf(time);
  date.setHours(hour, Number(minutes), 0, 0);
  return timeOf(date);
}

/** No date is longer, and long texts would take long to be read as one. */
const longestText = 60;

/** The time that a text stands for which holds nothing but a date, in any way of writing. */
export function readDateText(
  text: string,
  writing: DateWriting,
): { time: number; hasTime: boolean } | undefined {
  const bare = text.trim();
  if (bare.length > longestText) return undefined;
  const [, dayText, clock] = /^(.+?)(?:\s+(\d{1,2}:\d{2}(?:\s*[ap]m)?))?$/i.exec(bare) ?? [];
  const parts = dayText && readDay(dayText, writing);
  if (!parts) return undefined;
  const [year, month, day] = parts;
  const date = new Date(year, month - 1, day);
  // Year 99 would be taken for 1999, and 31 April for 1 May.
  if (date.getFullYear() !== year || date.getMonth() !== month - 1 || date.getDate() !== day)
    return undefined;
  const time = clock ? atTimeOfDay(timeOf(date), clock) : timeOf(momentOfDay(date));
  return time === undefined ? undefined : { time, hasTime: clock !== undefined };
}

type Day = [year: number, month: number, day: number];

function readDay(text: string, { dateFormat, language }: DateWriting): Day | undefined {
  const yearFirst = /^(\d{4})[-/.](\d{1,2})[-/.](\d{1,2})$/.exec(text);
  if (yearFirst) return yearFirst.slice(1).map(Number) as Day;

  const yearLast = /^(\d{1,2})([-/.])(\d{1,2})[-/.](\d{4})$/.exec(text);
  if (yearLast) {
    const [first, second, year] = [yearLast[1], yearLast[3], yearLast[4]].map(Number) as Day;
    // Where points stand between them, the day comes first.
    const dayFirst = dateFormat === DateFormatPB.DayMonthYear || yearLast[2] === '.' || first > 12;
    return dayFirst && second <= 12 ? [year, second, first] : [year, first, second];
  }

  const named = /^(?:(\d{1,2})\.?\s+)?(\p{L}[\p{L}\p{M}]*)\.?\s+(?:(\d{1,2})\s*,?\s+)?(\d{4})$/u.exec(text);
  const month = named && monthNamed(named[2]!, language);
  return month ? [Number(named[4]), month, Number(named[1] ?? named[3])] : readFriendly(text, language);
}

/** The day that the language writes just like this: "2027年5月4日". */
function readFriendly(text: string, language: string | undefined): Day | undefined {
  const numbers = text.match(/\d+/g)?.map(Number) ?? [];
  const year = numbers.find((number) => number > 999);
  if (!year || numbers.length > 3) return undefined;
  const { format } = friendlyFormat(language);
  for (const [index, name] of monthNames(language).entries()) {
    if (!text.includes(name)) continue;
    const day = numbers.find((number) => number < 32 && format(new Date(year, index, number)) === text);
    if (day) return [year, index + 1, day];
  }
  return undefined;
}

/** The month whose name, or the beginning of it, this is. */
function monthNamed(name: string, language: string | undefined): number | undefined {
  const wanted = name.toLowerCase();
  const known = [language, 'en'].flatMap((each) => [monthNames(each), monthNames(each, 'long')]);
  for (const names of known) {
    const month = names.findIndex((each) => each.toLowerCase().replace('.', '') === wanted);
    if (month >= 0) return month + 1;
  }
  return undefined;
}

const knownNames = new Map<string, string[]>();

/** As they stand in a date: some languages call a month otherwise when it stands alone. */
function monthNames(language: string | undefined, month: 'short' | 'long' = 'short'): string[] {
  const key = `${language} ${month}`;
  let names = knownNames.get(key);
  if (!names) {
    const format = new Intl.DateTimeFormat(language, {
      ...byOneCalendar,
      day: 'numeric',
      month,
      year: 'numeric',
    });
    names = Array.from(
      { length: 12 },
      (_, index) =>
        format.formatToParts(new Date(2001, index, 15)).find(({ type }) => type === 'month')!.value,
    );
    knownNames.set(key, names);
  }
  return names;
}
