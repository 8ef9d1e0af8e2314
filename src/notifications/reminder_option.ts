import { addDays, atTime, movedAlong, movedByDays } from '~/base/calendar_day.ts';

/** When a reminder comes: so many minutes before a date's time, or at nine in the morning so many days before. */
const rules = {
  none: {},
  atTimeOfEvent: { minutes: 0 },
  fiveMinsBefore: { minutes: 5 },
  tenMinsBefore: { minutes: 10 },
  fifteenMinsBefore: { minutes: 15 },
  thirtyMinsBefore: { minutes: 30 },
  oneHourBefore: { minutes: 60 },
  twoHoursBefore: { minutes: 120 },
  onDayOfEvent: { days: 0 },
  oneDayBefore: { days: 1 },
  twoDaysBefore: { days: 2 },
  oneWeekBefore: { days: 7 },
  /** A time that none of the others gives. */
  custom: {},
} satisfies Record<string, { minutes?: number; days?: number }>;

export type ReminderOption = keyof typeof rules;

const all = Object.keys(rules) as ReminderOption[];
const ruleOf = (option: ReminderOption): { minutes?: number; days?: number } => rules[option];

export const isReminderOption = (text: string | undefined): text is ReminderOption =>
  text !== undefined && Object.hasOwn(rules, text);

/** Whether the option means a morning, and not a time that counts from the date's own. */
export const isInTheMorning = (option: ReminderOption): boolean => ruleOf(option).days !== undefined;

/** What a reminder counts from. */
export interface RemindedDate {
  readonly moment: Date;
  /** Otherwise the moment only stands for its day. */
  readonly includeTime: boolean;
}

/** When a reminder with this option comes. One at a custom time says itself when. */
export function getNotificationDateTime(option: ReminderOption, { moment }: RemindedDate): Date {
  const { minutes = 0, days } = ruleOf(option);
  return days === undefined
    ? new Date(moment.getTime() - minutes * 60_000)
    : atTime(addDays(moment, -days), 9);
}

/** The option that leads from the date to the reminder's time. */
export function inferReminderOption(date: RemindedDate, reminder: Date): ReminderOption {
  const leadsThere = (option: ReminderOption) =>
    getNotificationDateTime(option, date).getTime() === reminder.getTime();
  // The moment that stands for a day is no time to count from.
  const isPossible = (option: ReminderOption) =>
    isInTheMorning(option) || (date.includeTime && ruleOf(option).minutes !== undefined);
  return all.find((option) => isPossible(option) && leadsThere(option)) ?? 'custom';
}

/** What can be chosen for a date with or without a time, in order. */
export const offeredReminderOptions = (chosen: ReminderOption, includeTime: boolean): ReminderOption[] =>
  all.filter((option) => {
    if (option === 'none') return true;
    if (option === 'custom') return chosen === 'custom';
    return includeTime ? option !== 'onDayOfEvent' : isInTheMorning(option);
  });

/** The option that takes its place when the date has got a time, or has lost it. */
export function fittingReminderOption(option: ReminderOption, includeTime: boolean): ReminderOption {
  if (offeredReminderOptions(option, includeTime).includes(option)) return option;
  return includeTime ? 'atTimeOfEvent' : 'onDayOfEvent';
}

/** A reminder at a custom time keeps its distance when its date moves; from a mere day, it keeps its time of day. */
export function moveCustomReminder(reminder: Date, from: RemindedDate, to: RemindedDate): Date {
  const move = from.includeTime && to.includeTime ? movedAlong : movedByDays;
  return move(reminder, from.moment, to.moment);
}
