/*
 * Drives the bell through whole looks, with an in-memory workspace as the core and either a
 * browser or an in-memory phone as the device. Each look is given its own moment, so the tests
 * move time by hand and never start the bell's timer. A test opens the app, adds reminders, looks
 * at chosen moments and then compares what the device showed or has planned. Opening the app again
 * makes a new bell over the same stored reminders, which separates what is stored from what a bell
 * merely remembers.
 */
import { create } from '@bufbuild/protobuf';
import { beforeEach, expect, test } from 'vitest';
import { addDays, atTime, secondsOf } from '~/base/calendar_day.ts';
import { services } from '~/base/services.ts';
import { type Leave, type Notice, notifierKey } from '~/platform/notifier.ts';
import { phoneNotifier } from '~/platform/phone_notifier.ts';
import { PhoneInMemory } from '~/platform/testing/phone_in_memory.ts';
import { WorkspaceInMemory } from '~/workspace/testing/workspace_in_memory.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { ReminderPBSchema } from '~proto/reminder_pb.ts';
import { takeBackAlarms } from './phone_alarms.ts';
import { ReminderBell } from './reminder_bell.ts';
import { alarmsOf } from './reminder_notices.ts';
import { remindersKey } from './reminders.ts';

/**
 * Nine in the morning on 12 March 2087, local time; inDays(1) is therefore 13 March at 09:00.
 */
const today = atTime(new Date('2087-03-12T12:00'), 9);
const inDays = (days: number) => addDays(today, days);
const minutesLater = (minutes: number, from = today) => new Date(+from + minutes * 60_000);

let workspace: WorkspaceInMemory;
beforeEach(async () => {
  workspace = await WorkspaceInMemory.start();
});

const reminders = () => services.get(remindersKey);
/** One of a page, which has no cell to keep in step with. */
const add = (id: string, scheduledAt: Date) =>
  reminders().add(create(ReminderPBSchema, { id, scheduledAt: secondsOf(scheduledAt) }), async () => ({
    kind: 'success',
    value: undefined,
  }));
/** The app is opened: nothing but the core and the phone remembers. */
async function openApp(): Promise<ReminderBell> {
  // A look returns at once while the reminders aren't in step, so a test that didn't wait could
  // pass or fail by chance.
  await expect.poll(() => reminders().state.isInStep).toBe(true);
  // A new bell has no last look: its first one counts as after a sleep, and as a start for the
  // phone's alarms.
  return new ReminderBell();
}

/** A browser that shows notices, and keeps none for later. */
class Browser {
  /**
   * Has no alarms member, so nothing counts as rung by itself and keepAlarms returns without doing
   * anything.
   */
  leave: Leave = 'granted';
  isBroken = false;
  readonly shown: string[] = [];

  constructor() {
    services.register(notifierKey, () => ({
      readLeave: async () => this.leave,
      askLeave: async () => this.leave,
      onTap: () => () => {},
      show: async ({ tag }: Notice) => {
        if (this.isBroken) throw new Error('no service worker');
        this.shown.push(tag);
      },
    }));
  }
}

test('in a browser each reminder shows once, when it is due', async () => {
  const browser = new Browser();
  const bell = await openApp();
  await bell.look(today);
  await add('a', minutesLater(1));
  await add('b', minutesLater(1));
  await add('in 40 days', inDays(40));
  await bell.look(today);
  expect(browser.shown).toEqual([]);
  // Two minutes since the last look is less than the five that count as sleep, so both come
  // singly.
  await bell.look(minutesLater(2));
  expect(browser.shown).toEqual(['a', 'b']);
  // This bell remembers nothing of the earlier notices; only the stored isAck keeps them from
  // coming again.
  await (await openApp()).look(minutesLater(3));
  expect(browser.shown).toEqual(['a', 'b']);
});

test('what fell due while the app was closed or asleep comes as one', async () => {
  const browser = new Browser();
  await add('a', inDays(-2));
  const bell = await openApp();
  // A first look counts as after a sleep, but a single reminder still comes under its own tag.
  await bell.look(today);
  for (const id of ['b', 'c']) await add(id, minutesLater(30));
  // Sixty minutes have passed since the last look, so b and c are shown as one notice with the tag
  // of several.
  await bell.look(minutesLater(60));
  expect(browser.shown).toEqual(['a', 'reminders']);
});

test('what came while the clock was days ahead comes again at its time, and is unread', async () => {
  const browser = new Browser();
  const bell = await openApp();
  await bell.look(today);
  await add('a', inDays(1));
  await bell.look(inDays(2));
  await reminders().update({ id: 'a', isRead: true });
  // The reminder is now 1439 minutes ahead, well over five, so the look clears isAck, isRead and
  // the bell's own memory of it.
  await bell.look(minutesLater(1));
  await bell.look(minutesLater(1, inDays(1)));
  expect(browser.shown).toEqual(['a', 'a']);
  expect(reminders().state.reminders).toMatchObject([{ id: 'a', isAck: true, isRead: false }]);
  // The clock is put right by a few seconds.
  await bell.look(minutesLater(-1, inDays(1)));
  // The look before this one was a minute ahead of the reminder, under the limit of five, so it
  // stayed marked and doesn't ring again.
  await bell.look(minutesLater(2, inDays(1)));
  expect(browser.shown).toEqual(['a', 'a']);
});

