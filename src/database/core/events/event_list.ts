import { onDay } from '~/base/calendar_day.ts';
import { send } from '~/bridge/dispatch.ts';
import { logRefusal } from '~/bridge/log_refusal.ts';
import type { CalendarEventPB } from '~proto/calendar_pb.ts';
import type { RowsChangePB } from '~proto/row_pb.ts';

/** A row as a calendar shows it. */
export interface CalendarEvent {
  readonly rowId: string;
  /** May be empty. */
  readonly title: string;
  /** Undefined for a row that has none. */
  readonly date: Date | undefined;
  /** Otherwise the date only names a day. */
  readonly hasTime: boolean;
}

/** The events of a calendar by their rows; empty for other layouts. */
export type Events = ReadonlyMap<string, CalendarEvent>;

export const eventsOf = (items: readonly CalendarEventPB[]): Events =>
  new Map(
    items.map((event) => {
      const rowId = event.rowMeta?.id ?? '';
      const date = new Date(Number(event.timestamp) * 1000);
      // 0 is also a moment on 1 January 1970. No calendar has the days that lie beyond those of the device.
      const hasDate = event.isScheduled && !Number.isNaN(date.getTime());
      const { title, includeTime: hasTime } = event;
      return [rowId, { rowId, title, date: hasDate ? date : undefined, hasTime }];
    }),
  );

/** An event that goes to another day. */
export interface EventMove {
  readonly rowId: string;
  readonly day: Date;
}

export function withEventMoves(events: Events, moves: readonly EventMove[]): Events {
  if (moves.length === 0) return events;
  const moved = new Map(events);
  for (const { rowId, day } of moves) {
    const event = moved.get(rowId);
    if (event?.date) moved.set(rowId, { ...event, date: onDay(event.date, day) });
  }
  return moved;
}

/** Reading one by one what has changed takes longer than reading all again from so many on. */
const mostRead = 50;

/** Reads what has become of the events of changed rows. The change then takes the events as they were to as they are. */
export async function readChangedEvents(
  viewId: string,
  { deletedRows, insertedRows, updatedRows }: RowsChangePB,
): Promise<(events: Events) => Events> {
  const changed = [
    ...insertedRows.flatMap(({ rowMeta }) => rowMeta?.id ?? []),
    ...updatedRows.flatMap(({ rowId, fieldIds }) => (fieldIds.length > 0 ? rowId : [])),
  ];
  if (changed.length > mostRead) return readAllEvents(viewId);
  const answers = await Promise.all(changed.map((rowId) => send('GetCalendarEvent', { viewId, rowId })));
  // One that can't be found has gone since, which is then reported.
  const found = eventsOf(answers.flatMap((answer) => (answer.kind === 'success' ? answer.value : [])));
  if (found.size === 0 && deletedRows.length === 0) return (events) => events;
  return (events) => {
    const all = new Map([...events, ...found]);
    for (const rowId of deletedRows) all.delete(rowId);
    return all;
  };
}

export async function readAllEvents(viewId: string): Promise<(events: Events) => Events> {
  const all = await send('GetAllCalendarEvents', { viewId });
  if (all.kind === 'failure') {
    logRefusal(all.failure);
    return (events) => events;
  }
  const events = eventsOf(all.value.items);
  return () => events;
}
