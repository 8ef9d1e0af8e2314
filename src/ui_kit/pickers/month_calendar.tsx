import { Fragment, type KeyboardEvent, type ReactNode, type TouchEvent, useRef, useState } from 'react';
import { useStore } from '~/base/react.ts';
import { today as currentDay } from '~/base/today.ts';
import { isBrowsersKey } from '~/platform/is_browsers_key.ts';
import { TapArea, type TapAreaProps } from '../elements/tap_area.tsx';
import { useHold } from '../elements/use_hold.ts';
import { dateFormat } from '../translations/index.ts';
import {
  compareDays,
  type DayRange,
  daysShownIn,
  extendRange,
  firstDayOf,
  isSameDay,
  monthOf,
  monthsAround,
  weekdayNames,
} from './calendar_month.ts';
import css from './month_calendar.module.css';

/** A day as one of the months shows it. */
export interface ShownDay {
  readonly day: Date;
  /** The month that shows it, counted from January 1970. */
  readonly month: number;
  /** Its date in words. */
  readonly name: string;
  /** Its number, as a button that fills its place. */
  readonly button: ReactNode;
  /** False in the months beside the one in sight, which may come into sight next. */
  readonly isInSight: boolean;
  /** Of the days of a month, the Tab key leads to one; the arrow keys lead to the others. */
  readonly isEntry: boolean;
}

export interface MonthCalendarProps {
  /** The day whose month is in sight. */
  focusedDay: Date;
  /** The person has turned to another month. */
  onPageChanged: (focusedDay: Date) => void;
  selectedDay?: Date | undefined;
  onDaySelected?: (day: Date) => void;
  /** Given a range, the calendar marks and picks one instead of a single day. */
  range?: DayRange | undefined;
  onRangeSelected?: (range: DayRange) => void;
  /** The day with which weeks begin, counted from Sunday. */
  firstWeekday?: number;
  /** How far it goes, where that isn't worked out from the days. */
  months?: { readonly first: number; readonly last: number };
  /** Fills its place, and gives each day room for what `marksOf` draws below its number. */
  isPage?: boolean;
  marksOf?: (day: Date) => ReactNode;
  /** Draws a day with more around its button: one element, which fills the day's place. */
  drawDay?: (shown: ShownDay) => ReactNode;
  /** What a screen reader says of a day, behind its date. */
  describe?: (day: Date) => string | undefined;
  /** A finger has rested on a day, or the second mouse button was pressed. */
  onDayHeld?: (day: Date) => void;
}

/** The days of a month under the names of the weekdays. A swipe turns to the month beside it. */
export function MonthCalendar(props: MonthCalendarProps) {
  const { focusedDay, onPageChanged, selectedDay, range, firstWeekday, isPage = false } = props;
  const month = monthOf(focusedDay);
  const { first, last } = props.months ?? monthsAround(focusedDay, selectedDay, range?.start, range?.end);
  const days = daysShownIn(month, firstWeekday);
  const near = [month - 1, month, month + 1].filter((other) => other >= first && other <= last);
  const week = days.slice(0, 7);
  const names = weekdayNames(week, !isPage);
  const swipe = useSwipe((step) => {
    const next = month + step;
    if (next >= first && next <= last) onPageChanged(firstDayOf(next));
  });

  return (
    <div className={css.calendar} data-page={isPage || undefined} data-own-swipes {...swipe}>
      <div className={css.weekdays} aria-hidden>
        {week.map((day, index) => (
          <span key={day.getDay()}>{names[index]}</span>
        ))}
      </div>
      <div
        className={css.window}
        style={isPage ? undefined : { blockSize: `calc(${days.length / 7} * var(--day-height))` }}
      >
        <div className={css.track} style={{ '--month': month } as object}>
          {near.map((shown) => (
            <Month key={shown} {...props} month={shown} isInSight={shown === month} />
          ))}
        </div>
      </div>
    </div>
  );
}

interface MonthProps extends MonthCalendarProps {
  month: number;
  isInSight: boolean;
}

const steps: Record<string, number> = { ArrowLeft: -1, ArrowRight: 1, ArrowUp: -7, ArrowDown: 7 };

