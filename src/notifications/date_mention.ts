import { wallClockText } from '~/base/calendar_day.ts';
import { isReminderOption, type ReminderOption } from './reminder_option.ts';

/** A date in the text of a document. */
export interface DateMention {
  readonly date: Date;
  readonly includeTime: boolean;
  readonly reminderOption: ReminderOption;
  /** Undefined without a reminder, and until one has been made. */
  readonly reminderId: string | undefined;
}

/** Reads what a document holds of a date; null for what is none. */
export function readDateMention(mention: unknown): DateMention | null {
  if (typeof mention !== 'object' || mention === null) return null;
  const stored: Readonly<Record<string, unknown>> = { ...mention };
  // Dates with reminders had a type of their own once.
  if (stored.type !== 'date' && stored.type !== 'reminder') return null;
  const date = new Date(typeof stored.date === 'string' ? stored.date : '');
  if (Number.isNaN(date.getTime())) return null;
  const id = typeof stored.reminder_id === 'string' && stored.reminder_id ? stored.reminder_id : undefined;
  const option = typeof stored.reminder_option === 'string' ? stored.reminder_option : undefined;
  const reminderOption = isReminderOption(option) ? option : id ? 'atTimeOfEvent' : 'none';
  return {
    date,
    includeTime: stored.include_time === true,
    reminderOption,
    reminderId: reminderOption === 'none' ? undefined : id,
  };
}

export const storedDateMention = (mention: DateMention) => ({
  type: 'date',
  date: wallClockText(mention.date),
  include_time: mention.includeTime,
  reminder_id: mention.reminderOption === 'none' ? null : (mention.reminderId ?? null),
  reminder_option: mention.reminderOption === 'none' ? null : mention.reminderOption,
});
