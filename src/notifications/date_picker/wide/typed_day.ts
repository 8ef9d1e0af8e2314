import { splitMoment } from '~/base/writing/read_moment.ts';
import { readTypedDay } from '~/base/writing/read_typed_day.ts';
import type { DayWriting } from '~/base/writing/write_day.ts';
import { send } from '~/bridge/dispatch.ts';
import { type TypedDay, timeOf } from '../chosen_date.ts';
import { readTime } from './read_time.ts';

/** A day, or a day and a time: "May 5, 16:30". */
export function readTyped(text: string, writing: DayWriting): TypedDay | undefined {
  const now = new Date();
  const mereDay = readTypedDay(text, now, writing);
  if (mereDay) return { day: mereDay };
  const moment = splitMoment(text, writing.locale);
  const day = moment && readTypedDay(moment.day, now, writing);
  const time = moment && readTime(moment.clock, writing.locale);
  return day && time && { day, time };
}

/** Asks the core for a day that is described in words: "next friday", "in 3 days". */
export async function readInWords(text: string): Promise<TypedDay | undefined> {
  const named = await send('QueryDate', { query: text, inThisYear: true });
  if (named.kind === 'failure') return undefined;
  const day = new Date(named.value.date);
  return { day, time: named.value.includeTime ? timeOf(day) : undefined };
}
