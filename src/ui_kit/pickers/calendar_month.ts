import { weekStart } from '~/base/week_start.ts';
import { currentWriting, dateFormat } from '../translations/index.ts';

/** Months are counted from January 1970. */
export const monthOf = (day: Date): number => (day.getFullYear() - 1970) * 12 + day.getMonth();

/** A calendar goes from January 1970 to January 2100, and further where one of these days lies beyond. */
export function monthsAround(...days: readonly (Date | undefined)[]): { first: number; last: number } {
  const months = days.flatMap((day) => (day ? monthOf(day) : []));
  return { first: Math.min(0, ...months), last: Math.max(130 * 12, ...months) };
}

export const firstDayOf = (month: number): Date => new Date(1970, month, 1);

/** The days of the weeks that hold the month. Weeks begin so many days after a Sunday. */
export function daysShownIn(month: number, firstWeekday: number = weekStart(currentWriting())): Date[] {
  const lead = (firstDayOf(month).getDay() - firstWeekday + 7) % 7;
  const length = new Date(1970, month + 1, 0).getDate();
  const count = Math.ceil((lead + length) / 7) * 7;
  return Array.from({ length: count }, (_, index) => new Date(1970, month, index + 1 - lead));
}

/** The names above the days of a week. Arabic and Persian know no short ones: in narrow columns their letters stand for them. */
export function weekdayNames(week: readonly Date[], isNarrow: boolean): string[] {
  const write = (weekday: 'short' | 'narrow') => week.map((day) => dateFormat({ weekday }).format(day));
  const names = write('short');
  return isNarrow && names.some((name) => name.length > 7) ? write('narrow') : names;
}

export const isSameDay = (a: Date | undefined, b: Date | undefined): boolean =>
  a !== undefined && b !== undefined && a.toDateString() === b.toDateString();

const startOf = (day: Date) => new Date(day.getFullYear(), day.getMonth(), day.getDate()).getTime();

export const compareDays = (a: Date, b: Date): number => startOf(a) - startOf(b);

export interface DayRange {
  readonly start?: Date | undefined;
  readonly end?: Date | undefined;
}

/** The first tap begins a range, the second ends it, whichever day comes first. */
export function extendRange({ start, end }: DayRange, day: Date): DayRange {
  if (!start || end) return { start: day };
  return compareDays(day, start) < 0 ? { start: day, end: start } : { start, end: day };
}
