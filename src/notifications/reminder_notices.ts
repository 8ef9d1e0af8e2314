import type { Alarm, Notice } from '~/platform/notifier.ts';
import { t } from '~/ui_kit/translations/index.ts';
import type { ReminderPB } from '~proto/reminder_pb.ts';
import { timeOfReminder } from './reminder.ts';

/** Stands for several reminders, and leads to their list. */
export const noticeOfSeveral = (count: number): Notice => ({
  tag: 'reminders',
  number: 0,
  title: t('reminderNotification.several', { count }),
  body: t('reminderNotification.severalMessage'),
});

/** Each reminder as the device shows it. Of what people write nothing stands on a locked phone. */
export function alarmsOf(reminders: readonly ReminderPB[]): Map<string, Alarm> {
  const taken = new Set([0]);
  const alarmOf = (reminder: ReminderPB): Alarm => {
    let number = hashOf(reminder.id);
    while (taken.has(number)) number = (number + 1) & largest;
    taken.add(number);
    return {
      tag: reminder.id,
      number,
      title: t('reminderNotification.title'),
      body: t('reminderNotification.message'),
      at: timeOfReminder(reminder),
    };
  };
  return new Map(reminders.map((reminder) => [reminder.id, alarmOf(reminder)]));
}

const largest = 0x7fffffff;

const hashOf = (text: string): number =>
  Array.from(text).reduce((hash, letter) => (Math.imul(hash, 31) + letter.codePointAt(0)!) & largest, 7);
