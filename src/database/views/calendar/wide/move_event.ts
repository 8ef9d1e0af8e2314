import { isSameDay } from '~/ui_kit/pickers/calendar_month.ts';
import { moveCellDate } from '../../../cells/date/change_cell_date.ts';
import type { DatabaseController } from '../../../core/database_controller.ts';

/** Puts an event on another day, where it keeps its time of day. */
export async function moveEvent(database: DatabaseController, rowId: string, day: Date): Promise<void> {
  const { viewId, state } = database;
  const fieldId = state.layoutSetting?.calendar?.fieldId;
  const date = state.events.get(rowId)?.date;
  if (!fieldId || !date || isSameDay(date, day)) return;
  await database.moveEvent({ rowId, day }, moveCellDate({ viewId, rowId, fieldId }, day));
}
