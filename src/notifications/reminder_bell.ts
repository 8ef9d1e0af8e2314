import { ServiceKey, services } from '~/base/services.ts';
import { takeTurns } from '~/base/take_turns.ts';
import { logError, logWarning } from '~/bridge/log.ts';
import { logRefusal } from '~/bridge/log_refusal.ts';
import { type Alarm, type Notice, notifierKey } from '~/platform/notifier.ts';
import { notificationSettingsKey } from '~/settings/notification_settings.ts';
import { comingReminders, dueReminders } from './due_reminders.ts';
import { leaveToNotifyKey } from './leave_to_notify.ts';
import { keepAlarms, rungAlarms } from './phone_alarms.ts';
import { timeOfReminder } from './reminder.ts';
import { alarmsOf, noticeOfSeveral } from './reminder_notices.ts';
import { remindersKey } from './reminders.ts';

const minute = 60_000;
/** Who hasn't looked for so long was asleep, and what fell due meanwhile comes as one. */
const longestPause = 5 * minute;

/** Looks for reminders that are due and has the device show them, once. */
export class ReminderBell {
  readonly #inTurn = takeTurns();
  readonly #stops: (() => void)[] = [];
  #timer: ReturnType<typeof setTimeout> | undefined;
  #lastLook = 0;
  #isAboutToLook = false;
  /** What has come since the start, with its time: on a full device it can't be marked, and comes only once all the same. */
  readonly #over = new Map<string, number>();

  /**
   * Looks at every change of the reminders, when the page wakes, and each minute until it is disposed. `open` is
   * told what the person taps: a reminder's id, or the tag of what stands for several.
   */
  follow(open: (tag: string) => Promise<void>): void {
    const wake = () => {
      if (!document.hidden) this.#lookSoon();
    };
    document.addEventListener('visibilitychange', wake);
    this.#stops.push(
      () => document.removeEventListener('visibilitychange', wake),
      services.get(remindersKey).subscribe(this.#lookSoon),
      services.get(leaveToNotifyKey).subscribe(this.#lookSoon),
      services.get(notifierKey).onTap((tag) => void open(tag)),
    );
    this.#lookSoon();
  }

  /** Nothing is planned any more once it is done. */
  dispose(): Promise<void> {
    for (const stop of this.#stops.splice(0)) stop();
    return this.#inTurn(async () => clearTimeout(this.#timer));
  }

  /** Many changes at once are worth one look. */
  readonly #lookSoon = () => {
    if (this.#isAboutToLook) return;
    this.#isAboutToLook = true;
    void this.#inTurn(async () => {
      this.#isAboutToLook = false;
      const now = new Date();
      await this.look(now).catch(logError);
      this.#lookLater(now);
    });
  };

  /**
   * What has fallen due since the last look is next, too: the device may have slept in the middle of that.
   * A minute at most: timers that are set for longer ring at once when it is more than 24 days.
   */
  #lookLater(lastLook: Date): void {
    clearTimeout(this.#timer);
    if (this.#stops.length === 0) return;
    const [next] = comingReminders(services.get(remindersKey).state, lastLook);
    const pause = next ? Number(next.scheduledAt) * 1000 - Date.now() + 1 : minute;
    this.#timer = setTimeout(this.#lookSoon, Math.min(pause, minute));
  }

  async look(now: Date): Promise<void> {
    const reminders = services.get(remindersKey);
    if (!reminders.state.isInStep) return;
    await this.#takeBackEarly(now);
    const wasAsleep = now.getTime() - this.#lastLook > longestPause;
    const settings = services.get(notificationSettingsKey);
    // The next look tries again: until then nothing counts as shown.
    if ((await settings.load()).kind === 'failure') return;
    const leave = await services.get(leaveToNotifyKey).read();
    const mayNotify = settings.state.isNotificationsEnabled && leave === 'granted';

    const alarms = alarmsOf(reminders.state.reminders);
    const due = dueReminders(reminders.state, now).map(({ id }) => alarms.get(id)!);
    const rung = await rungAlarms(due);
    const unseen = due.filter((alarm) => !rung.has(alarm) && this.#over.get(alarm.tag) !== +alarm.at);
    const failed = await showAll(mayNotify ? unseen : [], wasAsleep);
    for (const alarm of due) {
      if (failed.has(alarm)) continue;
      this.#over.set(alarm.tag, +alarm.at);
      const marked = await reminders.update({ id: alarm.tag, isAck: true });
      if (marked.kind === 'failure') logRefusal(marked.failure);
    }
    const isStart = this.#lastLook === 0;
    this.#lastLook = now.getTime();
    await keepAlarms(reminders.state, now, { mayNotify, isStart });
  }

  /**
   * Reminders that were shown too early, as the device's clock was ahead, are shown again at their time. Corrections by
   * a few seconds don't count.
   */
  async #takeBackEarly(now: Date): Promise<void> {
    const reminders = services.get(remindersKey);
    for (const reminder of comingReminders(reminders.state, now)) {
      const { id, isAck } = reminder;
      if (!isAck || +timeOfReminder(reminder) - +now < longestPause) continue;
      this.#over.delete(id);
      const marked = await reminders.update({ id, isAck: false, isRead: false });
      if (marked.kind === 'failure') logRefusal(marked.failure);
    }
  }
}

/** Answers with those that couldn't be shown. */
async function showAll(alarms: readonly Alarm[], asOne: boolean): Promise<ReadonlySet<Alarm>> {
  const failed = new Set<Alarm>();
  const show = async (notice: Notice, stands: readonly Alarm[]) => {
    try {
      await services.get(notifierKey).show(notice);
    } catch (error) {
      logWarning(error);
      for (const alarm of stands) failed.add(alarm);
    }
  };
  if (asOne && alarms.length > 1) await show(noticeOfSeveral(alarms.length), alarms);
  else for (const alarm of alarms) await show(alarm, [alarm]);
  return failed;
}

export const reminderBellKey = new ServiceKey<ReminderBell>('ReminderBell', {
  make: () => new ReminderBell(),
  dispose: (bell) => bell.dispose(),
});
