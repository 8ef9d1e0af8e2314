import { memo, type ReactNode, useLayoutEffect, useRef } from 'react';
import { useDragInGrid, useGridPlace } from '~/ui_kit/drag/drag_in_grid.ts';
import { useIsNear } from '~/ui_kit/elements/use_is_near.ts';
import type { ShownDay } from '~/ui_kit/pickers/month_calendar.tsx';
import type { DatabaseController } from '../../../core/database_controller.ts';
import type { CalendarEvent } from '../../../core/events/event_list.ts';
import type { FieldInfo } from '../../../core/fields/field_info.ts';
import type { RowInfo } from '../../../core/rows/row_info.ts';
import { RowCard } from '../../card/row_card.tsx';
import { rowName } from '../../row/row_name.ts';
import { EditorOpener } from './editor_opener.tsx';
import css from './event_day.module.css';
import { moveEvent } from './move_event.ts';

interface CardsProps {
  readonly database: DatabaseController;
  readonly events: readonly CalendarEvent[];
  readonly rowsById: ReadonlyMap<string, RowInfo>;
  readonly fields: readonly FieldInfo[];
  readonly newEvent: string | undefined;
  readonly onEditorOpened: () => void;
}

/** A day with its events as cards, on which others can be put. */
export function EventDay({ day, month, name, button, isInSight, isEntry, ...cards }: ShownDay & CardsProps) {
  const { database, events } = cards;
  const { ref, isOver } = useGridPlace<string>({
    id: `${month} ${name}`,
    name,
    disabled: !isInSight,
    onDropped: (rowId) => void moveEvent(database, rowId, day),
  });
  // A month that leaves takes its cards along, and one that comes in brings them.
  const wasInSight = useRef(isInSight);
  wasInSight.current ||= isInSight;
  return (
    <div ref={ref} className={css.day} data-over={isOver || undefined}>
      {button}
      {wasInSight.current && events.length > 0 && (
        <ul className={css.cards}>
          <Cards {...cards} first={0} month={month} isReachable={isEntry} />
        </ul>
      )}
    </div>
  );
}

/** So many are drawn at once. */
const stretch = 2;

interface StretchProps extends CardsProps {
  readonly first: number;
  readonly month: number;
  /** The Tab key leads from a day to its own cards only. */
  readonly isReachable: boolean;
}

/** A day may have hundreds of events: the next ones are drawn when those before them come in sight. */
const Cards = memo(function Cards(props: StretchProps) {
  const { database, events, rowsById, fields, first, month, isReachable, newEvent, onEditorOpened } = props;
  const next = first + stretch;
  return (
    <>
      {events.slice(first, next).map(({ rowId }) => {
        const row = rowsById.get(rowId);
        if (!row) return null;
        return (
          <EventCard key={rowId} {...{ database, row, fields, month, isReachable }}>
            {rowId === newEvent && (
              <EditorOpener database={database} rowId={rowId} onOpened={onEditorOpened} />
            )}
          </EventCard>
        );
      })}
      {events.length > next && <NextCards {...props} first={next} />}
    </>
  );
});

function NextCards(props: StretchProps) {
  const { events, first, newEvent } = props;
  const place = useRef<HTMLLIElement>(null);
  const isNear = useIsNear(place, '0px');
  // Its editor opens beside it, wherever it stands.
  const hadNew = useRef(false);
  hadNew.current ||= newEvent !== undefined && events.slice(first).some(({ rowId }) => rowId === newEvent);
  return (
    <>
      <li ref={place} aria-hidden />
      {(isNear || hadNew.current) && <Cards {...props} />}
    </>
  );
}

interface EventCardProps extends Pick<StretchProps, 'database' | 'fields' | 'month' | 'isReachable'> {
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
