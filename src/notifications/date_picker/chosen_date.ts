import { atTime, momentOfDay, movedAlong } from '~/base/calendar_day.ts';
import type { DayRange } from '~/ui_kit/pickers/calendar_month.ts';
import type { TimeOfDay } from '~/ui_kit/pickers/time_wheel.tsx';

/** A day or a range of days, each with a time or as a mere day. */
export interface ChosenDate {
  readonly start?: Date | undefined;
  readonly end?: Date | undefined;
  readonly includeTime: boolean;
  readonly isRange: boolean;
}

/** What a choice changes; the rest stays. */
export type DateChange = Partial<ChosenDate>;

export const timeOf = (moment: Date): TimeOfDay => ({
  hours: moment.getHours(),
  minutes: moment.getMinutes(),
});

/** Another day keeps its time; the first one gets the present. */
const onDay = ({ includeTime }: ChosenDate, day: Date, former = new Date()): Date =>
  includeTime ? atTime(day, former.getHours(), former.getMinutes()) : momentOfDay(day);

export const chooseDay = (date: ChosenDate, day: Date): DateChange => ({
  start: onDay(date, day, date.start),
});

/**
 * A range with a new start and end. Until its end is chosen, it is a single day, whose end time may then be before the
 * start: in that case it gets the start's time.
 */
export function chooseRange(date: ChosenDate, { start, end = start }: DayRange): DateChange {
  if (!start || !end) return {};
  const range = {
    start: onDay(date, start, date.start),
    end: onDay(date, end, date.end ?? date.start),
  };
  return isBackwards({ ...date, ...range, isRange: true }) ? { ...range, end: range.start } : range;
}

export function chooseTime(
  date: ChosenDate,
  end: 'start' | 'end',
  { hours, minutes }: TimeOfDay,
): DateChange {
  const day = date[end];
  return day ? { [end]: atTime(day, hours, minutes) } : {};
}

/**
 * A mere day gets the time that it had in `former`, or the present one; one that loses its time is the same day
 * everywhere from then on.
 */
export function switchTime(
  { start, end }: ChosenDate,
  includeTime: boolean,
  former?: Pick<ChosenDate, 'start' | 'end'>,
): DateChange {
  const changed = (moment: Date | undefined, time: Date | undefined) =>
    moment && onDay({ includeTime, isRange: false }, moment, time);
  return { includeTime, start: changed(start, former?.start), end: changed(end, former?.end) };
}

/** Gives a range another start. The end moves along when it would come first, and while nobody has chosen it. */
export function moveStart(date: ChosenDate, start: Date, hasChosenEnd: boolean): DateChange {
  if (!date.start || !date.end || (hasChosenEnd && !isBackwards({ ...date, start }))) return { start };
  const end = movedAlong(date.end, date.start, start);
  return { start, end: date.includeTime ? end : momentOfDay(end) };
}

/** A day as people type it, perhaps with its time. */
export interface TypedDay {
  readonly day: Date;
  readonly time?: TimeOfDay | undefined;
}

/**
 * Sets the start or the end to what was typed. When that has a time, the other one gets a time, too: the one it had in
 * `former`, or the present one.
 */
export function chooseTyped(
  date: ChosenDate,
  end: 'start' | 'end',
  { day, time }: TypedDay,
  {
    former,
    hasChosenEnd = true,
  }: { former?: Pick<ChosenDate, 'start' | 'end'>; hasChosenEnd?: boolean } = {},
): DateChange {
  const timed = time && !date.includeTime ? switchTime(date, true, former) : {};
  const moment = time
    ? atTime(day, time.hours, time.minutes)
    : chooseDay({ ...date, start: date[end] ?? date.start }, day).start!;
  if (end === 'start') return { ...timed, ...moveStart({ ...date, ...timed }, moment, hasChosenEnd) };
  // An end alone is a range of one day.
  return { ...timed, ...(!date.start && { start: moment }), end: moment };
}

/** An end can't come before its start. */
export const isBackwards = ({ start, end, isRange }: ChosenDate): boolean =>
  isRange && start !== undefined && end !== undefined && end < start;
