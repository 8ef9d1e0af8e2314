import type { ParsedResult } from 'chrono-node';
import { casual, GB } from 'chrono-node/en';
import { addDays, atTime, onDay, wallClockText } from '~/base/calendar_day.ts';
import { readNearDay } from '~/base/writing/near_day.ts';
import { readDay, writesDayFirst } from '~/base/writing/read_day.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { DateFormatPB } from '~proto/type_option_pb.ts';
import { refuse } from '../engine/refusal.ts';
import type { DayReader } from './day_readers.ts';

/** Nobody describes a day at more length, and a whole book would keep the core busy for a minute. */
const longestText = 200;

/** How the person writes and speaks. */
interface Speaker {
  readonly locale: string;
  readonly readOwn?: DayReader | undefined;
  /** Whether a day without a year is in the present one. Else it is the nearest such day. */
  readonly inThisYear?: boolean;
}

/** Without a time in the text, the date has the present one. */
interface FoundDate {
  readonly date: Date;
  readonly includeTime: boolean;
  readonly lacksYear?: boolean;
}

/** Reads a text that is only a date, as local date and time. The person's own language comes before English. */
export function readDate(query: string, now: Date, speaker: Speaker) {
  const text = query.trim();
  const found = text.length <= longestText ? findDate(text, now, speaker) : undefined;
  if (!found) return refuse(ErrorCode.InvalidDateTimeFormat, 'No date was found in this text.');
  const date = speaker.inThisYear && found.lacksYear ? inYearOf(now, found.date) : found.date;
  return { date: wallClockText(date).replace(/\.\d+$/, ''), includeTime: found.includeTime };
}

/** The same day in the year of `now`. 29 February stays in its year when this one has none. */
function inYearOf(now: Date, date: Date): Date {
  const moved = new Date(date);
  moved.setFullYear(now.getFullYear());
  return moved.getDate() === date.getDate() ? moved : date;
}

function findDate(text: string, now: Date, { locale, readOwn }: Speaker): FoundDate | undefined {
  const writing = { locale, dateFormat: DateFormatPB.Friendly };
  const written = readDay(text, writing);
  const day = written ? onDay(now, written) : readNearDay(text, now, locale);
  if (day) return { date: day, includeTime: false };
  // As in dates with a year, the day comes first where points stand. The readers know only strokes there.
  const words = text.replace(/^(\d{1,2})\.\s?(\d{1,2})\.$/, '$1/$2');
  const english = words !== text || writesDayFirst(writing) ? GB : casual;
  const readEnglish: DayReader = (text, now) => english.parse(text, now);
  return (
    (readOwn && readWhole(words, now, readOwn)) ??
    readWhole(words, now, readEnglish) ??
    // It knows "the day after tomorrow" with its article only.
    readWhole(`the ${words}`, now, readEnglish)
  );
}

/** "Tomorrow" in "see you tomorrow" is no answer, nor is the beginning of "Monday to Friday", nor a mere month. */
function readWhole(text: string, now: Date, read: DayReader): FoundDate | undefined {
  const [found, ...more] = read(text, now);
  if (!found || found.text.length < text.length || more.length > 0 || found.end) return undefined;
  if (!namesDay(found)) return undefined;
  const date = isPastWeekday(found, now, read) ? addDays(found.start.date(), 7) : found.start.date();
  if (Number.isNaN(date.getTime())) return undefined;
  const includeTime = found.start.isCertain('hour');
  if (!includeTime) date.setHours(now.getHours(), now.getMinutes(), now.getSeconds());
  const lacksYear = found.start.isCertain('month') && !found.start.isCertain('year');
  return { date, includeTime, lacksYear };
}

/** An hour alone is none: "12:30" in "lunch @12:30". */
const namesDay = ({ start }: ParsedResult): boolean =>
  (['day', 'weekday'] as const).some((part) => start.isCertain(part));

/**
 * Whether a mere "Friday" was read as one that is over: readers take the nearest, and people mean the next one to come.
 * Read again as on the day before it, "Friday" is the same day, but "last Friday" isn't.
 */
function isPastWeekday({ text, start }: ParsedResult, now: Date, read: DayReader): boolean {
  const date = start.date();
  if (!start.isCertain('weekday') || start.isCertain('day') || date >= atTime(now, 0)) return false;
  return read(text, addDays(date, -1))[0]?.start.date().toDateString() === date.toDateString();
}
