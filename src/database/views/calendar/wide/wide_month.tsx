import { useMemo } from 'react';
import { useStore } from '~/base/react.ts';
import { gridRules } from '~/ui_kit/drag/drag_in_grid.ts';
import { DropArea } from '~/ui_kit/drag/drop_area.tsx';
import { MonthCalendar, type MonthCalendarProps } from '~/ui_kit/pickers/month_calendar.tsx';
import type { DatabaseController } from '../../../core/database_controller.ts';
import type { DaysOfEvents } from '../days_of_events.ts';
import { useCardFields } from '../event_fields.ts';
import { useNewEvent } from '../use_new_event.ts';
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
  const fields = useCardFields(database);
  const { newEvent, add, forget } = useNewEvent(database);
  return (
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
            onEditorOpened={forget}
          />
        )}
      />
    </DropArea>
  );
}
