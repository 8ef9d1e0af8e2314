/*
 * Writes into reminders which table, and for those in the notes themselves which row, they belong
 * to. The hook ties this to the life of the notes' page: it looks through the reminders at once
 * and again at each change, until the page goes or shows another row.
 */
import { useEffect } from 'react';
import { services } from '~/base/services.ts';
import { send } from '~/bridge/dispatch.ts';
import { logRefusal } from '~/bridge/log_refusal.ts';
import { remindersKey } from '~/notifications/reminders.ts';
import { viewCacheKey } from '~/workspace/views/view_cache.ts';
import type { ReminderPB } from '~proto/reminder_pb.ts';
import type { RowPlace } from './open_row.ts';

/** Has the reminders in a row's notes lead to the row, and those on pages below them know their table. */
export function useRowInReminders(documentId: string, { viewId, rowId }: RowPlace): void {
  useEffect(() => nameRowInReminders(documentId, { viewId, rowId }), [documentId, viewId, rowId]);
}

/** The notes don't say whose they are. So this goes on until the function that it returns is called. */
export function nameRowInReminders(documentId: string, { viewId, rowId }: RowPlace): () => void {
  const reminders = services.get(remindersKey);
  const looked = new Set<string>();
  const look = async ({ id, objectId }: ReminderPB) => {
    const isInNotes = objectId === documentId;
    if (!isInNotes && !(await isBelow(documentId, objectId))) return;
    const database = await send('GetDatabaseId', { value: viewId });
    if (database.kind === 'failure') return logRefusal(database.failure);
    const table = { database_id: database.value.value };
    const place = isInNotes
      ? { ...table, view_id: viewId, row_id: rowId }
      : { ...table, around_view_id: viewId };
    const named = await reminders.change(id, (reminder) => ({
      ...reminder,
      meta: { ...reminder.meta, ...place },
    }));
    if (named.kind === 'failure') logRefusal(named.failure);
  };
  const lookAtNew = () => {
    for (const reminder of reminders.state.reminders) {
      const { id, meta } = reminder;
      if (!meta.block_id || meta.database_id || looked.has(id)) continue;
      // Noted before the first wait, since the change made by `look` can call this again while it
      // is still under way. An id stays noted after a refusal, so it isn't tried again until the
      // effect starts anew.
      looked.add(id);
      void look(reminder);
    }
  };
  lookAtNew();
  return reminders.subscribe(lookAtNew);
}

/**
 * Climbs from parent to parent. For a page C in B, which is in the notes A, it loads C, then B,
 * and finds A. A view without a parent, or one that can't be loaded, ends the climb with false.
 */
async function isBelow(topId: string, viewId: string): Promise<boolean> {
  const view = await services.get(viewCacheKey).load(viewId);
  if (view.kind === 'failure' || !view.value.parentViewId) return false;
  const { parentViewId } = view.value;
  return parentViewId === topId || isBelow(topId, parentViewId);
}
