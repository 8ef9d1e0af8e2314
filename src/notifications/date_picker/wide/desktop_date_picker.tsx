import { MonthDatePicker } from '~/ui_kit/pickers/month_date_picker.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { MenuRow } from '~/ui_kit/wide/menu_row.tsx';
import { ToggleRow } from '~/ui_kit/wide/toggle_row.tsx';
import { chooseTime, switchTime } from '../chosen_date.ts';
import { type DatePickerProps, useDatePicking } from '../use_date_picking.ts';
import css from './desktop_date_picker.module.css';
import { ReminderRow } from './reminder_row.tsx';
import { TimeField } from './time_field.tsx';

/** A date with all that belongs to it, in a popover. */
export function DesktopDatePicker(props: DatePickerProps) {
  const { date, texts, timeFormat, onChanged, offersRange = false, onClear } = props;
  const { start, end, includeTime, isRange } = date;
  const { calendar, switchRange, clear } = useDatePicking(props);
  const fields = [
    { name: 'start', moment: start, day: texts?.date, time: texts?.time },
    { name: 'end', moment: end, day: texts?.endDate, time: texts?.endTime },
  ] as const;
  return (
    <div className={css.picker}>
      {fields.map(
        ({ name, moment, day, time }) =>
          moment &&
          day && (
            <div key={name} className={css.field}>
              <span>{day}</span>
              {includeTime && time !== undefined && (
                <TimeField
                  text={time}
                  onChanged={(time) => onChanged((date) => chooseTime(date, name, time))}
                />
              )}
            </div>
          ),
      )}
      <MonthDatePicker {...calendar} isCompact />
      <div className={css.rows}>
        {offersRange && <ToggleRow title={t('grid.field.isRange')} value={isRange} onChanged={switchRange} />}
        <ToggleRow
          title={t('grid.field.includeTime')}
          value={includeTime}
          onChanged={(includeTime) => onChanged((date) => switchTime(date, includeTime))}
        />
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
