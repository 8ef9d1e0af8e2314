import { services } from '~/base/services.ts';
import { keyValueStorageKey } from '~/platform/key_value_storage.ts';
import { type Alarm, notifierKey } from '~/platform/notifier.ts';
import { comingReminders, pastReminders } from './due_reminders.ts';
import { alarmsOf } from './reminder_notices.ts';
import type { RemindersState } from './reminders.ts';

/** An iPhone holds no more. The others follow when there is room again. */
const most = 64;
/** The times of the alarms that the phone has been given, by their tags: it forgets what it has shown. */
const givenKey = 'kReminderAlarms';

const isSame = (alarm: Alarm, other: Alarm) =>
  alarm.number === other.number && alarm.tag === other.tag && +alarm.at === +other.at;

async function givenAlarms(): Promise<Record<string, number>> {
  return JSON.parse((await services.get(keyValueStorageKey).get(givenKey)) ?? '{}');
}

/** Those that the phone has shown by itself, or is just about to. */
export async function rungAlarms(due: readonly Alarm[]): Promise<ReadonlySet<Alarm>> {
  if (due.length === 0 || !services.get(notifierKey).alarms) return new Set();
  const given = await givenAlarms();
  return new Set(due.filter(({ tag, at }) => given[tag] === +at));
}

/**
 * Has the phone keep alarms for just the reminders that come next. At a start all are given anew, since a phone
 * drops them when people forbid the app exact alarms, and says nothing of it. Browsers keep none.
 */
export async function keepAlarms(
  state: RemindersState,
  now: Date,
  { mayNotify, isStart }: { mayNotify: boolean; isStart: boolean },
): Promise<void> {
  const phone = services.get(notifierKey).alarms;
  if (!phone) return;
  const alarms = alarmsOf(state.reminders);
  const alarmOf = ({ id }: { id: string }) => alarms.get(id)!;
  const coming = mayNotify ? comingReminders(state, now).slice(0, most).map(alarmOf) : [];
  // The phone may be some minutes late with one whose time has come.
  const wanted = [...pastReminders(state, now).map(alarmOf), ...coming];
  const pending = await phone.pending();
  const isAmong = (alarm: Alarm, others: readonly Alarm[]) => others.some((other) => isSame(alarm, other));
  await phone.takeBack(pending.filter((alarm) => !isAmong(alarm, wanted)).map(({ number }) => number));
  await phone.set(coming.filter((alarm) => isStart || !isAmong(alarm, pending)));
  const given = Object.fromEntries(coming.map(({ tag, at }) => [tag, +at]));
  await services.get(keyValueStorageKey).set(givenKey, JSON.stringify(given));
}

/** For whoever signs out. */
export async function takeBackAlarms(): Promise<void> {
  const phone = services.get(notifierKey).alarms;
  if (!phone) return;
  await phone.takeBack((await phone.pending()).map(({ number }) => number));
  await services.get(keyValueStorageKey).remove(givenKey);
}
