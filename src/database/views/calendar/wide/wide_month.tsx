import { type RefObject, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { useStore } from '~/base/react.ts';
import { gridRules } from '~/ui_kit/drag/drag_in_grid.ts';
import { DropArea } from '~/ui_kit/drag/drop_area.tsx';
import { monthOf } from '~/ui_kit/pickers/calendar_month.ts';
import { MonthCalendar, type MonthCalendarProps } from '~/ui_kit/pickers/month_calendar.tsx';
import type { DatabaseController } from '../../../core/database_controller.ts';
import type { DaysOfEvents } from '../days_of_events.ts';
import { useNewEvent } from '../use_new_event.ts';
import css from './event_day.module.css';
import { EventDay } from './event_day.tsx';

interface WideMonthProps {
  readonly database: DatabaseController;
  readonly days: DaysOfEvents;
  readonly month: MonthCalendarProps;
}

/** A month whose days hold their events as cards, which can be taken to other days. */
export function WideMonth({ database, days, month }: WideMonthProps) {
  const rows = useStore(database, (state) => state.rows);
  const rowsById = useMemo(() => new Map(rows.map((row) => [row.rowId, row])), [rows]);
  const allFields = useStore(database, (state) => state.fields);
  const fields = useMemo(() => allFields.filter(({ field }) => field.isPrimary), [allFields]);
  const place = useRef<HTMLDivElement>(null);
  const lines = useLines(place, monthOf(month.focusedDay));
  const { newEvent, add, forget } = useNewEvent(database);
  return (
    <div ref={place} className={css.place}>
      <DropArea rules={gridRules}>
        <MonthCalendar
          {...month}
          onDayHeld={add}
          drawDay={(shown) => (
            <EventDay
              {...shown}
              database={database}
              events={days.on(shown.day)}
              rowsById={rowsById}
              fields={fields}
              newEvent={newEvent}
              lines={lines}
              onEditorOpened={forget}
              onAdd={(day) => void add(day)}
            />
          )}
        />
      </DropArea>
    </div>
  );
}

/** A day's number, and a line with an event's name below it. */
const [headHeight, lineHeight] = [29, 24];

/** For how many events the days of the month in sight have room. They are all equally high. */
function useLines(place: RefObject<HTMLElement | null>, month: number): number {
  const [lines, setLines] = useState(2);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another month has other days
  useLayoutEffect(() => {
    const day = place.current!.querySelector(':not([inert]) > [data-day]')!;
    const measure = () => setLines(Math.max(1, Math.floor((day.clientHeight - headHeight) / lineHeight)));
    const sizes = new ResizeObserver(measure);
    sizes.observe(day);
    measure();
    return () => sizes.disconnect();
  }, [place, month]);
  return lines;
}
