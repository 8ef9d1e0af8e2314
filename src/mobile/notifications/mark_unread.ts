import { services } from '~/base/services.ts';
import { unreadReminders } from '~/notifications/due_reminders.ts';
import { remindersKey } from '~/notifications/reminders.ts';
import { hasUnread } from '../shell/has_unread.ts';

/** Has the home's bell tell of reminders that have come, as long as these are followed. */
export function markUnread(): void {
  const reminders = services.get(remindersKey);
  const look = () => {
    hasUnread.state = unreadReminders(reminders.state, new Date()).length > 0;
  };
  reminders.subscribe(look);
  look();
}
