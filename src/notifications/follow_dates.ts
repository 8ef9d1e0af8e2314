import { takeTurns } from '~/base/take_turns.ts';
import type { CoreResult } from '~/bridge/dispatch.ts';
import { logError } from '~/bridge/log.ts';
import { logRefusal } from '~/bridge/log_refusal.ts';
import { listenToAll } from '~/bridge/notifications.ts';
import { FieldType } from '~proto/field_pb.ts';
import type { ReminderPB } from '~proto/reminder_pb.ts';
import { DateFinder } from './find_date.ts';
import { inStepWith, placedOn, placeOf } from './reminder.ts';
import type { Reminders } from './reminders.ts';

/** Between two tries to read the list of reminders. */
const pause = 60_000;

/**
 * Keeps reminders in step with their dates, whoever changes these, until the function that it returns is
 * called. It looks at all dates first, since the app may have ended between a date and its reminder, and again
 * at those that the core reports a change of.
 */
export function followDates(reminders: Reminders): () => void {
  const waiting = new Set<string>();
  const inTurn = takeTurns();
  let isFollowing = true;
  const finder = new DateFinder();

  const lookAgain = (isConcerned: (reminder: ReminderPB) => boolean): Promise<void> => {
    for (const reminder of reminders.state.reminders) if (isConcerned(reminder)) waiting.add(reminder.id);
    return inTurn(async () => {
      for (const id of waiting) {
        if (!isFollowing) return;
        waiting.delete(id);
        // Whatever is wrong with one, the others are to come.
        await lookAtDate(reminders, id, finder).catch(logError);
      }
      finder.forget();
    });
  };
  /** One that is quiet may have its date on another page. */
  const lookAtPage = (_page: CoreResult<unknown>, viewId: string) => {
    finder.forget();
    void lookAgain(
      (reminder) =>
        [reminder.objectId, placeOf(reminder), reminder.meta.around_view_id].includes(viewId) ||
        reminders.state.quietIds.has(reminder.id),
    );
  };

  const stop = listenToAll({
    DidUpdateCell: (_cell, id) => void lookAgain(({ meta }) => `${meta.row_id}:${meta.field_id}` === id),
    DidUpdateField: (field, fieldId) => {
      if (field.kind === 'failure') return;
      // A field gets new names more often than another type.
      const wasQuiet = field.value.fieldType === FieldType.DateTime;
      void lookAgain(
        ({ id, meta }) => meta.field_id === fieldId && reminders.state.quietIds.has(id) === wasQuiet,
      );
    },
    DidUpdateFields: (fields) => {
      if (fields.kind === 'failure') return;
      const deleted = fields.value.deletedFields.map(({ fieldId }) => fieldId);
      void lookAgain(({ meta }) => deleted.includes(meta.field_id ?? ''));
    },
    DidUpdateViewRows: (rows) => {
      if (rows.kind === 'failure') return;
      const { deletedRows, insertedRows } = rows.value;
      const changed = [...deletedRows, ...insertedRows.map(({ rowMeta }) => rowMeta?.id)];
      void lookAgain(({ meta }) => meta.row_id !== undefined && changed.includes(meta.row_id));
    },
    DidMoveViewToTrash: lookAtPage,
    DidRestoreView: lookAtPage,
    DidDeleteView: lookAtPage,
  });
  let nextTry: ReturnType<typeof setTimeout> | undefined;
  const begin = async () => {
    const loaded = await reminders.load();
    if (!isFollowing) return;
    if (loaded.kind === 'failure') {
      logRefusal(loaded.failure);
      nextTry = setTimeout(begin, pause);
      return;
    }
    await lookAgain(() => true);
    reminders.setInStep();
  };
  void begin();
  return () => {
    isFollowing = false;
    clearTimeout(nextTry);
    stop();
  };
}

async function lookAtDate(reminders: Reminders, id: string, finder: DateFinder): Promise<void> {
  // What is found at the start may have been changed at any time.
  const changedAt = reminders.state.isInStep ? new Date() : undefined;
  const changed = await reminders.change(id, async (reminder) => {
    const found = await finder.find(reminder);
    if (found.type === 'gone') return undefined;
    if (found.type === 'unknown') return reminder;
    reminders.setQuiet(id, found.type === 'hidden');
    if (found.type === 'hidden') return reminder;
    return placedOn(found.viewId, inStepWith(found.date, reminder, changedAt));
  });
  if (changed.kind === 'failure') logRefusal(changed.failure);
}
