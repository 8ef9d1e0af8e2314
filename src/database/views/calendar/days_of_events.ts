import type { CalendarEvent, Events } from '../../core/events/event_list.ts';

/** The events of a calendar by their days, each day's in the order of their times with whole days first, and those without a date. */
export interface DaysOfEvents {
  readonly on: (day: Date) => readonly CalendarEvent[];
  readonly withoutDate: readonly CalendarEvent[];
  /** When the first one is; undefined when none has a date. */
  readonly first: Date | undefined;
}

const keyOf = (day: Date): number => (day.getFullYear() * 12 + day.getMonth()) * 31 + day.getDate();
const byTime = (a: CalendarEvent, b: CalendarEvent): number =>
  Number(a.hasTime) - Number(b.hasTime) || (a.hasTime ? a.date!.getTime() - b.date!.getTime() : 0);
const none: readonly CalendarEvent[] = [];

export function daysOfEvents(events: Events): DaysOfEvents {
  const days = new Map<number, CalendarEvent[]>();
  const withoutDate: CalendarEvent[] = [];
  let first: Date | undefined;
  for (const event of events.values()) {
    const { date } = event;
    if (!date) {
      withoutDate.push(event);
      continue;
    }
    if (!first || date < first) first = date;
    const key = keyOf(date);
    const others = days.get(key);
    if (others) others.push(event);
    else days.set(key, [event]);
  }
  for (const day of days.values()) day.sort(byTime);
  return { on: (day) => days.get(keyOf(day)) ?? none, withoutDate, first };
}
