import { services } from '~/base/services.ts';
import { openRow } from '~/database/views/row/open_row.ts';
import { timeOfReminder } from '~/notifications/reminder.ts';
import { remindersKey } from '~/notifications/reminders.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { navigate } from '~/ui_kit/stack/navigation.ts';
import { showsTable } from '~/workspace/pages/page_kinds.ts';
import { pushViewPage } from '~/workspace/pages/push_view_page.ts';
import { type View, viewCacheKey } from '~/workspace/views/view_cache.ts';

/**
 * Leads from a reminder to its place: the page, and there the row or the block. A notice that stands for several
 * names none of them, and leads to their list.
 */
export async function openReminder(id: string): Promise<void> {
  const reminders = services.get(remindersKey);
  const reminder = await reminders.find(id);
  if (!reminder) {
    await navigate('/notifications');
    return;
  }
  void reminders.update({ id, isRead: timeOfReminder(reminder) < new Date() });
  const { row_id: rowId, block_id: blockId, view_id: tableId } = reminder.meta;
  const views = services.get(viewCacheKey);
  // Without their table, a row's notes are a page by themselves.
  const ofNotes = tableId ? await views.load(tableId) : undefined;
  const loaded = ofNotes?.kind === 'success' ? ofNotes : await runCommand(views.load(reminder.objectId));
  if (loaded.kind === 'failure') return;
  const view = loaded.value;
  if (!showsTable(view)) {
    await pushViewPage(view, blockId ? { blockId } : {});
    return;
  }
  const table = await tableAround(view);
  void pushViewPage(table, { ...(rowId && { rowId }), ...(table.id !== view.id && { tabId: view.id }) });
  if (rowId) await openRow({ viewId: view.id, rowId });
}

/** A view that is a tab of a table opens in that table's page. */
async function tableAround(view: View): Promise<View> {
  const parent = await services.get(viewCacheKey).load(view.parentViewId);
  return parent.kind === 'success' && showsTable(parent.value) ? tableAround(parent.value) : view;
}
