/*
 * Merges the handlers for views, fields, select options, rows, cells, groups and calendars into
 * one map; only the row handlers are made from the given row pages, and where keys coincide the
 * later spread wins.
 */
import type { Handlers } from '../engine/handlers.ts';
import { groupEvents } from './boards/group_events.ts';
import { calendarEvents } from './calendar/calendar_events.ts';
import { cellEvents } from './cells/cell_events.ts';
import { fieldEvents } from './fields/field_events.ts';
import { selectOptionEvents } from './fields/select_option_events.ts';
import type { RowPages } from './row_pages.ts';
import { makeRowEvents } from './rows/row_events.ts';
import { viewEvents } from './views/view_events.ts';

export const makeDatabases = (rowPages: RowPages): Handlers => ({
  ...viewEvents,
  ...fieldEvents,
  ...selectOptionEvents,
  ...makeRowEvents(rowPages),
  ...cellEvents,
  ...groupEvents,
  ...calendarEvents,
});
