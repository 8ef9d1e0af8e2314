import { dateOfSeconds, momentOfDay, onDay, secondsOf } from '~/base/calendar_day.ts';
import { makeSuccess } from '~/base/result.ts';
import { services } from '~/base/services.ts';
import { type CoreResult, send, sendAndRead } from '~/bridge/dispatch.ts';
import { type ChosenDate, chooseDay, type DateChange } from '~/notifications/date_picker/chosen_date.ts';
import { makeCellReminder, withOption } from '~/notifications/reminder.ts';
import type { ReminderOption } from '~/notifications/reminder_option.ts';
import { remindersKey } from '~/notifications/reminders.ts';
import type { CellIdPB, DateCellDataPB } from '~proto/cell_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import { cellValue, ifRead } from '../../core/cells/cell_data.ts';
import { readCell } from '../../core/cells/cell_mem_cache.ts';
import { cellTurns, Turns } from '../../core/cells/cell_turns.ts';

type CellId = Pick<CellIdPB, 'viewId' | 'rowId' | 'fieldId'>;

/** What a date cell holds, as the picker of dates takes it. */
export function chosenDate(data: DateCellDataPB | undefined): ChosenDate {
  const { timestamp, endTimestamp, includeTime = false, isRange = false } = data ?? {};
  const momentOf = (seconds: bigint | undefined) => (seconds ? dateOfSeconds(seconds) : undefined);
  return { start: momentOf(timestamp), end: momentOf(endTimestamp), includeTime, isRange };
}

/** Quick taps don't wait for the screen: each choice meets the date as the one before has left it. */
function changeCell(
  cellId: CellId,
  change: (data: DateCellDataPB | undefined) => Promise<CoreResult<void>>,
  turns = cellTurns(),
): Promise<CoreResult<void>> {
  return turns.hold(async (own) => {
    const cell = await sendAndRead(readCell, 'GetCell', cellId);
    if (cell.kind === 'failure') return cell;
    return own.change(cellId, () => change(ifRead(cellValue(cell.value, [FieldType.DateTime]))));
  });
}

export const changeCellDate = (
  cellId: CellId,
  change: (date: ChosenDate) => DateChange,
  turns = cellTurns(),
): Promise<CoreResult<void>> =>
  changeCell(
    cellId,
    (data) => {
      const { start, end, ...switches } = change(chosenDate(data));
      const moments = { date: start && secondsOf(start), endDate: end && secondsOf(end) };
      return send('UpdateDateCell', { cellId, ...moments, ...switches });
    },
    turns,
  );

/** Puts the date on another day, where it keeps its time. A range goes as a whole. */
export const moveCellDate = (cellId: CellId, day: Date): Promise<CoreResult<void>> =>
  changeCell(cellId, (data) => {
    const { start, includeTime } = chosenDate(data);
    const moment = start && includeTime ? onDay(start, day) : momentOfDay(day);
    return send('MoveCalendarEvent', { cellPath: cellId, timestamp: secondsOf(moment) });
  });

/** Its reminder goes with it: one that no date names any more is removed by itself. */
export const clearCellDate = (cellId: CellId, turns = cellTurns()): Promise<CoreResult<void>> =>
  changeCell(cellId, () => send('UpdateDateCell', { cellId, clearFlag: true, reminderId: '' }), turns);

/** Has the date remind no more, if it is this reminder that it names. */
export const takeReminderFromCell = (cellId: CellId, id: string): Promise<CoreResult<void>> =>
  cellTurns().hold(() =>
    changeCell(
      cellId,
      async (data) =>
        data?.reminderId === id ? send('UpdateDateCell', { cellId, reminderId: '' }) : makeSuccess(undefined),
      // Nobody has done anything in the table.
      new Turns(),
    ),
  );

/** Has the date remind at another time, or for the first time. A cell without a date gets today's. */
export const chooseCellReminder = (
  cellId: CellId,
  option: ReminderOption,
  turns = cellTurns(),
): Promise<CoreResult<void>> =>
  changeCell(
    cellId,
    async (data) => {
      if (option === 'none') return send('UpdateDateCell', { cellId, reminderId: '' });
      const now = new Date();
      const date = chosenDate(data);
      const { start: moment = now } = date.start ? date : chooseDay(date, now);
      const reminded = { moment, includeTime: date.includeTime };
      const reminders = services.get(remindersKey);
      const known = reminders.state.reminders.find(({ id }) => id === data?.reminderId);
      if (known) {
        return reminders.change(known.id, (reminder) => withOption(reminder, reminded, option, now));
      }
      const database = await send('GetDatabaseId', { value: cellId.viewId });
      if (database.kind === 'failure') return database;
      const added = makeCellReminder({ ...cellId, databaseId: database.value.value }, reminded, option, now);
      return reminders.add(added, () =>
        send('UpdateDateCell', { cellId, date: secondsOf(moment), reminderId: added.id }),
      );
    },
    turns,
  );
