import { DatabaseLayoutPB } from '~proto/database_pb.ts';
import type { Context } from '../../engine/context.ts';
import { postRegrouping } from '../boards/board_watch.ts';
import type { Field } from '../fields/field.ts';
import { findView, openViewsOf } from './database_view.ts';
import { arrangingField } from './layouts.ts';
import { layoutSettingMessage } from './view_setting.ts';

/**
 * To be called before a change by which boards and calendars may get another field, or their field (`changed`) another
 * type. Returns a function to call after it, which sends these boards their groups and these calendars their settings.
 * Those without a field are always told: their open pages then ask for one.
 */
export function watchLayouts(context: Context, database: number, changed?: Field): () => void {
  const { store } = context;
  const arranged = () =>
    new Map(
      openViewsOf(store, database)
        .filter(({ layout }) => layout !== DatabaseLayoutPB.Grid)
        .map((view) => [view.id, arrangingField(store, view)?.key]),
    );
  const before = arranged();
  return () => {
    for (const [id, key] of arranged()) {
      if (key !== undefined && key === before.get(id) && key !== changed?.key) continue;
      const view = findView(store, id);
      if (view.layout === DatabaseLayoutPB.Board) postRegrouping(context, id);
      else {
        const setting = layoutSettingMessage(store, view, DatabaseLayoutPB.Calendar);
        context.post('DidUpdateLayoutSettings', id, setting);
      }
    }
  };
}
