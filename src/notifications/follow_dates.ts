import type { CoreResult } from '~/bridge/dispatch.ts';
import { logError } from '~/bridge/log.ts';
import { listenToAll } from '~/bridge/notifications.ts';
import type { ReminderPB } from '~proto/reminder_pb.ts';
import { findDate } from './find_date.ts';
import { inStepWith } from './reminder.ts';
import type { Reminders } from './reminders.ts';

/**
 * Keeps reminders in step with their dates, whoever changes these, until the function that it returns is
 * called. It looks at all dates first, since the app may have ended between a date and its reminder, and again
 * at those that the core reports a change of.
 */
export function followDates(reminders: Reminders): () => void {
  const waiting = new Set<string>();
  let looking = Promise.resolve();
  let isFollowing = true;

  const lookAgain = (isConcerned: (reminder: ReminderPB) => boolean): Promise<void> => {
    for (const reminder of reminders.state.reminders) if (isConcerned(reminder)) waiting.add(reminder.id);
    if (waiting.size === 0) return looking;
    looking = looking.then(async () => {
      for (const id of waiting) {
        if (!isFollowing) return;
        waiting.delete(id);
        await lookAtDate(reminders, id);
      }
    });
    return looking;
  };
  const lookAtFields = (ids: readonly string[]) => lookAgain(({ meta }) => ids.includes(meta.field_id ?? ''));
  const lookAtRows = (ids: readonly string[]) => lookAgain(({ meta }) => ids.includes(meta.row_id ?? ''));
  /** One that is quiet may have its date on another page. */
  const lookAtPage = (_page: CoreResult<unknown>, id: string) =>
    void lookAgain((reminder) => reminder.objectId === id || reminders.state.quietIds.has(reminder.id));

  const stop = listenToAll({
    DidUpdateCell: (_cell, id) => void lookAgain(({ meta }) => `${meta.row_id}:${meta.field_id}` === id),
    DidUpdateField: (_field, id) => void lookAtFields([id]),
    DidUpdateFields: (fields) => {
      if (fields.kind === 'success')
        void lookAtFields(fields.value.deletedFields.map(({ fieldId }) => fieldId));
    },
    DidUpdateViewRows: (rows) => {
      if (rows.kind === 'success') void lookAtRows(rows.value.deletedRows);
    },
    DidMoveViewToTrash: lookAtPage,
    DidRestoreView: lookAtPage,
    DidDeleteView: lookAtPage,
  });
  void reminders.load().then(async (loaded) => {
    if (loaded.kind === 'failure') return logError(loaded.failure);
    await lookAgain(() => true);
    reminders.setInStep();
  });
  return () => {
    isFollowing = false;
    stop();
  };
}

async function lookAtDate(reminders: Reminders, id: string): Promise<void> {
  // What is found at the start may have been changed at any time.
  const changedAt = reminders.state.isInStep ? new Date() : undefined;
  const changed = await reminders.change(id, async (reminder) => {
    const found = await findDate(reminder);
    if (found.type === 'gone') return undefined;
    if (found.type === 'unknown') return reminder;
    reminders.setQuiet(id, found.type === 'hidden');
    if (found.type === 'hidden') return reminder;
    const inStep = inStepWith(found.date, reminder, changedAt);
    return inStep.objectId === found.viewId ? inStep : { ...inStep, objectId: found.viewId };
  });
  if (changed.kind === 'failure') logError(changed.failure);
}
