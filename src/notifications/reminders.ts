import { secondsOf } from '~/base/calendar_day.ts';
import { makeSuccess } from '~/base/result.ts';
import { ServiceKey } from '~/base/services.ts';
import { Store } from '~/base/store.ts';
import { takeTurns } from '~/base/take_turns.ts';
import { type CoreResult, send } from '~/bridge/dispatch.ts';
import { logRefusal } from '~/bridge/log_refusal.ts';
import type { ReminderPB } from '~proto/reminder_pb.ts';
import { unreadReminders } from './due_reminders.ts';
import { followDates } from './follow_dates.ts';
import type { ReminderOption } from './reminder_option.ts';

export interface RemindersState {
  /** In the order of their creation. */
  readonly reminders: readonly ReminderPB[];
  /** Those whose date is hidden, and may come back: see `FoundDate`. */
  readonly quietIds: ReadonlySet<string>;
  /** Whether all dates have been looked at since the start. Before that nobody knows what is due. */
  readonly isInStep: boolean;
}

/** What changes of a reminder; absent members stay. */
interface ReminderUpdate {
  readonly id: string;
  readonly scheduledAt?: Date;
  readonly includeTime?: boolean;
  readonly isAck?: boolean;
  readonly isRead?: boolean;
}

/**
 * All reminders, in step with their dates. Changes are made one after the other, so that each meets the
 * reminder as the one before has left it.
 */
export class Reminders extends Store<RemindersState> {
  readonly dispose: () => void;
  readonly #inTurn = takeTurns();

  constructor() {
    super({ reminders: [], quietIds: new Set(), isInStep: false });
    this.dispose = followDates(this);
  }

  /** The core announces no reminders: the list is read once and then kept from its answers. */
  load(): Promise<CoreResult<void>> {
    return this.#inTurn(async () => {
      const answer = await send('GetAllReminders');
      if (answer.kind === 'failure') return answer;
      this.emit({ ...this.state, reminders: answer.value.items });
      return makeSuccess(undefined);
    });
  }

  /** Waits for the list, which is read when the app starts. */
  find(id: string): Promise<ReminderPB | undefined> {
    return this.#inTurn(async () => this.state.reminders.find((each) => each.id === id));
  }

  /**
   * Stores a reminder, and then the date that names it, so that no date shows a clock that never rings. When
   * the date is refused, the reminder is taken back.
   */
  add(reminder: ReminderPB, nameInDate: () => Promise<CoreResult<void>>): Promise<CoreResult<void>> {
    return this.#inTurn(async () => {
      const created = await send('CreateReminder', reminder);
      if (created.kind === 'failure') return created;
      this.#setList([...this.state.reminders, reminder]);
      const named = await nameInDate();
      if (named.kind === 'failure') await this.#remove(reminder.id);
      return named;
    });
  }

  /**
   * Puts another reminder in the place of this one, or none. Nothing happens when it is gone already, or when
   * the change gives the same object back.
   */
  change(
    id: string,
    change: (reminder: ReminderPB) => ReminderPB | undefined | Promise<ReminderPB | undefined>,
  ): Promise<CoreResult<void>> {
    return this.#inTurn(async () => {
      const reminder = this.state.reminders.find((each) => each.id === id);
      const changed = reminder && (await change(reminder));
      if (changed === reminder) return makeSuccess(undefined);
      if (!changed) return this.#remove(id);
      const updated = await send('UpdateReminder', changed);
      if (updated.kind === 'success') {
        this.#setList(this.state.reminders.map((each) => (each.id === id ? changed : each)));
      }
      return updated;
    });
  }

  /**
   * Gives a document the reminders that the dates in its text want, told when it is their turn. One that isn't
   * among them is removed.
   */
  keepForDocument(
    documentId: string,
    wanted: (known: readonly ReminderPB[]) => readonly ReminderPB[],
  ): Promise<CoreResult<void>> {
    return this.#inTurn(async () => {
      const before = this.state.reminders;
      const after = wanted(before);
      const ids = new Set(after.map(({ id }) => id));
      for (const { id, objectId, meta } of before) {
        if (objectId !== documentId || !meta.block_id || ids.has(id)) continue;
        const removed = await this.#remove(id);
        if (removed.kind === 'failure') return removed;
      }
      for (const reminder of after) {
        const known = before.find(({ id }) => id === reminder.id);
        if (known === reminder) continue;
        const stored = await send(known ? 'UpdateReminder' : 'CreateReminder', reminder);
        if (stored.kind === 'failure') return stored;
        const { reminders } = this.state;
        this.#setList(
          known ? reminders.map((each) => (each === known ? reminder : each)) : [...reminders, reminder],
        );
      }
      return makeSuccess(undefined);
    });
  }

  remove(id: string): Promise<CoreResult<void>> {
    return this.change(id, () => undefined);
  }

  update({ id, scheduledAt, includeTime, ...marks }: ReminderUpdate): Promise<CoreResult<void>> {
    return this.change(id, (reminder) => {
      const meta = { ...reminder.meta };
      if (includeTime !== undefined) meta.include_time = String(includeTime);
      if (!scheduledAt) return { ...reminder, ...marks, meta };
      meta.option = 'custom' satisfies ReminderOption;
      const isAck = scheduledAt < new Date();
      return { ...reminder, scheduledAt: secondsOf(scheduledAt), isAck, ...marks, meta };
    });
  }

  /** Those whose change fails stay unread. */
  async markAllRead(): Promise<void> {
    for (const { id } of unreadReminders(this.state, new Date())) {
      const updated = await this.update({ id, isRead: true });
      if (updated.kind === 'failure') logRefusal(updated.failure);
    }
  }

  setQuiet(id: string, isQuiet: boolean): void {
    if (this.state.quietIds.has(id) === isQuiet) return;
    const quietIds = new Set(this.state.quietIds);
    if (isQuiet) quietIds.add(id);
    else quietIds.delete(id);
    this.emit({ ...this.state, quietIds });
  }

  setInStep(): void {
    this.emit({ ...this.state, isInStep: true });
  }

  #setList(reminders: readonly ReminderPB[]): void {
    this.emit({ ...this.state, reminders });
  }

  async #remove(id: string): Promise<CoreResult<void>> {
    const removed = await send('RemoveReminder', { id });
    if (removed.kind === 'success') {
      this.setQuiet(id, false);
      this.#setList(this.state.reminders.filter((each) => each.id !== id));
    }
    return removed;
  }
}

export const remindersKey = new ServiceKey<Reminders>('Reminders', {
  make: () => new Reminders(),
  dispose: (reminders) => reminders.dispose(),
});
