import { atTime } from '../calendar_day.ts';
import { readNearDay } from './near_day.ts';
import { plainDigits } from './plain_digits.ts';
import { readDay, writesYearFirst } from './read_day.ts';
import { type DayWriting, friendlyFormat } from './write_day.ts';

/** A day as people type it where only a day can be meant: also without its year, which is then this one, or "tomorrow". */
export function readTypedDay(text: string, now: Date, writing: DayWriting): Date | undefined {
  return (
    readDay(text, writing) ??
    withYear(plainDigits(text).trim(), now.getFullYear(), writing)
      .map((day) => readDay(day, writing))
      .find((day) => day !== undefined) ??
    readNearDay(text, atTime(now, 0), writing.locale)
  );
}

/** The text with the year where the language may have it. */
function withYear(text: string, year: number, writing: DayWriting): string[] {
  const bare = text.replace(/[.,/-]$/, '');
  if (/\p{L}/u.test(bare)) {
    const parts = friendlyFormat(writing.locale).formatToParts(new Date(year, 0, 1));
    const at = parts.findIndex(({ type }) => type === 'year');
    const own = at === 0 ? [year, parts[1]!.value, text] : [text, parts[at - 1]!.value, year];
    return [`${bare} ${year}`, own.join('')];
  }
  const [sign] = /\D/.exec(bare) ?? [];
  return [sign && writesYearFirst(bare, writing) ? `${year}${sign}${bare}` : `${bare}/${year}`];
}
