import { type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { useDragInGrid, useGridPlace } from '~/ui_kit/drag/drag_in_grid.ts';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import type { ShownDay } from '~/ui_kit/pickers/month_calendar.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import type { DatabaseController } from '../../../core/database_controller.ts';
import type { CalendarEvent } from '../../../core/events/event_list.ts';
import type { FieldInfo } from '../../../core/fields/field_info.ts';
import type { RowInfo } from '../../../core/rows/row_info.ts';
import { RowCard } from '../../card/row_card.tsx';
import { rowName } from '../../row/row_name.ts';
import { openDay } from '../open_day.ts';
import { EditorOpener } from './editor_opener.tsx';
import css from './event_day.module.css';
import { moveEvent } from './move_event.ts';

interface EventDayProps extends ShownDay {
  readonly database: DatabaseController;
  readonly events: readonly CalendarEvent[];
  readonly rowsById: ReadonlyMap<string, RowInfo>;
  /** What the cards show: the names. */
  readonly fields: readonly FieldInfo[];
  /** So many events have room. */
  readonly lines: number;
  readonly newEvent: string | undefined;
  readonly onEditorOpened: () => void;
  readonly onAdd: (day: Date) => void;
}

/** A day with the names of its events, on which others can be put. */
export function EventDay(props: EventDayProps) {
  const { day, month, name, button, isInSight, isEntry, database, events, lines } = props;
  const { ref, isOver } = useGridPlace<string>({
    id: `${month} ${name}`,
    name,
    disabled: !isInSight,
    onDropped: (rowId) => void moveEvent(database, rowId, day),
  });
  const [isUnderMouse, setUnderMouse] = useState(false);
  // A month that leaves takes its cards along, and one that comes in brings them.
  const wasInSight = useRef(isInSight);
  wasInSight.current ||= isInSight;
  return (
    <div
      ref={ref}
      className={css.day}
      data-day
      data-over={isOver || undefined}
      onPointerEnter={({ pointerType }) => setUnderMouse(pointerType === 'mouse')}
      onPointerLeave={() => setUnderMouse(false)}
    >
      {button}
      {isUnderMouse && (
        <TapArea
          className={css.add}
          label={t('calendar.addEvent')}
          tabIndex={-1}
          onTap={() => props.onAdd(day)}
        >
          <SvgIcon icon="16x/add" />
        </TapArea>
      )}
      {wasInSight.current && events.length > 0 && (
        <Cards {...props} shown={shownOf(events, lines, props.newEvent)} isReachable={isEntry} />
      )}
    </div>
  );
}

/** As many as fit, with a line for how many more there are. A new one is among them: its editor opens beside it. */
function shownOf(
  events: readonly CalendarEvent[],
  lines: number,
  newEvent: string | undefined,
): readonly CalendarEvent[] {
  if (events.length <= lines) return events;
  const first = events.slice(0, Math.max(1, lines - 1));
  const added = events.find(({ rowId }) => rowId === newEvent);
  return !added || first.includes(added) ? first : [...first.slice(0, -1), added];
}

interface CardsProps extends EventDayProps {
  readonly shown: readonly CalendarEvent[];
  /** The Tab key leads from a day to its own cards only. */
  readonly isReachable: boolean;
}

function Cards(props: CardsProps) {
  const { database, day, events, shown, rowsById, fields, month, isReachable, newEvent } = props;
  const more = events.length - shown.length;
  return (
    <ul className={css.cards}>
      {shown.map(({ rowId }) => {
        const row = rowsById.get(rowId);
        if (!row) return null;
        return (
          <EventCard key={rowId} {...{ database, row, fields, month, isReachable }}>
            {rowId === newEvent && (
              <EditorOpener
                database={database}
                rowId={rowId}
                block="nearest"
                onOpened={props.onEditorOpened}
              />
            )}
          </EventCard>
        );
      })}
      {more > 0 && (
        <li>
          <TapArea
            className={css.more}
            tabIndex={isReachable ? 0 : -1}
            onTap={() => void openDay(database.viewId, day)}
          >
            {t('calendar.moreEvents', { count: more })}
          </TapArea>
        </li>
      )}
    </ul>
  );
}

interface EventCardProps extends Pick<CardsProps, 'database' | 'fields' | 'month' | 'isReachable'> {
  readonly row: RowInfo;
  readonly children: ReactNode;
}

function EventCard({ database, row, fields, month, isReachable, children }: EventCardProps) {
  const card = { database, row, fields, className: css.card };
  const place = useRef<HTMLLIElement>(null);
  const button = useDragInGrid({
    // An event of the first days stands in two months.
    id: `${month} ${row.rowId}`,
    value: row.rowId,
    name: rowName(database, row),
    feedback: () => (
      <div className={css.lifted} style={{ inlineSize: place.current?.offsetWidth }}>
        <RowCard {...card} />
      </div>
    ),
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: another field may bring a tick to set
  useLayoutEffect(() => {
    const stops = place.current!.querySelectorAll<HTMLElement>('button, input');
    for (const stop of stops) stop.tabIndex = isReachable ? 0 : -1;
  }, [isReachable, fields]);
  return (
    <li ref={place}>
      <RowCard {...card} button={button} />
      {children}
    </li>
  );
}
