/*
 * Draws one month of a calendar database, with a header to turn months, jump to a year, return to
 * today and open the events without a date. All of these but the last set focusedDay, from which
 * the month, its title and the limits of turning follow. The store's events are sorted into days
 * once per change, and both forms of the month read from that. Which form is drawn depends on the
 * wide part: the wide month if it is there, a sign of waiting while it is awaited, and otherwise
 * the small calendar with dots.
 */
import { useEffect, useMemo, useState } from 'react';
import { useStore } from '~/base/react.ts';
import { classes } from '~/ui_kit/elements/classes.ts';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { Waiting } from '~/ui_kit/elements/waiting.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { firstDayOf, monthOf } from '~/ui_kit/pickers/calendar_month.ts';
import { chooseYear } from '~/ui_kit/pickers/choose_year.tsx';
import { MonthCalendar, type MonthCalendarProps } from '~/ui_kit/pickers/month_calendar.tsx';
import { usePage } from '~/ui_kit/stack/use_page.ts';
import { dateFormat, t } from '~/ui_kit/translations/index.ts';
import { useWidePart, WidePart } from '~/ui_kit/wide/use_wide_part.ts';
import type { DatabaseController } from '../../core/database_controller.ts';
import css from './calendar.module.css';
import { daysOfEvents } from './days_of_events.ts';
import { addEvent, openDay } from './open_day.ts';
import { openUnscheduledEvents } from './unscheduled_events.tsx';

/** The core's last year. */
const lastMonth = monthOf(new Date(9999, 11));

/**
 * Made once for the module, so the import is shared by all calendars. The wide month's code is
 * imported dynamically and isn't part of what this module loads at the start.
 */
const wideMonth = new WidePart(async () => (await import('./wide/wide_month.tsx')).WideMonth);

interface CalendarMonthProps {
  readonly database: DatabaseController;
  readonly isEmbedded: boolean;
}

/** A month with a dot on each day that has events, or with the events themselves where there is room for them. */
export function CalendarMonth({ database, isEmbedded }: CalendarMonthProps) {
  const { viewId } = database;
  const events = useStore(database, (state) => state.events);
  const setting = useStore(database, (state) => state.layoutSetting?.calendar);
  const days = useMemo(() => daysOfEvents(events), [events]);
  const page = usePage();
  // Runs on the first render alone. A month kept for this view is opened at its first day; without
  // one the calendar starts today.
  const [focusedDay, setFocusedDay] = useState(() => {
    const month = page.kept<number>(viewId);
    return month === undefined ? new Date() : firstDayOf(month);
  });
  const month = monthOf(focusedDay);
  const isThisMonth = month === monthOf(new Date());
  // The present month isn't kept: after a reload in the next month, the page shows that one.
  useEffect(() => (isThisMonth ? undefined : page.keep(viewId, month)), [page, viewId, month, isThisMonth]);
  // The first month is the lowest of 0, the month of the earliest event and the month on show, so
  // the open month is never before the limit. With -5 on show and the earliest event in -8, one
  // can turn back to -8; without events, -5 itself is the first.
  const months = { first: Math.min(0, monthOf(days.first ?? focusedDay), month), last: lastMonth };
  // Months are consecutive numbers, so a step across the end of a year needs no special case.
  // Going to a first day also avoids skipping: a month added to 31 January would land in March.
  const turn = (step: number) => () => setFocusedDay(firstDayOf(month + step));
  const jump = async () => {
    const year = await chooseYear(focusedDay.getFullYear(), days.first);
    // The day is set to 1 because the chosen year may lack the focused one: 29 February 2024 taken
    // to 2025 would become 1 March. Without a chosen year the calendar stays where it is.
    if (year !== undefined) setFocusedDay(new Date(year, focusedDay.getMonth(), 1));
  };
  const count = days.withoutDate.length;
  const monthNames = dateFormat({ year: 'numeric', month: 'long' });
  // The names of all twelve months of the focused year go, one to a line, into the empty element
  // in the title. The visible name changes its length from month to month, and the arrows beside
  // it must not move with that.
  const namesOfYear = Array.from({ length: 12 }, (_, month) =>
    monthNames.format(new Date(focusedDay.getFullYear(), month)),
  );
  const { part: WideMonth, isAwaited } = useWidePart(wideMonth);
  // Shared by the small and the wide calendar, so both turn, limit and describe the days alike.
  // Turning inside the calendar comes back through onPageChanged to the same state that the
  // header's buttons set. Until the setting is known, the week starts with day 0.
  const shown: MonthCalendarProps = {
    isPage: true,
    focusedDay,
    onPageChanged: setFocusedDay,
    months,
    firstWeekday: setting?.firstDayOfWeek ?? 0,
    // Puts into words what a dot shows only to the eye. A day without events gives undefined
    // instead of a count of 0.
    describe: (day) => {
      const count = days.on(day).length;
      return count > 0 ? t('calendar.eventCount', { count }) : undefined;
    },
    onDaySelected: (day) => void openDay(viewId, day),
  };

  return (
    <div data-below-bar="" className={classes(css.calendar, isEmbedded && WideMonth && css.embeddedCards)}>
      <header className={css.header}>
        <TapArea className={css.title} aria-haspopup="dialog" onTap={() => void jump()}>
          <StyledText aria-live="polite" as="h2" fontSize={16} fontWeight={500} overflow="ellipsis">
            {monthNames.format(focusedDay)}
          </StyledText>
          <SvgIcon icon="16x/arrow_down" size={18} />
          <i className={css.room} data-names={namesOfYear.join('\n')} />
        </TapArea>
        <div className={css.turning}>
          <TapArea
            label={t('calendar.navigation.previousMonth')}
            disabled={month === months.first}
            onTap={turn(-1)}
          >
            <SvgIcon icon="16x/arrow_left" size={20} />
          </TapArea>
          <TapArea
            className={css.today}
            label={t('calendar.navigation.jumpToday')}
            onTap={() => setFocusedDay(new Date())}
          >
            {t('calendar.navigation.today')}
          </TapArea>
          <TapArea label={t('calendar.navigation.nextMonth')} disabled={month === lastMonth} onTap={turn(1)}>
            <SvgIcon icon="16x/arrow_right" size={20} />
          </TapArea>
        </div>
        <TapArea
          className={css.withoutDate}
          aria-description={t('calendar.settings.noDateHint', { count })}
          disabled={count === 0}
          onTap={() => void openUnscheduledEvents(database)}
        >
          {`${t('calendar.settings.noDateTitle')} (${count})`}
        </TapArea>
      </header>
      {isAwaited && <Waiting />}
      {WideMonth && <WideMonth database={database} days={days} month={shown} />}
      {!isAwaited && !WideMonth && (
        <MonthCalendar
          {...shown}
          marksOf={(day) => days.on(day).length > 0 && <i data-sample className={css.dot} />}
          onDayHeld={(day) => addEvent(database, day)}
        />
      )}
    </div>
  );
}
