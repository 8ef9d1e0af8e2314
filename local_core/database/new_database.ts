/*
 * Creates a database together with its first view and the contents that a new one starts with. The
 * database comes first, because the view and the fields refer to its key. The layouts are
 * completed once the fields exist, and the rows follow last.
 */
import { DatabaseLayoutPB } from '~proto/database_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import type { Context } from '../engine/context.ts';
import { newId } from '../engine/ids.ts';
import type { Store } from '../store/store.ts';
import { speaker } from '../texts/texts.ts';
import { addField } from './fields/new_field.ts';
import { makeRow } from './rows/new_row.ts';
import { placeNewRow } from './rows/row_order.ts';
import { type DatabaseView, findView } from './views/database_view.ts';
import { completeLayouts, newDateField, newStatusField } from './views/layouts.ts';

/**
 * A new text id is stored, but callers get the numeric key, by which the other tables refer to the
 * database.
 */
export function addDatabase(store: Store): number {
  return store.value<number>('INSERT INTO databases (id) VALUES (?) RETURNING key', newId())!;
}

export function addView(store: Store, database: number, id: string, layout: DatabaseLayoutPB): DatabaseView {
  store.run('INSERT INTO database_views (id, database, layout) VALUES (?, ?, ?)', id, database, layout);
  return findView(store, id);
}

/** A database can be shown in every layout as it is. */
export function makeDatabase(context: Context, viewId: string, layout: DatabaseLayoutPB): void {
  const { store } = context;
  const say = speaker(store);
  const database = addDatabase(store);
  const view = addView(store, database, viewId, layout);
  addField(store, database, { fieldType: FieldType.RichText, name: say('Name'), isPrimary: true });
  addField(store, database, newStatusField(say));
  addField(store, database, newDateField(say));
  completeLayouts(store, database);
  // A grid starts with three empty rows, and the other layouts start with none.
  for (let rows = layout === DatabaseLayoutPB.Grid ? 3 : 0; rows > 0; rows--) {
    placeNewRow(store, view, makeRow(context, database).key, undefined);
  }
}
