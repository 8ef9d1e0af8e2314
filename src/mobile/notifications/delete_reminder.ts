import { services } from '~/base/services.ts';
import type { CoreResult } from '~/bridge/dispatch.ts';
import { takeReminderFromCell } from '~/database/cells/date/change_cell_date.ts';
import { takeReminderFromText } from '~/document/mentions/date/take_reminder_from_text.ts';
import { remindersKey } from '~/notifications/reminders.ts';
import type { ReminderPB } from '~proto/reminder_pb.ts';

/** Deletes a reminder, and has its date name it no more: else that would go on showing a clock. */
export async function deleteReminder({ id, objectId, meta }: ReminderPB): Promise<CoreResult<void>> {
  const { block_id: blockId, row_id: rowId, field_id: fieldId } = meta;
  if (blockId) await takeReminderFromText(objectId, id);
  else if (rowId && fieldId) await takeReminderFromCell({ viewId: objectId, rowId, fieldId }, id);
  return services.get(remindersKey).remove(id);
}