function Month({ month, isInSight, ...calendar }: MonthProps) {
  const { selectedDay, onDaySelected, range, onRangeSelected, firstWeekday, marksOf, drawDay, describe } =
    calendar;
  const names = dateFormat({ dateStyle: 'full' });
  const today = useStore(currentDay);
  const days = daysShownIn(month, firstWeekday);
  const [walkedTo, setWalkedTo] = useState<Date>();
  const marked = range?.start ?? selectedDay;
  const own = (wanted: Date | undefined) =>
    days.find((day) => monthOf(day) === month && isSameDay(day, wanted));
  const entry =
    days.find((day) => isSameDay(day, walkedTo)) ?? own(marked) ?? own(today) ?? firstDayOf(month);

  const select = (day: Date) => {
    if (range) onRangeSelected?.(extendRange(range, day));
    else onDaySelected?.(day);
  };
  const onKeyDown = (event: KeyboardEvent<HTMLDivElement>) => {
    const buttons = [...event.currentTarget.querySelectorAll<HTMLElement>(`.${css.day}`)];
    const place = buttons.indexOf(event.target as HTMLElement);
    const isReversed = event.currentTarget.matches(':dir(rtl)') && event.key.match(/Left|Right/);
    const step = (steps[event.key] ?? 0) * (isReversed ? -1 : 1);
    if (!step || place < 0 || isBrowsersKey(event)) return;
    event.preventDefault();
    buttons[place + step]?.focus();
  };

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the keys pressed on its buttons come up to it
    <div
      className={css.month}
      style={{ '--place': month, '--weeks': days.length / 7 } as object}
      inert={!isInSight}
      onKeyDown={onKeyDown}
      onFocus={({ currentTarget, target }) =>
        setWalkedTo(days[[...currentTarget.children].findIndex((place) => place.contains(target))])
      }
    >
      {days.map((day) => {
        const isEnd = range
          ? isSameDay(day, range.start) || isSameDay(day, range.end)
          : isSameDay(day, selectedDay);
        const isWithin =
          range?.start && range.end && compareDays(day, range.start) >= 0 && compareDays(day, range.end) <= 0;
        const isEntry = isSameDay(day, entry);
        const name = names.format(day);
        const button = (
          <Day
            key={day.toDateString()}
            label={[name, describe?.(day)].filter(Boolean).join(', ')}
            tabIndex={isEntry ? 0 : -1}
            aria-pressed={calendar.isPage ? undefined : isEnd || Boolean(isWithin)}
            aria-current={isSameDay(day, today) ? 'date' : undefined}
            data-aside={monthOf(day) !== month || undefined}
            data-weekend={day.getDay() % 6 === 0 || undefined}
            data-end={isEnd || undefined}
            data-within={isWithin || undefined}
            data-first={(isWithin && isSameDay(day, range?.start)) || undefined}
            data-last={(isWithin && isSameDay(day, range?.end)) || undefined}
            onTap={() => select(day)}
            onHeld={calendar.onDayHeld && (() => calendar.onDayHeld?.(day))}
          >
            <span>{day.getDate()}</span>
            {marksOf?.(day)}
          </Day>
        );
        if (!drawDay) return button;
        return (
          <Fragment key={day.toDateString()}>
            {drawDay({ day, month, name, button, isInSight, isEntry })}
          </Fragment>
        );
      })}
    </div>
  );
}

function Day({ onHeld, ...day }: TapAreaProps & { onHeld: (() => void) | undefined }) {
  const hold = useHold(() => onHeld?.());
  return <TapArea {...day} {...(onHeld ? hold : {})} className={css.day} />;
}

/** Reports a swipe along the line of reading: 1 onwards, -1 back. */
function useSwipe(onSwipe: (step: 1 | -1) => void) {
  const start = useRef<{ x: number; y: number }>(undefined);
  return {
    onTouchStart: ({ touches }: TouchEvent) => {
      const touch = touches[0];
      start.current = touches.length === 1 && touch ? { x: touch.clientX, y: touch.clientY } : undefined;
    },
    onTouchEnd: ({ changedTouches, currentTarget }: TouchEvent) => {
      const touch = changedTouches[0];
      if (!start.current || !touch) return;
      const across = touch.clientX - start.current.x;
      const down = touch.clientY - start.current.y;
      start.current = undefined;
      if (Math.abs(across) < 40 || Math.abs(across) < 1.5 * Math.abs(down)) return;
      onSwipe(across < 0 !== currentTarget.matches(':dir(rtl)') ? 1 : -1);
    },
  };
}
