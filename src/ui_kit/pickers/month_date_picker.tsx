import { useState } from 'react';
import { StyledText } from '../elements/styled_text.tsx';
import { TapArea } from '../elements/tap_area.tsx';
import { SvgIcon } from '../icons/svg_icon.tsx';
import { dateFormat, t } from '../translations/index.ts';
import { firstDayOf, monthOf, monthsAround } from './calendar_month.ts';
import css from './month_calendar.module.css';
import { MonthCalendar, type MonthCalendarProps } from './month_calendar.tsx';

interface MonthDatePickerProps extends Omit<MonthCalendarProps, 'focusedDay' | 'onPageChanged'> {
  /** For a mouse, which needs less room. */
  readonly isCompact?: boolean;
}

/** The month calendar under the month's name, with buttons to the months beside it. */
export function MonthDatePicker({ isCompact = false, ...props }: MonthDatePickerProps) {
  const [focusedDay, setFocusedDay] = useState(props.selectedDay ?? props.range?.start ?? new Date());
  const month = monthOf(focusedDay);
  const { first, last } = monthsAround(focusedDay, props.selectedDay, props.range?.start, props.range?.end);
  const turn = (step: number) => () => setFocusedDay(firstDayOf(month + step));
  const iconSize = isCompact ? 16 : 24;
  return (
    <div className={css.picker} data-compact={isCompact || undefined}>
      <div className={css.header}>
        <StyledText
          aria-live="polite"
          as="h3"
          fontSize={isCompact ? 13 : 16}
          fontWeight={500}
          color="var(--text-strong)"
        >
          {dateFormat({ year: 'numeric', month: 'long' }).format(focusedDay)}
        </StyledText>
        <TapArea label={t('calendar.navigation.previousMonth')} disabled={month === first} onTap={turn(-1)}>
          <SvgIcon icon="16x/arrow_left" size={iconSize} />
        </TapArea>
        <TapArea label={t('calendar.navigation.nextMonth')} disabled={month === last} onTap={turn(1)}>
          <SvgIcon icon="16x/arrow_right" size={iconSize} />
        </TapArea>
      </div>
      <MonthCalendar {...props} focusedDay={focusedDay} onPageChanged={setFocusedDay} />
    </div>
  );
}
