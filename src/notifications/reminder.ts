import { create } from '@bufbuild/protobuf';
import { dateOfSeconds, secondsOf } from '~/base/calendar_day.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { type ReminderPB, ReminderPBSchema } from '~proto/reminder_pb.ts';
import {
  fittingReminderOption,
  getNotificationDateTime,
  inferReminderOption,
  isReminderOption,
  moveCustomReminder,
  type RemindedDate,
  type ReminderOption,
} from './reminder_option.ts';

/** A cell whose date has a reminder. */
interface RemindedCell {
  readonly viewId: string;
  readonly rowId: string;
  readonly fieldId: string;
  /** By it another view of the table is found when this one is deleted. */
  readonly databaseId: string;
}

/** A new reminder of a cell's date. It counts once it is stored and the cell names it. */
export const makeCellReminder = (
  { viewId, rowId, fieldId, databaseId }: RemindedCell,
  date: RemindedDate,
  option: ReminderOption,
  now: Date,
): ReminderPB =>
  withOption(
    // The reminder itself always has a time of day, also that of a mere day.
    makeReminder(newReminderId(), viewId, {
      include_time: 'true',
      row_id: rowId,
      field_id: fieldId,
      database_id: databaseId,
    }),
    date,
    option,
    now,
  );

export const makeReminder = (id: string, objectId: string, meta: ReminderPB['meta']): ReminderPB =>
  create(ReminderPBSchema, {
    id,
    objectId,
    title: t('reminderNotification.title'),
    message: t('reminderNotification.message'),
    meta,
  });

const letters = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_';

export const newReminderId = (): string =>
  Array.from(crypto.getRandomValues(new Uint8Array(21)), (byte) => letters[byte % 64]).join('');

export const timeOfReminder = ({ scheduledAt }: ReminderPB): Date => dateOfSeconds(scheduledAt);

/** The page that people know the reminder's place by: for a row's notes, the table. */
export const placeOf = ({ objectId, meta }: ReminderPB): string => meta.view_id ?? objectId;

/** The reminder on another page of its table, the same object when it is there already. */
export function placedOn(viewId: string, reminder: ReminderPB): ReminderPB {
  if (placeOf(reminder) === viewId) return reminder;
  const { meta } = reminder;
  return meta.view_id
    ? { ...reminder, meta: { ...meta, view_id: viewId } }
    : { ...reminder, objectId: viewId };
}

/** How the reminder's time was chosen. What says nothing of it is recognised by its time. */
export function optionOf(reminder: ReminderPB, date = knownDate(reminder)): ReminderOption {
  const { option } = reminder.meta;
  if (isReminderOption(option)) return option;
  return date ? inferReminderOption(date, timeOfReminder(reminder)) : 'custom';
}

/** The date that the reminder's time was worked out from. */
function knownDate({ meta }: ReminderPB): RemindedDate | undefined {
  const { date = '', date_includes_time } = meta;
  // Another program may have written it.
  if (!/^-?\d{1,12}$/.test(date)) return undefined;
  return { moment: dateOfSeconds(BigInt(date)), includeTime: date_includes_time === 'true' };
}

/** The reminder at another distance to its date. */
export const withOption = (
  reminder: ReminderPB,
  date: RemindedDate,
  option: ReminderOption,
  now: Date,
): ReminderPB => scheduled(reminder, date, option, getNotificationDateTime(option, date), now);

/**
 * The reminder as its date wants it, the same object when that is how it is. Nobody may know any more when the
 * date was changed: then it still comes, though late, if its time has passed since.
 */
export function inStepWith(
  wanted: RemindedDate,
  reminder: ReminderPB,
  changedAt: Date | undefined,
): ReminderPB {
  // A reminder knows whole seconds. The rest of a second is no change of the date.
  const date = { ...wanted, moment: dateOfSeconds(secondsOf(wanted.moment)) };
  const before = knownDate(reminder);
  const isSame = before?.includeTime === date.includeTime && +before.moment === +date.moment;
  if (isSame && reminder.isAck) return reminder;
  const known = optionOf(reminder, before ?? date);
  const option =
    before?.includeTime === date.includeTime ? known : fittingReminderOption(known, date.includeTime);
  const time =
    option === 'custom'
      ? moveCustomReminder(timeOfReminder(reminder), before ?? date, date)
      : // Nine in the morning is where the reader is: another time zone moves it, too.
        getNotificationDateTime(option, date);
  if (isSame && +time === +timeOfReminder(reminder)) return reminder;
  return scheduled(reminder, date, option, time, isSame ? undefined : changedAt);
}

function scheduled(
  reminder: ReminderPB,
  date: RemindedDate,
  option: ReminderOption,
  time: Date,
  now: Date | undefined,
): ReminderPB {
  // One that is put into the past doesn't come any more.
  const isOver = now !== undefined && time < now;
  return {
    ...reminder,
    scheduledAt: secondsOf(time),
    isAck: isOver,
    isRead: isOver && reminder.isRead,
    meta: {
      ...reminder.meta,
      option,
      date: String(secondsOf(date.moment)),
      date_includes_time: String(date.includeTime),
    },
  };
}
