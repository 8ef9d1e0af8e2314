/*
 * Runs the reminders service against a workspace in memory, and checks that its list stays right
 * through queued changes, a refusal and removals. Each test starts a fresh workspace before it
 * asks for the service, and adds its reminders through the same queue that it then examines.
 */
import { create } from '@bufbuild/protobuf';
import { expect, test } from 'vitest';
import { services } from '~/base/services.ts';
import { send } from '~/bridge/dispatch.ts';
import { WorkspaceInMemory } from '~/workspace/testing/workspace_in_memory.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { ReminderPBSchema } from '~proto/reminder_pb.ts';
import { comingReminders, pastReminders } from './due_reminders.ts';
import { remindersKey } from './reminders.ts';

const now = new Date();
/**
 * BigInt throws on a fraction, so the milliseconds are cut off first.
 */
const inHours = (hours: number) => BigInt(Math.floor(now.getTime() / 1000) + hours * 3600);
/** One that no cell has, as a page's own are. */
const reminderAt = (id: string, hours: number) =>
  create(ReminderPBSchema, { id, scheduledAt: inHours(hours) });
/**
 * Stands for a date that accepts its reminder. A failure here would make `add` take the reminder
 * back.
 */
const done = async () => ({ kind: 'success', value: undefined }) as const;

test('past and coming reminders, whatever order they were made in', async () => {
  await WorkspaceInMemory.start();
  const reminders = services.get(remindersKey);
  for (const hours of [5, -1, 2, -3]) await reminders.add(reminderAt(`${hours}`, hours), done);
  expect(pastReminders(reminders.state, now).map(({ id }) => id)).toEqual(['-1', '-3']);
  expect(comingReminders(reminders.state, now).map(({ id }) => id)).toEqual(['2', '5']);
});

test('reading all while one update fails and one reminder is added loses neither', async () => {
  const { core } = await WorkspaceInMemory.start();
  const reminders = services.get(remindersKey);
  for (const id of ['a', 'b']) await reminders.add(reminderAt(id, -1), done);
  core.refuse('UpdateReminder', ErrorCode.Internal);
  // Not awaited, so that the new reminder queues up behind the update of "a", which is refused.
  // Adding it lifts the refusal, and the update of "b", queued only after the first has failed,
  // succeeds.
  const reading = reminders.markAllRead();
  void reminders.add(reminderAt('c', 1), async () => {
    core.allow('UpdateReminder');
    return done();
  });
  await reading;
  const marks = reminders.state.reminders.map(({ id, isRead }) => [id, isRead]);
  expect(marks).toEqual([
    ['a', false],
    ['b', true],
    ['c', false],
  ]);
  // The core's own list has to agree with the one that the service keeps from its answers.
  const answer = await send('GetAllReminders');
  expect(answer).toMatchObject({ value: { items: reminders.state.reminders } });
});

test('what a text no longer names goes from its document, and no cell’s reminder with it', async () => {
  await WorkspaceInMemory.start();
  const reminders = services.get(remindersKey);
  for (const [id, objectId, meta] of [
    ['in the text', 'page', { block_id: 'b' }],
    ['in a cell', 'page', { row_id: 'r', field_id: 'f' }],
    ['elsewhere', 'another', { block_id: 'b' }],
  ] as const) {
    await reminders.add(create(ReminderPBSchema, { ...reminderAt(id, 1), objectId, meta }), done);
  }
  // Wanting nothing removes only what has both this document's id and a `block_id`. The cell's
  // reminder lacks the second, the other document's the first.
  await reminders.keepForDocument('page', () => []);
  expect(reminders.state.reminders.map(({ id }) => id)).toEqual(['in a cell', 'elsewhere']);
});
