import type { ReminderPB } from '~proto/reminder_pb.ts';
import { timeOfReminder } from './reminder.ts';
import type { RemindersState } from './reminders.ts';

const isPast = (reminder: ReminderPB, now: Date) => timeOfReminder(reminder) < now;

/** All whose time has passed, shown or not. */
export const pastReminders = ({ reminders, quietIds }: RemindersState, now: Date): ReminderPB[] =>
  reminders.filter((reminder) => isPast(reminder, now) && !quietIds.has(reminder.id));

/** What has come and waits in the inbox to be read. */
export const unreadReminders = (state: RemindersState, now: Date): ReminderPB[] =>
  pastReminders(state, now).filter(({ isRead }) => !isRead);

/** Those that are to be shown now: whoever shows one acknowledges it, or it shows again. */
export const dueReminders = (state: RemindersState, now: Date): ReminderPB[] =>
  state.isInStep ? pastReminders(state, now).filter(({ isAck }) => !isAck) : [];

/** Those that are still to come, the next one first. */
export const comingReminders = ({ reminders, quietIds }: RemindersState, now: Date): ReminderPB[] =>
  reminders
    .filter((reminder) => !isPast(reminder, now) && !quietIds.has(reminder.id))
    .sort((a, b) => Number(a.scheduledAt - b.scheduledAt));