test('one that can’t be shown yet comes later, and without leave it only waits in the inbox', async () => {
  const browser = new Browser();
  const bell = await openApp();
  browser.isBroken = true;
  await add('a', inDays(-1));
  // The notice throws, so the reminder is left unmarked and the next looks may try again.
  await bell.look(today);
  browser.isBroken = false;
  workspace.core.refuse('GetNotificationSettings', ErrorCode.Internal);
  await bell.look(today);
  workspace.core.allow('GetNotificationSettings');
  await bell.look(today);
  expect(browser.shown).toEqual(['a']);

  browser.leave = 'denied';
  await add('b', today);
  // Without leave nothing is shown, yet the reminder is marked all the same. That is why leave
  // granted a minute later doesn't bring it up.
  await bell.look(minutesLater(1));
  browser.leave = 'granted';
  await bell.look(minutesLater(2));
  expect(browser.shown).toEqual(['a']);
});

test('one that can’t be marked as seen, as on a full device, shows once for each time', async () => {
  const browser = new Browser();
  const bell = await openApp();
  await bell.look(today);
  await add('a', minutesLater(1));
  workspace.core.refuse('UpdateReminder', ErrorCode.ExcessStorageLimited);
  // isAck can't be stored, so what holds the reminder back is the time that the bell keeps for its
  // tag.
  for (const minutes of [2, 3, 4]) await bell.look(minutesLater(minutes));
  expect(browser.shown).toEqual(['a']);
  workspace.core.allow('UpdateReminder');
  // The bell remembers the time of minute 1, which no longer matches minute 6, so the reminder
  // counts as unseen again.
  await reminders().update({ id: 'a', scheduledAt: minutesLater(6) });
  await bell.look(minutesLater(7));
  expect(browser.shown).toEqual(['a', 'a']);
});

test('a phone that is late, or has lost its alarms, still shows each reminder', async () => {
  const phone = new PhoneInMemory();
  services.register(notifierKey, () => phoneNotifier(async () => ({ LocalNotifications: phone.plugin })));
  const bell = await openApp();
  for (const [id, days] of Object.entries({ a: 1, b: 2 })) await add(id, inDays(days));
  await bell.look(today);
  // One more comes just while the alarms are being set.
  await Promise.all([bell.look(minutesLater(1, inDays(1))), add('c', inDays(3))]);
  // The look a minute after the time found the alarm among those given and left it to the phone,
  // without showing it or taking it back. The late phone then shows it once.
  phone.waitUntil(minutesLater(2, inDays(1)));
  expect(phone.shown).toEqual(['a']);

  await phone.plugin.cancel(await phone.plugin.getPending());
  expect(phone.planned).toEqual([]);
  // The first look of a new bell sets all coming alarms, so those that were cancelled are planned
  // again.
  await (await openApp()).look(minutesLater(3, inDays(1)));
  expect(phone.planned).toEqual(['b 2087-03-14 09:00', 'c 2087-03-15 09:00']);

  phone.silence();
  // Again a first look, which sets the alarms even if the phone still lists them as pending.
  await (await openApp()).look(minutesLater(4, inDays(1)));
  phone.waitUntil(inDays(2));
  expect(phone.shown).toEqual(['a', 'b']);
});

test('a phone shows reminders by itself, each once, and none that was moved or taken back', async () => {
  const phone = new PhoneInMemory();
  services.register(notifierKey, () => phoneNotifier(async () => ({ LocalNotifications: phone.plugin })));
  const bell = await openApp();
  for (const [id, days] of Object.entries({ a: 1, b: 2, c: 3 })) await add(id, inDays(days));
  await bell.look(today);
  expect(phone.planned).toEqual(['a 2087-03-13 09:00', 'b 2087-03-14 09:00', 'c 2087-03-15 09:00']);
  await reminders().update({ id: 'a', scheduledAt: inDays(4) });
  await reminders().remove('b');
  // Alarms are compared by number, tag and time, so the old alarm of a is taken back like that of
  // b, and a is set anew for 16 March.
  await bell.look(today);
  expect(phone.planned).toEqual(['c 2087-03-15 09:00', 'a 2087-03-16 09:00']);

  phone.waitUntil(inDays(3));
  // The stored time of c equals the time that is due, so the bell only marks it and shows no
  // second notice.
  await (await openApp()).look(minutesLater(1, inDays(3)));
  expect(phone.shown).toEqual(['c']);
  expect(reminders().state.reminders.map(({ id, isAck }) => [id, isAck])).toEqual([
    ['a', false],
    ['c', true],
  ]);
  await takeBackAlarms();
  expect(phone.planned).toEqual([]);
});

test('a phone is given the next 64, and the others when there is room', async () => {
  const phone = new PhoneInMemory();
  services.register(notifierKey, () => phoneNotifier(async () => ({ LocalNotifications: phone.plugin })));
  const bell = await openApp();
  // Added with the latest first, so the planned order has to come from the times and not from the
  // order of adding.
  for (let day = 70; day > 0; day--) await add(`${day}`, inDays(day));
  phone.leave = 'denied';
  // Without leave no coming alarm is wanted, so the phone is given none.
  await bell.look(today);
  expect(phone.planned).toEqual([]);
  phone.leave = 'granted';
  await bell.look(today);
  expect([phone.planned.length, phone.planned[0], phone.planned[63]]).toEqual([
    64,
    '1 2087-03-13 09:00',
    expect.stringMatching(/^64 /),
  ]);
  phone.waitUntil(inDays(10));
  await (await openApp()).look(minutesLater(1, inDays(10)));
  // Ten of the 70 have rung. Of the other 60, 54 were planned already and 6 now find room.
  expect(phone.planned).toHaveLength(60);
});

test('no two reminders share a number', () => {
  // Their letters add up to the same.
  const ids = ['Aa', 'BB'];
  // In a hash that multiplies by 31, both ids give 2112: 65 * 31 + 97 and 66 * 31 + 66. Alarms are
  // taken back by number, so a shared one would take the other reminder's alarm along.
  const alarms = alarmsOf(ids.map((id) => create(ReminderPBSchema, { id })));
  expect(new Set(ids.map((id) => alarms.get(id)!.number))).toHaveLength(2);
});
