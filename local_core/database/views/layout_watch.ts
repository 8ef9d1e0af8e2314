import { DatabaseLayoutPB } from '~proto/database_pb.ts';
import type { Context } from '../../engine/context.ts';
import { postRegrouping } from '../boards/board_watch.ts';
import type { Field } from '../fields/field.ts';
import { type DatabaseView, findView, openViewsOf } from './database_view.ts';
import { arrangingField } from './former_arrangements.ts';
import { layoutSettingMessage } from './view_setting.ts';

/**
 * For the time when a field goes or gets another type. Called before that, it gives the function that then fills the
 * boards anew that are or were grouped by the field, and tells the calendars that are or were placed by it.
 */
export function watchLayouts(context: Context, asker: DatabaseView, field: Field): () => void {
  const { store } = context;
  const arranged = () =>
    openViewsOf(store, asker.database).filter((view) => arrangingField(store, view) === field.key);
  const before = arranged().map(({ id }) => id);
  return () => {
    const concerned = new Set([...before, ...arranged().map(({ id }) => id)]);
    for (const id of concerned) {
      const view = findView(store, id);
      if (view.layout === DatabaseLayoutPB.Board) postRegrouping(context, id);
      else {
        const setting = layoutSettingMessage(store, view, DatabaseLayoutPB.Calendar);
        context.post('DidUpdateLayoutSettings', id, setting);
      }
    }
  };
}
