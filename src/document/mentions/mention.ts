import { type Attributes, attributeOf } from '~/editor/core/attributes.ts';
import { isReminderOption, type ReminderOption } from '~/notifications/reminder_option.ts';

export type PageMention = { readonly type: 'page'; readonly pageId: string };

export type DateMention = {
  readonly type: 'date';
  readonly date: Date;
  readonly includeTime: boolean;
  /** Absent without a reminder. */
  readonly reminderId?: string | undefined;
  readonly reminderOption: ReminderOption;
};

export type Mention = PageMention | DateMention;

/** The text attribute that makes a letter a mention. */
export const mentionKey = 'mention';

/** Reads what a document holds under the attribute; null for what is no mention, or one from a newer app. */
export function readMention(stored: unknown): Mention | null {
  if (typeof stored !== 'object' || stored === null) return null;
  const member = (key: string) => attributeOf(stored as Attributes, key);
  const textOf = (key: string) => {
    const value = member(key);
    return typeof value === 'string' ? value : '';
  };
  const type = member('type');
  if (type === 'page') return { type, pageId: textOf('page_id') };
  // Dates with reminders had a type of their own once.
  if (type !== 'date' && type !== 'reminder') return null;
  const date = new Date(textOf('date'));
  if (Number.isNaN(date.getTime())) return null;
  const option = textOf('reminder_option');
  return {
    type: 'date',
    date,
    includeTime: member('include_time') === true,
    reminderId: textOf('reminder_id') || undefined,
    reminderOption: isReminderOption(option) ? option : 'none',
  };
}

export function storedMention(mention: Mention): Attributes {
  if (mention.type === 'page') return { type: 'page', page_id: mention.pageId };
  const { date, includeTime, reminderId, reminderOption } = mention;
  return {
    type: 'date',
    date: localIsoText(date),
    include_time: includeTime,
    reminder_id: reminderId ?? null,
    reminder_option: reminderOption === 'none' ? null : reminderOption,
  };
}

/** "2027-01-08T14:30:00.000": what the clock on the wall shows, in whatever time zone it is read later. */
function localIsoText(date: Date): string {
  const wallClock = new Date(date);
  wallClock.setMinutes(date.getMinutes() - date.getTimezoneOffset());
  return wallClock.toISOString().slice(0, -1);
}
