import { useState } from 'react';
import type { DayRange } from '~/ui_kit/pickers/calendar_month.ts';
import type { TimeFormatPB } from '~proto/type_option_pb.ts';
import type { ReminderOption } from '../reminder_option.ts';
import { type ChosenDate, chooseDay, chooseRange, type DateChange } from './chosen_date.ts';

/** A date in words, as its owner writes it. */
interface DateTexts {
  readonly date: string;
  readonly time: string;
  readonly endDate?: string;
  readonly endTime?: string;
}

export interface DatePickerProps {
  readonly date: ChosenDate;
  /** Undefined without a date. */
  readonly texts: DateTexts | undefined;
  readonly timeFormat: TimeFormatPB;
  /**
   * Called at once for each choice, with what it makes of the date as it then is. The picker shows what its
   * owner holds.
   */
  readonly onChanged: (change: (date: ChosenDate) => DateChange) => void;
  readonly reminderOption: ReminderOption;
  readonly onReminderSelected: (option: ReminderOption) => void;
  /** Without it there is always one day. */
  readonly offersRange?: boolean;
  readonly onClear?: () => void;
}

/** What a picker's calendar shows and does, however it is drawn. */
export function useDatePicking({ date, onChanged, onClear }: DatePickerProps) {
  const { start, end, isRange } = date;
  const [begun, setBegun] = useState<DayRange>();
  return {
    calendar: {
      selectedDay: start,
      onDaySelected: (day: Date) => onChanged((date) => chooseDay(date, day)),
      range: isRange ? (begun ?? { start, end }) : undefined,
      onRangeSelected: (range: DayRange) => {
        setBegun(range.end ? undefined : range);
        onChanged((date) => chooseRange(date, range));
      },
    },
    switchRange: (isRange: boolean) => {
      // The day that is there begins the range; the next one that is tapped ends it.
      setBegun(isRange && start ? { start } : undefined);
      onChanged(() => ({ isRange }));
    },
    clear: () => {
      setBegun(undefined);
      onClear?.();
    },
  };
}
