import type { DatabaseLayoutPB } from '~proto/database_pb.ts';
import type { Context } from '../engine/context.ts';
import { newId } from '../engine/ids.ts';
import type { Store } from '../store/store.ts';
import { copyGroups, groupingFieldOf } from './boards/groups.ts';
import { copyField } from './fields/copy_field.ts';
import { fieldsOf } from './fields/field.ts';
import { addDatabase, addView } from './new_database.ts';
import { decodeMeta, encodeMeta } from './rows/row.ts';
import { type DatabaseView, findView, viewsOf } from './views/database_view.ts';
import { calendarSettingOf, saveCalendarSetting } from './views/layouts.ts';

/** What the copy of a view shows: a copied database, or again the one of the original. */
interface Contents {
  database: number;
  /** The keys of its fields, by those of the original's. */
  fields: ReadonlyMap<number, number>;
  /** How far the keys of its rows lie behind those of the original's. */
  rowDistance: number;
}

/** Copies views; `copies` gives the id of each copy. A database goes along with its first view. */
export function copyViews({ store }: Context, copies: ReadonlyMap<string, string>): void {
  const copied = new Map<number, Contents>();
  for (const view of viewsAmong(store, copies.keys())) {
    if (isFirst(store, view)) copied.set(view.database, copyDatabase(store, view, copies));
    copyView(store, view, copies.get(view.id)!, copied.get(view.database) ?? sameContents(store, view));
  }
}

/** The pages of the rows that are copied along with these views. */
export function pagesCopiedWith(store: Store, viewIds: Iterable<string>): string[] {
  return viewsAmong(store, viewIds)
    .filter((view) => isFirst(store, view))
    .flatMap(({ database }) => store.column<Uint8Array>('SELECT meta FROM rows WHERE database = ?', database))
    .map((meta) => decodeMeta(meta).documentId);
}

/** A further view of the same database: its fields and rows stand as in the other one. */
export function addFurtherView(store: Store, from: DatabaseView, id: string, layout: DatabaseLayoutPB): void {
  copyOrder(store, from, addView(store, from.database, id, layout), sameContents(store, from));
}

/** The views with these ids, older ones first, so that a database's first view comes before its others. */
export function viewsAmong(store: Store, ids: Iterable<string>): DatabaseView[] {
  const known = 'SELECT id FROM database_views WHERE id IN (SELECT value FROM json_each(?)) ORDER BY key';
  return store.column(known, JSON.stringify([...ids])).map((id) => findView(store, id));
}

const isFirst = (store: Store, view: DatabaseView) => viewsOf(store, view.database)[0]!.key === view.key;

function sameContents(store: Store, view: DatabaseView): Contents {
  const fields = new Map(fieldsOf(store, view).map(({ key }) => [key, key]));
  return { database: view.database, fields, rowDistance: 0 };
}

function copyDatabase(store: Store, view: DatabaseView, copies: ReadonlyMap<string, string>): Contents {
  const database = addDatabase(store);
  const rowDistance = copyRows(store, view.database, database, copies);
  const fields = new Map<number, number>();
  for (const field of fieldsOf(store, view)) {
    fields.set(field.key, copyField(store, database, field, rowDistance).key);
  }
  return { database, fields, rowDistance };
}

/** Gives the distance between the keys of the rows and those of their copies. */
function copyRows(store: Store, from: number, to: number, copies: ReadonlyMap<string, string>): number {
  const rows = store.rows<{ key: number; meta: Uint8Array; created: number; edited: number }>(
    'SELECT key, meta, create_time AS created, edit_time AS edited FROM rows WHERE database = ? ORDER BY key',
    from,
  );
  const [first] = rows;
  if (!first) return 0;
  const rowDistance = store.value<number>('SELECT max(key) FROM rows')! + 1 - first.key;
  const sql = 'INSERT INTO rows (key, id, database, meta, create_time, edit_time) VALUES (?, ?, ?, ?, ?, ?)';
  for (const { key, meta, created, edited } of rows) {
    const original = decodeMeta(meta);
    const id = newId();
    const copy = encodeMeta({ ...original, id, documentId: copies.get(original.documentId) ?? newId() });
    store.run(sql, key + rowDistance, id, to, copy, created, edited);
  }
  return rowDistance;
}

function copyView(store: Store, from: DatabaseView, id: string, contents: Contents): void {
  const to = addView(store, contents.database, id, from.layout);
  copyOrder(store, from, to, contents);
  store.run(
    'UPDATE database_views SET grouping_field = ?, board_setting = ? WHERE key = ?',
    contents.fields.get(from.groupingField ?? 0),
    from.boardSetting,
    to.key,
  );
  const copy = findView(store, id);
  const groupedBy = groupingFieldOf(store, from);
  if (groupedBy) copyGroups(store, [from, groupedBy], [copy, groupingFieldOf(store, copy)!]);

  const setting = calendarSettingOf(from);
  const placedBy = fieldsOf(store, from).find((field) => field.id === setting.fieldId);
  if (placedBy) {
    const fieldId = fieldsOf(store, copy).find(({ key }) => key === contents.fields.get(placedBy.key))!.id;
    saveCalendarSetting(store, copy, { ...setting, fieldId });
  }
}

/** Gives a new view the order of the fields and rows that the other one has, and its field settings. */
function copyOrder(store: Store, from: DatabaseView, to: DatabaseView, contents: Contents): void {
  for (const [field, copy] of contents.fields) {
    store.run(
      `INSERT INTO view_fields (view, field, place, visibility, width)
       SELECT ?, ?, place, visibility, width FROM view_fields WHERE view = ? AND field = ?`,
      to.key,
      copy,
      from.key,
      field,
    );
  }
  store.run(
    'INSERT INTO row_order (view, place, row) SELECT ?, place, row + ? FROM row_order WHERE view = ?',
    to.key,
    contents.rowDistance,
    from.key,
  );
}
