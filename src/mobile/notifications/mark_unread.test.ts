/*
 * Follows the bell's mark through three steps on a workspace in memory.
 */
import { create } from '@bufbuild/protobuf';
import { expect, test } from 'vitest';
import { services } from '~/base/services.ts';
import { remindersKey } from '~/notifications/reminders.ts';
import { WorkspaceInMemory } from '~/workspace/testing/workspace_in_memory.ts';
import { ReminderPBSchema } from '~proto/reminder_pb.ts';
import { hasUnread } from '../shell/has_unread.ts';
import { markUnread } from './mark_unread.ts';

// `markUnread` subscribes before anything is added, so each later mark comes from a change in the
// store.
test('the home’s bell has a mark from when a reminder is due until it is read', async () => {
  await WorkspaceInMemory.start();
  const reminders = services.get(remindersKey);
  markUnread();
  const marks: boolean[] = [];
  const add = (id: string, minutes: number) => {
    // Whole seconds: -1 gives a time one minute ago, 60 an hour ahead.
    const scheduledAt = BigInt(Math.floor(Date.now() / 1000) + minutes * 60);
    return reminders.add(create(ReminderPBSchema, { id, scheduledAt }), async () => ({
      kind: 'success',
      value: undefined,
    }));
  };
  // The order matters, since each step builds on the state the last one left.
  for (const act of [() => add('coming', 60), () => add('due', -1), () => reminders.markAllRead()]) {
    await act();
    marks.push(hasUnread.state);
  }
  expect(marks).toEqual([false, true, false]);
});
