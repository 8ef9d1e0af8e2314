/*
 * Answers the requests about a database view as a whole: opening it, finding its database, and
 * reading or changing its layout settings. Handlers look up the view by its id and then work with
 * its key. Opening may first make a field that the layout lacks, and enters the view among the
 * open ones. A change of settings is checked, saved and then posted as the view now has it.
 */
import {
  BoardLayoutSettingPBSchema,
  CalendarLayoutPB,
  type CalendarLayoutSettingPB,
  DatabaseLayoutPB,
  DatabasePBSchema,
} from '~proto/database_pb.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import { encode } from '../../engine/encoded.ts';
import type { Handlers } from '../../engine/handlers.ts';
import { refuse } from '../../engine/refusal.ts';
import type { Store } from '../../store/store.ts';
import { fieldsOf, findField } from '../fields/field.ts';
import { joinedMetas, withMetas } from '../rows/row.ts';
import { type DatabaseView, findView, viewsOf } from './database_view.ts';
import { forgetArrangements } from './former_arrangements.ts';
import { calendarSettingOf, saveCalendarSetting } from './layouts.ts';
import { addMissingField } from './missing_field.ts';
import { layoutSettingMessage, viewSettingMessage } from './view_setting.ts';

export const viewEvents: Handlers = {
  /** From now on the view is told of every change: several pages may hold it, so that closing ends nothing. */
  GetDatabase(context, { value }) {
    const { store } = context;
    const view = findView(store, value);
    // Comes before the answer is put together, so that `fields` below already lists a field made
    // here.
    addMissingField(context, view);
    store.run('INSERT OR IGNORE INTO open_database_views (id) VALUES (?)', view.id);
    // `isLinked` is false for the first view that viewsOf gives for the database, and true for its
    // other views.
    const database = {
      id: databaseIdOf(store, view),
      fields: fieldsOf(store, view).map(({ id }) => ({ fieldId: id })),
      layoutType: view.layout,
      isLinked: viewsOf(store, view.database)[0]!.key !== view.key,
    };
    // The query gives all rows of the view as a single value of bytes. Both helpers get the number
    // of `rows` from the schema, so that they agree on the member these bytes belong to.
    const { number } = DatabasePBSchema.field.rows;
    const sql = `SELECT ${joinedMetas(number)} FROM row_order JOIN rows ON rows.key = row_order.row WHERE view = ?`;
    return withMetas(database, number, store.value<Uint8Array>(sql, view.key));
  },

  GetDatabaseId: ({ store }, { value }) => ({ value: databaseIdOf(store, findView(store, value)) }),

  GetDatabaseSetting: ({ store }, { value }) => viewSettingMessage(store, findView(store, value)),

  // No request makes a filter or a sort.
  GetAllFilters({ store }, { value }) {
    findView(store, value);
    return {};
  },
  GetAllSorts({ store }, { value }) {
    findView(store, value);
    return {};
  },

  // For a calendar without a chosen date field, the answer names the first field that holds dates,
  // or an empty id if there is none.
  GetLayoutSetting({ store }, { viewId, layout }) {
    return layoutSettingMessage(store, findView(store, viewId), layout);
  },

  SetLayoutSetting(context, { viewId, board, calendar }) {
    const { store } = context;
    const view = findView(store, viewId);
    if (!board && !calendar) refuse(ErrorCode.InvalidParams, 'There is nothing to set.');
    if (board) {
      const record = encode(BoardLayoutSettingPBSchema, board);
      store.run('UPDATE database_views SET board_setting = ? WHERE key = ?', record, view.key);
    }
    if (calendar) {
      // Comes before the next two steps, so that a refused calendar setting neither drops the
      // remembered arrangements nor gets saved.
      checkCalendarSetting(store, view, calendar);
      // `view` was read before the saving and still has the old field. Changing just the first day
      // of the week from 0 to 1 keeps the remembered arrangements; choosing another date field
      // drops them.
      if (calendar.fieldId !== calendarSettingOf(view).fieldId) forgetArrangements(store, view);
      saveCalendarSetting(store, view, calendar);
    }
    // A part that wasn't sent leaves undefined here, which the loop skips.
    const changed = [board && DatabaseLayoutPB.Board, calendar && DatabaseLayoutPB.Calendar];
    for (const layout of changed) {
      if (layout === undefined) continue;
      // Read anew, since `view` still holds the settings from before the change.
      const setting = layoutSettingMessage(store, findView(store, viewId), layout);
      context.post('DidUpdateLayoutSettings', viewId, setting);
    }
  },
};

/**
 * Views refer to their database by its key, while requests and answers use its id.
 */
const databaseIdOf = (store: Store, { database }: DatabaseView) =>
  store.value('SELECT id FROM databases WHERE key = ?', database)!;

function checkCalendarSetting(store: Store, view: DatabaseView, setting: CalendarLayoutSettingPB): void {
  if (findField(store, view, setting.fieldId).fieldType !== FieldType.DateTime) {
    refuse(ErrorCode.UnexpectedCalendarFieldType, 'A calendar needs a field that holds dates.');
  }
  const { layoutTy, firstDayOfWeek } = setting;
  // Looking up a number in the enum gives its name, or undefined for a number it doesn't have.
  // Days run from 0 to 6, so 7 is refused.
  if (CalendarLayoutPB[layoutTy] === undefined || firstDayOfWeek < 0 || firstDayOfWeek > 6) {
    refuse(ErrorCode.InvalidParams, "A calendar can't be shown like this.");
  }
}
