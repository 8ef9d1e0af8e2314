import { atTime } from '../calendar_day.ts';
import { readNearDay } from './near_day.ts';
import { plainSigns } from './plain_signs.ts';
import { readDay, writesYearFirst } from './read_day.ts';
import { type DayWriting, friendlyFormat } from './write_day.ts';

type ReadDay = (text: string, now: Date, writing: DayWriting) => Date | undefined;

/** The day that a text names, also without its year, which is then this one: "Dec 24", "24.12." and "24-Dec". */
export const readDayOfYear: ReadDay = (text, now, writing) =>
  readDay(text, writing) ??
  withYear(plainSigns(text), now.getFullYear(), writing)
    .map((day) => readDay(day, writing))
    .find((day) => day !== undefined);

/**
 * The same for a field that takes only dates. There "24.12" can't be an amount, and "tomorrow" is read, too, since it
 * can't be meant from another day.
 */
export const readTypedDay: ReadDay = (text, now, writing) =>
  readDayOfYear(text, now, writing) ??
  readDayOfYear(`${text}.`, now, writing) ??
  readNearDay(text, atTime(now, 0), writing.locale);

/** The text with the year added, in each place where the language may have it. Empty when the text names no day. */
function withYear(text: string, year: number, writing: DayWriting): string[] {
  if (!/\d/.test(text)) return [];
  const bare = text.replace(/[.,/-]$/, '');
  if (/\p{L}/u.test(bare)) {
    const parts = friendlyFormat(writing.locale).formatToParts(new Date(year, 0, 1));
    const at = parts.findIndex(({ type }) => type === 'year');
    const own = at === 0 ? [year, parts[1]!.value, text] : [text, parts[at - 1]!.value, year];
    // Spreadsheets write "24-Dec". "Dec-24" is a month there.
    const [, sign = ' '] = /^\d{1,2}([-/])\p{L}/u.exec(bare) ?? [];
    return [`${bare}${sign}${year}`, own.join('')];
  }
  const [, sign, second] = /^\d{1,2}\s?([-/.])\s?(\d{1,2})$/.exec(bare) ?? [];
  // "24.12" is an amount, and "10.30." a time at the end of a sentence.
  if (!sign || (sign === '.' && bare === text)) return [];
  if (writesYearFirst(bare, writing)) return [`${year}${sign}${bare}`];
  return sign === '.' && Number(second) > 12 ? [] : [`${bare}/${year}`];
}
