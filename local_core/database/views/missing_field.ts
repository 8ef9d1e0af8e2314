import { DatabaseLayoutPB } from '~proto/database_pb.ts';
import type { Context } from '../../engine/context.ts';
import { speaker } from '../../texts/texts.ts';
import { postFields } from '../announcements.ts';
import { addField } from '../fields/new_field.ts';
import { type DatabaseView, findView, isInTrash } from './database_view.ts';
import { rememberStandIn } from './former_arrangements.ts';
import { watchLayouts } from './layout_watch.ts';
import { arrangingField, completeLayouts, newDateField, newStatusField } from './layouts.ts';

/**
 * Gives a board or calendar that is opened the field which it lacks. Nobody gets one for a view that nobody looks at:
 * the column would come back each time it is deleted.
 */
export function addMissingField(context: Context, view: DatabaseView): void {
  const { store } = context;
  const { id, layout, database } = view;
  if (layout === DatabaseLayoutPB.Grid || arrangingField(store, view) || isInTrash(store, view)) return;
  // It is about to be read, which a full device doesn't keep anybody from.
  context.makesRoom = true;
  const postLayouts = watchLayouts(context, database);
  // There may be a fitting one since.
  completeLayouts(store, database);
  if (!arrangingField(store, findView(store, id))) {
    const make = layout === DatabaseLayoutPB.Board ? newStatusField : newDateField;
    const field = addField(store, database, make(speaker(store)));
    completeLayouts(store, database);
    rememberStandIn(store, database, field);
    postFields(context, database, { inserted: [field.id] });
  }
  postLayouts();
}
