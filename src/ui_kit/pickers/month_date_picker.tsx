import { useLayoutEffect, useRef, useState } from 'react';
import { StyledText } from '../elements/styled_text.tsx';
import { TapArea } from '../elements/tap_area.tsx';
import { SvgIcon } from '../icons/svg_icon.tsx';
import { dateFormat, t } from '../translations/index.ts';
import { daysShownIn, firstDayOf, isSameDay, monthOf, monthsAround } from './calendar_month.ts';
import { chooseYear } from './choose_year.tsx';
import css from './month_calendar.module.css';
import { MonthCalendar, type MonthCalendarProps } from './month_calendar.tsx';

/** Nobody who is alive was born before. */
const firstBirthday = new Date(1900, 0);

interface MonthDatePickerProps extends Omit<MonthCalendarProps, 'focusedDay' | 'onPageChanged'> {
  /** Brings the month of this day into sight, each time that it is another object. */
  readonly askedDay?: Date | undefined;
  /** For a mouse, which needs less room. */
  readonly isCompact?: boolean;
  /** For those who come with keys: they begin on the chosen day, or on today. */
  readonly takesFocus?: boolean;
}

/** The month calendar under the month's name, with buttons to the months beside it. */
export function MonthDatePicker({
  askedDay,
  isCompact = false,
  takesFocus = false,
  ...props
}: MonthDatePickerProps) {
  const [focusedDay, setFocusedDay] = useState(props.selectedDay ?? props.range?.start ?? new Date());
  const month = monthOf(focusedDay);
  const chosen = [props.selectedDay, props.range?.start, props.range?.end];
  const [followed, follow] = useState(chosen);
  const typed = chosen.find((day, index) => day && !isSameDay(day, followed[index]));
  if (typed) {
    follow(chosen);
    // A day that was chosen here is in sight, and nothing moves.
    const isInSight = daysShownIn(month, props.firstWeekday).some((day) => isSameDay(day, typed));
    if (!isInSight) setFocusedDay(typed);
  }
  const [answered, setAnswered] = useState(askedDay);
  if (askedDay !== answered) {
    setAnswered(askedDay);
    if (askedDay) setFocusedDay(askedDay);
  }
  const { first, last } = monthsAround(focusedDay, props.selectedDay, props.range?.start, props.range?.end);
  const turn = (step: number) => () => setFocusedDay(firstDayOf(month + step));
  const iconSize = isCompact ? 16 : 24;
  const jump = async () => {
    const year = await chooseYear(focusedDay.getFullYear(), firstBirthday);
    if (year !== undefined) setFocusedDay(new Date(year, focusedDay.getMonth(), 1));
  };
  const picker = useRef<HTMLDivElement>(null);
  const [isAwaited] = useState(takesFocus);
  useLayoutEffect(() => {
    if (isAwaited) picker.current!.querySelector<HTMLElement>(':not([inert]) > [tabindex="0"]')?.focus();
  }, [isAwaited]);
  return (
    <div ref={picker} className={css.picker} data-compact={isCompact || undefined}>
      <div className={css.header}>
        <TapArea className={css.title} aria-haspopup="dialog" onTap={() => void jump()}>
          <StyledText
            aria-live="polite"
            as="h3"
            fontSize={isCompact ? 13 : 16}
            fontWeight={500}
            color="var(--text-strong)"
          >
            {dateFormat({ year: 'numeric', month: 'long' }).format(focusedDay)}
          </StyledText>
          <SvgIcon icon="16x/arrow_down" size={isCompact ? 12 : 16} />
        </TapArea>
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
