import { useStore } from '~/base/react.ts';
import { services } from '~/base/services.ts';
import type { CoreResult } from '~/bridge/dispatch.ts';
import { readTypeOption } from '~/bridge/protocol/type_options.ts';
import type { DateChange } from '~/notifications/date_picker/chosen_date.ts';
import { MobileDatePicker } from '~/notifications/date_picker/mobile_date_picker.tsx';
import type { DatePickerProps } from '~/notifications/date_picker/use_date_picking.ts';
import { optionOf } from '~/notifications/reminder.ts';
import { remindersKey } from '~/notifications/reminders.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { takeBackRefused } from '~/ui_kit/draft_text_field/draft.ts';
import { FieldType } from '~proto/field_pb.ts';
import { TimeFormatPB } from '~proto/type_option_pb.ts';
import { useShownCell } from '../../core/use_database.ts';
import type { CellProps } from '../cell_kind.ts';
import { idsOf, textPlaceOf } from '../ids_of_cell.ts';
import { changeCellDate, chooseCellReminder, chosenDate, clearCellDate } from './change_cell_date.ts';

/** What a picker needs to change the date in a cell. Each choice is stored at once. */
export function useCellDate(cell: CellProps): DatePickerProps {
  const data = useShownCell(cell, FieldType.DateTime);
  const reminder = useStore(services.get(remindersKey), ({ reminders }) =>
    reminders.find(({ id }) => id === data?.reminderId),
  );
  const cellId = idsOf(cell);
  /** Whoever chooses a date has mended what was typed there and is none. It stands there until then, for undo to know it. */
  const mend = async (change: Promise<CoreResult<void>>, hasDay = () => true) => {
    if ((await change).kind === 'success' && hasDay()) takeBackRefused(textPlaceOf(cell));
  };
  /** A mere switch, such as for the time, mends nothing. */
  const changeDate: DatePickerProps['onChanged'] = (change, undo) => {
    let changed: DateChange = {};
    const sent = changeCellDate(cellId, (date) => {
      changed = change(date);
      return changed;
    });
    void mend(runCommand(sent, { undo }), () => changed.start !== undefined);
  };
  const { timeFormat = TimeFormatPB.TwentyFourHour } =
    readTypeOption(cell.field.field, FieldType.DateTime) ?? {};
  return {
    date: chosenDate(data),
    texts: data,
    timeFormat,
    offersRange: true,
    onChanged: changeDate,
    reminderOption: reminder ? optionOf(reminder) : 'none',
    onReminderSelected: (option) => void runCommand(chooseCellReminder(cellId, option)),
    onClear: () => void mend(runCommand(clearCellDate(cellId))),
  };
}

export const DateCellEditor = (cell: CellProps) => <MobileDatePicker {...useCellDate(cell)} />;
