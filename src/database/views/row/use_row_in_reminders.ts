import { useEffect } from 'react';
import { services } from '~/base/services.ts';
import { send } from '~/bridge/dispatch.ts';
import { logRefusal } from '~/bridge/log_refusal.ts';
import { remindersKey } from '~/notifications/reminders.ts';
import type { RowPlace } from './open_row.ts';

/** Has the reminders in a row's notes lead to the row: the notes don't say whose they are. */
export function useRowInReminders(documentId: string, { viewId, rowId }: RowPlace): void {
  useEffect(() => {
    const reminders = services.get(remindersKey);
    const nameRow = async (id: string) => {
      const named = await reminders.change(id, async (reminder) => {
        const database = await send('GetDatabaseId', { value: viewId });
        if (database.kind === 'failure' || reminder.meta.row_id) return reminder;
        const place = { view_id: viewId, row_id: rowId, database_id: database.value.value };
        return { ...reminder, meta: { ...reminder.meta, ...place } };
      });
      if (named.kind === 'failure') logRefusal(named.failure);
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
