import type { KeyboardEvent } from 'react';
import { shortcutLetter } from '~/platform/shortcut_letter.ts';
import { MonthDatePicker } from '~/ui_kit/pickers/month_date_picker.tsx';
import { currentWriting, t } from '~/ui_kit/translations/index.ts';
import { MenuRow } from '~/ui_kit/wide/menu_row.tsx';
import { ToggleRow } from '~/ui_kit/wide/toggle_row.tsx';
import type { DateFormatPB } from '~proto/type_option_pb.ts';
import { type DatePickerProps, useDatePicking } from '../use_date_picking.ts';
import { DayField } from './day_field.tsx';
import css from './desktop_date_picker.module.css';
import { ReminderRow } from './reminder_row.tsx';
import { TimeField } from './time_field.tsx';

interface DesktopDatePickerProps extends DatePickerProps {
  readonly dateFormat: DateFormatPB;
  /** Somebody is typing the date already. Otherwise the keys begin in the calendar. */
  readonly isWritten?: boolean;
  /** Reads what was typed as start or end and isn't a plain date. Answers false when it is none at all. */
  readonly onWords: (end: 'start' | 'end', words: string) => Promise<boolean>;
  /** What was typed as the start and is no date. `onUnread` gets such a text when the picker is left. */
  readonly refused?: string | undefined;
  readonly onUnread?: (words: string) => void;
  /** Called when Enter or Tab leads on, as in a table. There, a paste over the calendar fills the table's cells. */
  readonly onLeft?: ((to: 'next' | 'below') => void) | undefined;
}

/** Moves the focus from the calendar to the field when somebody types a digit or letter: they begin a date. */
function writeDayAtOnce(event: KeyboardEvent, takesPastes: boolean): void {
  const { target, currentTarget, key, ctrlKey, metaKey, altKey } = event;
  if (target instanceof HTMLInputElement || altKey) return;
  const isPasting = takesPastes && shortcutLetter(event) === 'v';
  if (ctrlKey || metaKey ? isPasting : /^[\p{L}\p{N}]$/u.test(key))
    currentTarget.querySelector('input')!.focus();
}

/** A date with all that belongs to it, in a popover. */
export function DesktopDatePicker(props: DesktopDatePickerProps) {
  const {
    date,
    texts,
    timeFormat,
    dateFormat,
    isWritten = false,
    onLeft,
    offersRange = false,
    onClear,
  } = props;
  const { includeTime } = date;
  const { isRange, calendar, setTyped, setTime, switchTime, switchRange, clear } = useDatePicking(props);
  const start = {
    name: 'start',
    label: t('grid.field.dateFieldName'),
    day: texts?.date,
    time: texts?.time,
  } as const;
  const last = {
    name: 'end',
    label: t('grid.field.isRange'),
    day: texts?.endDate,
    time: texts?.endTime,
  } as const;
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the keys pressed in the calendar come up to it
    <div className={css.picker} onKeyDown={(event) => writeDayAtOnce(event, !onLeft)}>
      {/* The end has its place from the start: nothing moves under the mouse when its switch is pressed. */}
      {(offersRange ? [start, last] : [start]).map(({ name, label, day = '', time }) => (
        <div key={name} className={css.field}>
          <DayField
            label={label}
            onWanted={name === 'end' && !isRange ? () => switchRange(true) : undefined}
            text={day}
            writing={{ dateFormat, locale: currentWriting() }}
            takesFocus={isWritten && name === 'start'}
            onChanged={(typed) => setTyped(name, typed)}
            onWords={(words) => props.onWords(name, words)}
            {...(name === 'start' && { refused: props.refused, onUnread: props.onUnread })}
            onLeft={onLeft}
          />
          {includeTime && day && time !== undefined && (
            <TimeField text={time} timeFormat={timeFormat} onChanged={(time) => setTime(name, time)} />
          )}
        </div>
      ))}
      <MonthDatePicker {...calendar} isCompact takesFocus={!isWritten} />
      <div className={css.rows}>
        {offersRange && <ToggleRow title={t('grid.field.isRange')} value={isRange} onChanged={switchRange} />}
        <ToggleRow title={t('grid.field.includeTime')} value={includeTime} onChanged={switchTime} />
        <ReminderRow
          option={props.reminderOption}
          timeFormat={timeFormat}
          includeTime={includeTime}
          onSelected={props.onReminderSelected}
        />
        {onClear && <MenuRow title={t('grid.field.clearDate')} onTap={clear} />}
      </div>
    </div>
  );
}
