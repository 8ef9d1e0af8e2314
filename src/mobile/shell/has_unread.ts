import { SettableState } from '~/base/store.ts';

/** Whether a reminder has come that nobody has read. The reminders themselves are loaded once the app is at rest. */
export const hasUnread = new SettableState(false);
