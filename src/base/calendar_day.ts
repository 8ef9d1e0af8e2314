/**
 * The moment that stands for a day without a time: 10:30 UTC, which is the same day from Honolulu to Auckland,
 * so that whoever reads it later, and wherever, finds the day that was meant. In the few zones beyond it is
 * local noon.
 */
export function momentOfDay(day: Date): Date {
  const moment = new Date(0);
  moment.setUTCFullYear(day.getFullYear(), day.getMonth(), day.getDate());
  moment.setUTCHours(10, 30);
  return moment.getDate() === day.getDate() ? moment : atTime(day, 12);
}

/** The same day of the calendar at another time of day. */
export function atTime(day: Date, hours: number, minutes = 0): Date {
  const moment = new Date(day);
  moment.setHours(hours, minutes, 0, 0);
  return moment;
}

/** The same time of day, so many days later. Days are counted on the calendar: some have 23 or 25 hours. */
export function addDays(day: Date, days: number): Date {
  const moment = new Date(day);
  moment.setDate(moment.getDate() + days);
  return moment;
}

/** The same time of day on another day. */
export function onDay(moment: Date, day: Date): Date {
  const moved = new Date(moment);
  moved.setFullYear(day.getFullYear(), day.getMonth(), day.getDate());
  return moved;
}

/** The same time of day, moved by as many days of the calendar as lie between the other two. */
export const movedByDays = (moment: Date, from: Date, to: Date): Date =>
  addDays(moment, Math.round((startOfDay(to) - startOfDay(from)) / 86_400_000));

/** As if all clocks were those of Greenwich: there each day is as long as the others, and has a midnight. */
const startOfDay = (day: Date): number =>
  new Date(0).setUTCFullYear(day.getFullYear(), day.getMonth(), day.getDate());

/** Moved by as much as a clock on the wall shows between the other two, whether or not the clocks changed. */
export function movedAlong(moment: Date, from: Date, to: Date): Date {
  const moved = new Date(moment);
  moved.setMilliseconds(moved.getMilliseconds() + wallClock(to) - wallClock(from));
  return moved;
}

const wallClock = (moment: Date) => moment.getTime() - moment.getTimezoneOffset() * 60_000;

/** "2027-01-08T14:30:00.000": what the clock on the wall shows, in whatever time zone it is read later. */
export const wallClockText = (moment: Date): string => new Date(wallClock(moment)).toISOString().slice(0, -1);

/** Dates cross to the core as whole seconds since 1970. */
export const secondsOf = (moment: Date): bigint => BigInt(Math.floor(moment.getTime() / 1000));
export const dateOfSeconds = (seconds: bigint): Date => new Date(Number(seconds) * 1000);
