import { useEffect } from 'react';
import { services } from '~/base/services.ts';
import { logError } from '~/bridge/log.ts';
import { remindersKey } from '~/notifications/reminders.ts';
import type { RowPlace } from './open_row.ts';

/** Has the reminders in a row's notes lead to the row: the notes don't say whose they are. */
export function useRowInReminders(documentId: string, { viewId, rowId }: RowPlace): void {
  useEffect(() => {
    const reminders = services.get(remindersKey);
    const nameRow = async (id: string) => {
      const named = await reminders.change(id, (reminder) =>
        reminder.meta.row_id
          ? reminder
          : { ...reminder, meta: { ...reminder.meta, view_id: viewId, row_id: rowId } },
      );
      if (named.kind === 'failure') logError(named.failure);
    };
    const look = () => {
      for (const { id, objectId, meta } of reminders.state.reminders) {
        if (objectId === documentId && !meta.row_id) void nameRow(id);
      }
    };
    look();
    return reminders.subscribe(look);
  }, [documentId, viewId, rowId]);
}
