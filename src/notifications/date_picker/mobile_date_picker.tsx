import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { NuvexOptionTile } from '~/ui_kit/option_tile/nuvex_option_tile.tsx';
import { MonthDatePicker } from '~/ui_kit/pickers/month_date_picker.tsx';
import { TimeWheel } from '~/ui_kit/pickers/time_wheel.tsx';
import { openSheet } from '~/ui_kit/sheet/open_sheet.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { TimeFormatPB } from '~proto/type_option_pb.ts';
import { timeOf } from './chosen_date.ts';
import css from './mobile_date_picker.module.css';
import { ReminderSelector } from './reminder_selector.tsx';
import { type DatePickerProps, useDatePicking } from './use_date_picking.ts';

/** A date with all that belongs to it: its time, its end and its reminder. */
export function MobileDatePicker(props: DatePickerProps) {
  const { date, texts, timeFormat, offersRange = false, onClear } = props;
  const { start, end, includeTime, isRange } = date;
  const { calendar, setTime, switchTime, switchRange, clear } = useDatePicking(props);
  const uses24Hours = timeFormat === TimeFormatPB.TwentyFourHour;
  const fields = [
    { name: 'start', moment: start, day: texts?.date, time: texts?.time },
    { name: 'end', moment: end, day: texts?.endDate, time: texts?.endTime },
  ] as const;

  return (
    <div className={css.picker}>
      {start && (
        <div className={css.fields}>
          {fields.map(
            ({ name, moment, day, time }) =>
              moment &&
              day && (
                <DateTimeField
                  key={name}
                  day={day}
                  time={includeTime ? time : undefined}
                  onTap={() =>
                    void openSheet(
                      () => (
                        <TimeWheel
                          time={timeOf(moment)}
                          uses24Hours={uses24Hours}
                          onPicked={(time) => setTime(name, time)}
                        />
                      ),
                      { title: day, withDragHandle: true, withHeader: true, withDoneButton: true },
                    )
                  }
                />
              ),
          )}
        </div>
      )}
      <div className={css.calendar}>
        <MonthDatePicker {...calendar} />
      </div>
      <div>
        {offersRange && (
          <NuvexOptionTile.Toggle title={t('grid.field.isRange')} value={isRange} onChanged={switchRange} />
        )}
        <NuvexOptionTile.Toggle
          title={t('grid.field.includeTime')}
          value={includeTime}
          showTopBorder={!offersRange}
          onChanged={switchTime}
        />
      </div>
      <ReminderSelector
        option={props.reminderOption}
        timeFormat={timeFormat}
        includeTime={includeTime}
        onSelected={props.onReminderSelected}
      />
      {onClear && <NuvexOptionTile.Text title={t('grid.field.clearDate')} onTap={clear} />}
    </div>
  );
}

interface DateTimeFieldProps {
  day: string;
  /** Without it there is nothing to tap. */
  time: string | undefined;
  onTap: () => void;
}

function DateTimeField({ day, time, onTap }: DateTimeFieldProps) {
  if (time === undefined) {
    return (
      <div className={css.field}>
        <StyledText fontSize={15} overflow="ellipsis">
          {day}
        </StyledText>
      </div>
    );
  }
  return (
    <TapArea className={css.field} aria-haspopup="dialog" onTap={onTap}>
      <StyledText fontSize={15} textAlign="center" overflow="ellipsis">
        {day}
      </StyledText>
      <StyledText fontSize={15} textAlign="center" overflow="ellipsis">
        {time}
      </StyledText>
    </TapArea>
  );
}
