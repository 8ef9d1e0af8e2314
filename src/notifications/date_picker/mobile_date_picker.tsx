import { type RefObject, useLayoutEffect, useRef, useState } from 'react';
import { scrollersAround } from '~/ui_kit/elements/scrollers_around.ts';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { NuvexOptionTile } from '~/ui_kit/option_tile/nuvex_option_tile.tsx';
import { MonthDatePicker } from '~/ui_kit/pickers/month_date_picker.tsx';
import { TimeWheel } from '~/ui_kit/pickers/time_wheel.tsx';
import { openSheet, type SheetOptions } from '~/ui_kit/sheet/open_sheet.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { TimeFormatPB } from '~proto/type_option_pb.ts';
import { timeOf } from './chosen_date.ts';
import css from './mobile_date_picker.module.css';
import { ReminderSelector } from './reminder_selector.tsx';
import { type DatePickerProps, useDatePicking } from './use_date_picking.ts';

/** How the sheet looks that holds a `MobileDatePicker`: as high as its rows. */
export const dateSheet = {
  withDragHandle: true,
  withHeader: true,
  withCloseButton: true,
  withoutEndSpace: true,
  endsInRow: true,
} satisfies SheetOptions;

/** A date with all that belongs to it: its time, its end and its reminder. */
export function MobileDatePicker(props: DatePickerProps) {
  const { date, texts, timeFormat, offersRange = false, onClear } = props;
  const { start, end, includeTime } = date;
  const { isRange, calendar, setTime, switchTime, switchRange, clear } = useDatePicking(props);
  const uses24Hours = timeFormat === TimeFormatPB.TwentyFourHour;
  const month = useRef<HTMLDivElement>(null);
  const [askedDay, setAskedDay] = useState<Date>();
  const switches = useRef<HTMLDivElement>(null);
  const holding = useStill(switches, isRange, includeTime);
  const fields = [
    {
      name: 'start',
      label: t('grid.field.dateFieldName'),
      moment: start,
      day: texts?.date,
      time: texts?.time,
    },
    { name: 'end', label: t('grid.field.isRange'), moment: end, day: texts?.endDate, time: texts?.endTime },
  ] as const;

  return (
    <div className={css.picker}>
      {/* Shown without a date, too: otherwise the first tap on a day would move the month under the next one. */}
      <div className={css.fields}>
        {fields.slice(0, isRange ? 2 : 1).map(({ name, label, moment, day, time }) => (
          <DateTimeField
            key={name}
            label={label}
            day={moment && day}
            time={includeTime ? time : undefined}
            onDayTapped={() => {
              setAskedDay(new Date(moment!));
              month.current!.scrollIntoView({ block: 'nearest' });
            }}
            onTimeTapped={() =>
              void openSheet(
                () => (
                  <TimeWheel
                    time={timeOf(moment!)}
                    uses24Hours={uses24Hours}
                    onPicked={(time) => setTime(name, time)}
                  />
                ),
                { title: day, withDragHandle: true, withHeader: true, withDoneButton: true },
              )
            }
          />
        ))}
      </div>
      <div ref={month} className={css.calendar}>
        <MonthDatePicker {...calendar} askedDay={askedDay} />
      </div>
      <div ref={switches}>
        {offersRange && (
          <NuvexOptionTile.Toggle
            title={t('grid.field.isRange')}
            value={isRange}
            onChanged={holding(switchRange)}
          />
        )}
        <NuvexOptionTile.Toggle
          title={t('grid.field.includeTime')}
          value={includeTime}
          showTopBorder={!offersRange}
          onChanged={holding(switchTime)}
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

/**
 * Keeps the switches and the month where they are on the screen when a switch adds something above them: the sheet
 * scrolls along. Returns a function that wraps what a switch changes.
 */
function useStill(switches: RefObject<HTMLElement | null>, isRange: boolean, includeTime: boolean) {
  const held = useRef<number>(undefined);
  const top = () => switches.current!.getBoundingClientRect().top;
  // biome-ignore lint/correctness/useExhaustiveDependencies: once a switch has turned
  useLayoutEffect(() => {
    if (held.current === undefined) return;
    scrollersAround(switches.current!)[0]?.scrollBy({ top: top() - held.current });
    held.current = undefined;
  }, [isRange, includeTime]);
  return (change: (value: boolean) => void) => (value: boolean) => {
    held.current = top();
    change(value);
  };
}

interface DateTimeFieldProps {
  /** Stands there as long as no day is chosen. */
  label: string;
  /** Undefined or empty as long as none is chosen. */
  day: string | undefined;
  /** Undefined for a mere day. */
  time: string | undefined;
  /** Shows the day's month in the calendar. */
  onDayTapped: () => void;
  onTimeTapped: () => void;
}

/** Says what is chosen. Without a date there is nothing to tap, and no frame. */
function DateTimeField({ label, day, time, onDayTapped, onTimeTapped }: DateTimeFieldProps) {
  if (!day) {
    return (
      <div className={css.label}>
        <StyledText fontSize={15} color="var(--text-2)" overflow="ellipsis">
          {label}
        </StyledText>
      </div>
    );
  }
  return (
    <div className={css.field}>
      <TapArea onTap={onDayTapped}>
        <StyledText fontSize={15} overflow="ellipsis">
          {day}
        </StyledText>
      </TapArea>
      {time && (
        <TapArea aria-haspopup="dialog" onTap={onTimeTapped}>
          <StyledText fontSize={15} overflow="ellipsis">
            {time}
          </StyledText>
        </TapArea>
      )}
    </div>
  );
}
