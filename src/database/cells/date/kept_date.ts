/*
 * Takes a cell's date out as a plain value and puts such a value into a cell. keepDate joins the
 * cell's data with the reminder that the shared reminders state has for it. giveDate writes the
 * date first and then the reminder, both in the turns that its caller hands over.
 */
import { services } from '~/base/services.ts';
import type { CoreResult } from '~/bridge/dispatch.ts';
import type { ChosenDate } from '~/notifications/date_picker/chosen_date.ts';
import { optionOf } from '~/notifications/reminder.ts';
import type { ReminderOption } from '~/notifications/reminder_option.ts';
import { remindersKey } from '~/notifications/reminders.ts';
import type { CellIdPB, DateCellDataPB } from '~proto/cell_pb.ts';
import type { Turns } from '../../core/cells/cell_turns.ts';
import { changeCellDate, chooseCellReminder, chosenDate, clearCellDate } from './change_cell_date.ts';

/** A date that a cell held, and when it reminded: the reminder itself goes with the date. */
export interface KeptDate {
  readonly date: ChosenDate;
  readonly reminds: ReminderOption;
}

/** Undefined without a date. */
export function keepDate(held: DateCellDataPB | undefined): KeptDate | undefined {
  if (!held?.timestamp) return undefined;
  const { reminders } = services.get(remindersKey).state;
  const reminder = reminders.find(({ id }) => id === held.reminderId);
  // A reminder id that the state doesn't list counts as 'none', just as a date without one does.
  return { date: chosenDate(held), reminds: reminder ? optionOf(reminder) : 'none' };
}

export async function giveDate(
  cellId: Pick<CellIdPB, 'viewId' | 'rowId' | 'fieldId'>,
  kept: KeptDate | undefined,
  turns: Turns,
): Promise<CoreResult<void>> {
  if (!kept) return clearCellDate(cellId, turns);
  const given = await changeCellDate(cellId, () => kept.date, turns);
  // The reminder is chosen only once the date is stored, as it belongs to that date.
  return given.kind === 'failure' ? given : chooseCellReminder(cellId, kept.reminds, turns);
}
