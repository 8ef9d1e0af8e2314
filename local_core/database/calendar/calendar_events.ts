/*
 * Reads the rows of a database view as calendar events, and moves an event by rewriting its date
 * cell. Both reads share one query, which follows the view's row order and joins the title and
 * date cells to the rows. A move finds its cell with `findCell` and hands `changeCell` a function
 * from the present content to the new one, so storing and notifying happen there.
 */
import type { MessageInitShape } from '@bufbuild/protobuf';
import { CalendarEventPBSchema } from '~proto/calendar_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import type { Handlers } from '../../engine/handlers.ts';
import type { Store } from '../../store/store.ts';
import { findCell } from '../cells/cell_events.ts';
import { changeCell } from '../cells/cells.ts';
import { fieldsOf, refuseField } from '../fields/field.ts';
import { moveDate, readDateCell, writeDateCell } from '../fields/kinds/date_cell.ts';
import { findRow, withMetas } from '../rows/row.ts';
import { type DatabaseView, findView } from '../views/database_view.ts';
import { dateFieldOf } from '../views/view_setting.ts';

/** Every row is an event, also without a date: the calendar lists those apart. */
export const calendarEvents: Handlers = {
  GetAllCalendarEvents({ store }, { viewId }) {
    return { items: eventsOf(store, findView(store, viewId)) };
  },

  GetCalendarEvent({ store }, { viewId, rowId }) {
    const view = findView(store, viewId);
    // An unknown row is refused by `findRow` before the query runs.
    return eventsOf(store, view, findRow(store, view, rowId).key)[0]!;
  },

  MoveCalendarEvent(context, { cellPath, timestamp }) {
    const { view, field, row } = findCell(context.store, cellPath);
    if (field.fieldType !== FieldType.DateTime) refuseField();
    changeCell(context, view, field, row, (content) =>
      writeDateCell(moveDate(readDateCell(content), timestamp)),
    );
  },
};

type CalendarEvent = MessageInitShape<typeof CalendarEventPBSchema>;

interface EventRow {
  meta: Uint8Array;
  title: string | null;
  start: number | null;
  includeTime: number | null;
}

/** The events of all rows in the view's order, or that of one. */
function eventsOf(store: Store, view: DatabaseView, row?: number): CalendarEvent[] {
  const [titleField] = fieldsOf(store, view);
  const dateField = dateFieldOf(store, view);
  // Empty cells have no record in `cells`, so the LEFT JOINs keep rows without a title or date.
  // Both forms of the condition hold one `?`, so the same four values fit with and without a row.
  const events = store.rows<EventRow>(
    `SELECT meta, title.content AS title, json_extract(date.content, '$.start') AS start,
       json_extract(date.content, '$.includeTime') AS includeTime
     FROM row_order
     JOIN rows ON rows.key = row_order.row
     LEFT JOIN cells AS title ON title.field = ? AND title.row = rows.key
     LEFT JOIN cells AS date ON date.field = ? AND date.row = rows.key
     WHERE view = ? AND ${row === undefined ? '? IS NULL' : '+row_order.row = ?'}
     ORDER BY place`,
    titleField!.key,
    dateField?.key,
    view.key,
    row,
  );
  // A missing start and a start of 0 both give timestamp 0; `isScheduled` tells them apart, false
  // for the first and true for the second.
  return events.map(({ meta, title, start, includeTime }) => {
    const event = {
      dateFieldId: dateField?.id,
      title: title ?? '',
      timestamp: BigInt(start ?? 0),
      isScheduled: start !== null,
      includeTime: includeTime === 1,
    };
    return withMetas(event, CalendarEventPBSchema.field.rowMeta.number, meta);
  });
}
