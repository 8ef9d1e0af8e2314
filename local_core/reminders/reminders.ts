import { fromBinary } from '@bufbuild/protobuf';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { type ReminderPB, ReminderPBSchema } from '~proto/reminder_pb.ts';
import { encode } from '../engine/encoded.ts';
import type { Handlers } from '../engine/handlers.ts';
import { checkRecord } from '../engine/length_limits.ts';
import { refuse } from '../engine/refusal.ts';
import type { Store } from '../store/store.ts';
import { currentUser } from '../users/session.ts';

/** Plain records under ids that the screens choose. The screens keep their list from the answers. */
export const reminders: Handlers = {
  GetAllReminders({ store }) {
    const sql = 'SELECT record FROM reminders WHERE user_id = ? ORDER BY place';
    const records = store.column<Uint8Array>(sql, currentUser(store).userId);
    return { items: records.map((record) => fromBinary(ReminderPBSchema, record)) };
  },

  // Two open pages may both create the same reminder.
  CreateReminder({ store }, reminder) {
    if (!reminder.id) refuse(ErrorCode.InvalidParams, 'A reminder needs an id.');
    if (replace(store, reminder)) return;
    const record = checkRecord(encode(ReminderPBSchema, reminder));
    const { userId } = currentUser(store);
    store.run('INSERT INTO reminders (user_id, id, record) VALUES (?, ?, ?)', userId, reminder.id, record);
  },

  UpdateReminder({ store }, reminder) {
    // Or a late update would bring back a reminder that was removed.
    if (!replace(store, reminder)) refuse(ErrorCode.RecordNotFound, 'This reminder no longer exists.');
  },

  RemoveReminder({ store }, { id }) {
    store.run('DELETE FROM reminders WHERE user_id = ? AND id = ?', currentUser(store).userId, id);
  },
};

/** Whether there was a reminder to replace. */
function replace(store: Store, reminder: ReminderPB): boolean {
  const sql = 'UPDATE reminders SET record = ? WHERE user_id = ? AND id = ?';
  const record = checkRecord(encode(ReminderPBSchema, reminder));
  return store.run(sql, record, currentUser(store).userId, reminder.id) > 0;
}
