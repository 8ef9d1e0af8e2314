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
 * Makes the field that a board or calendar needs and hasn't got, when the view is opened. Made any earlier, the column
 * would come back each time somebody deletes it.
 */
export function addMissingField(context: Context, view: DatabaseView): void {
  const { store } = context;
  const { id, layout, database } = view;
  if (layout === DatabaseLayoutPB.Grid || arrangingField(store, view) || isInTrash(store, view)) return;
  // Allowed on a full device, too, where people can still read everything.
  context.makesRoom = true;
  const postLayouts = watchLayouts(context, database);
  // Somebody may have added a fitting field meanwhile.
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
