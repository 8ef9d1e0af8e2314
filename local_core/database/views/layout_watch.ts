import { DatabaseLayoutPB } from '~proto/database_pb.ts';
import type { Context } from '../../engine/context.ts';
import { openBoards, postRegrouping } from '../boards/board_watch.ts';
import type { Field } from '../fields/field.ts';
import { type DatabaseView, findView, openViewsOf } from './database_view.ts';
import { calendarSettingOf } from './layouts.ts';
import { layoutSettingMessage } from './view_setting.ts';

/**
 * For the time when a field goes or gets another type. Called before that, it gives the function that then
 * fills the boards anew that were grouped by the field, and tells the calendars that were placed by it.
 */
export function watchLayouts(context: Context, asker: DatabaseView, field: Field): () => void {
  const { store } = context;
  const boards = openBoards(store, asker.database).filter((board) => board.field.key === field.key);
  const calendars = openViewsOf(store, asker.database).filter(
    (view) => view.layout === DatabaseLayoutPB.Calendar && calendarSettingOf(view).fieldId === field.id,
  );
  return () => {
    for (const { view } of boards) postRegrouping(context, view.id);
    for (const { id } of calendars) {
      const setting = layoutSettingMessage(store, findView(store, id), DatabaseLayoutPB.Calendar);
      context.post('DidUpdateLayoutSettings', id, setting);
    }
  };
}
