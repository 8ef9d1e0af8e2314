import { useRef, useState } from 'react';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import type { DayRange } from '~/ui_kit/pickers/calendar_month.ts';
import type { TimeOfDay } from '~/ui_kit/pickers/time_wheel.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import type { TimeFormatPB } from '~proto/type_option_pb.ts';
import type { ReminderOption } from '../reminder_option.ts';
import {
  type ChosenDate,
  chooseDay,
  chooseRange,
  chooseTime,
  chooseTyped,
  type DateChange,
  isBackwards,
  moveStart,
  switchTime,
  type TypedDay,
} from './chosen_date.ts';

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
   * Called at once for each choice, with a function to apply to the latest date. The picker shows what its owner holds.
   * `undo` is to be called when the change is refused.
   */
  readonly onChanged: (change: (date: ChosenDate) => DateChange, undo?: () => void) => void;
  readonly reminderOption: ReminderOption;
  readonly onReminderSelected: (option: ReminderOption) => void;
  /** Without it there is always one day. */
  readonly offersRange?: boolean;
  readonly onClear?: () => void;
}

/**
 * Whether a range is chosen. The switch counts at once, also while a busy core hasn't stored it yet: otherwise the next
 * day that is tapped would be a single one.
 */
function useRangeSwitch(stored: boolean): [boolean, (turned: boolean | undefined) => void] {
  const [turned, setTurned] = useState<boolean>();
  const [former, setFormer] = useState(stored);
  if (former !== stored) {
    setFormer(stored);
    setTurned(undefined);
  }
  return [turned ?? stored, setTurned];
}

/** What a picker's calendar shows and does, however it is drawn. */
export function useDatePicking({ date, onChanged, onClear }: DatePickerProps) {
  const { start, end } = date;
  const [isRange, setRange] = useRangeSwitch(date.isRange);
  const [begun, setBegun] = useState<DayRange>();
  /** What the times were before they were left out: whoever changes their mind finds them again. */
  const formerTimes = useRef<Pick<ChosenDate, 'start' | 'end'>>(undefined);
  /** False when it is refused, which a message tells. */
  const changeIfForwards = (change: (date: ChosenDate) => DateChange): boolean => {
    const isForwards = !isBackwards({ ...date, ...change(date), isRange });
    if (isForwards) onChanged(change);
    else showMessage(t('datePicker.endBeforeStart'));
    return isForwards;
  };
  return {
    isRange,
    calendar: {
      selectedDay: start,
      onDaySelected: (day: Date) => onChanged((date) => chooseDay(date, day)),
      range: isRange ? (begun ?? { start, end }) : undefined,
      onRangeSelected: (range: DayRange) => {
        setBegun(range.end ? undefined : range);
        onChanged((date) => chooseRange(date, range));
      },
    },
    setTime: (end: 'start' | 'end', time: TimeOfDay) =>
      changeIfForwards((date) => {
        const change = chooseTime(date, end, time);
        return change.start ? moveStart(date, change.start, !begun) : change;
      }),
    setTyped: (end: 'start' | 'end', typed: TypedDay) => {
      const known = { former: formerTimes.current, hasChosenEnd: !begun };
      const isChanged = changeIfForwards((date) => chooseTyped(date, end, typed, known));
      // A range that has only its start gets the typed day as its start. The next day chosen in the month ends it.
      if (isChanged) setBegun(begun && end === 'start' ? { start: typed.day } : undefined);
      return isChanged;
    },
    switchTime: (includeTime: boolean) => {
      if (!includeTime) formerTimes.current = { start, end };
      onChanged((date) => switchTime(date, includeTime, formerTimes.current));
    },
    switchRange: (isRange: boolean) => {
      // The day that is there begins the range; the next one that is tapped ends it.
      setBegun(isRange && start ? { start } : undefined);
      setRange(isRange);
      onChanged(
        () => ({ isRange }),
        () => setRange(undefined),
      );
    },
    clear: () => {
      setBegun(undefined);
      onClear?.();
    },
  };
}
