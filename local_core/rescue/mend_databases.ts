import { FieldType, FieldVisibilityPB } from '~proto/field_pb.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { createDatabase, type DatabaseViewLayout, databaseLayoutOf } from '../database/database_contents.ts';
import { fieldKinds, typesKeeping } from '../database/fields/field_kinds.ts';
import { writeTasks } from '../database/fields/kinds/checklist.ts';
import { addField, saveTypeOption } from '../database/fields/new_field.ts';
import { addView } from '../database/new_database.ts';
import { makeRow } from '../database/rows/new_row.ts';
import { completeLayouts } from '../database/views/layouts.ts';
import type { Context } from '../engine/context.ts';
import { newId } from '../engine/ids.ts';
import type { Store } from '../store/store.ts';
import { speaker } from '../texts/texts.ts';
import { wordsIn } from './words_in.ts';

/**
 * Gives each cell a row and a field in a table that opens, and each page of a table a table. `viewKeys` are those of
 * the views by their ids, also of lost ones.
 */
export function mendDatabases(context: Context, viewKeys: ReadonlyMap<string, number>): void {
  const { store } = context;
  for (const [id, key] of viewKeys) remakeView(store, id, key);
  const lost = store.column<number>(
    `SELECT database FROM database_views UNION SELECT database FROM fields UNION SELECT database FROM rows
     EXCEPT SELECT key FROM databases`,
  );
  for (const key of lost) store.run('INSERT INTO databases (key, id) VALUES (?, ?)', key, newId());
  remakeFields(store);
  remakeRows(context);
  mendCells(store);
  dropLooseEnds(store);
  dropStrangers(store);
  remakeViews(context);
  const databases = store.column<number>('SELECT key FROM databases');
  for (const database of databases) mendPrimaryField(store, database);
  mendTypeOptions(store);
  fillViews(store);
  for (const database of databases) completeLayouts(store, database);
  store.run('UPDATE databases SET row_count = (SELECT count(*) FROM rows WHERE database = databases.key)');
}

/** A lost view comes back to its own table, as long as anything in there names it. */
function remakeView(store: Store, id: string, key: number): void {
  if (store.value('SELECT key FROM database_views WHERE id = ? OR key = ?', id, key) !== undefined) return;
  const layout = store.value<DatabaseViewLayout>('SELECT layout FROM views WHERE id = ?', id);
  const database = store.value<number>(
    `SELECT database FROM view_fields JOIN fields ON key = field WHERE view = ?1
     UNION ALL SELECT database FROM row_order JOIN rows ON key = row WHERE view = ?1 LIMIT 1`,
    key,
  );
  if (!layout || database === undefined) return;
  const sql = 'INSERT INTO database_views (key, id, database, layout) VALUES (?, ?, ?, ?)';
  store.run(sql, key, id, database, databaseLayoutOf(layout));
}

/** Lost fields get back the key by which their cells and views name them. */
function remakeFields(store: Store): void {
  const lost = store.rows<{ field: number; database: number }>(
    `SELECT field, database FROM (
       SELECT field, database FROM view_fields JOIN database_views ON key = view
       UNION ALL SELECT field, database FROM cells JOIN rows ON key = row
     ) WHERE field NOT IN (SELECT key FROM fields) GROUP BY field`,
  );
  for (const { field, database } of lost) {
    // Without its only option nobody knows what it was: then its cells are shown as text.
    const types = store.column<FieldType>('SELECT type FROM type_options WHERE field = ?', field);
    const type = types.length === 1 ? types[0]! : FieldType.RichText;
    store.run(
      'INSERT INTO fields (key, id, database, name, type, is_primary) VALUES (?, ?, ?, ?, ?, 0)',
      field,
      newId(),
      database,
      fieldKinds[type].newName(speaker(store)),
      type,
    );
  }
}

/** Lost rows, too, as far as they have cells. */
function remakeRows(context: Context): void {
  const { store } = context;
  const lost = store.rows<{ row: number; database: number }>(
    `SELECT row, database FROM cells JOIN fields ON key = field
     WHERE row NOT IN (SELECT key FROM rows) GROUP BY row`,
  );
  for (const { row, database } of lost) {
    store.run('UPDATE rows SET key = ? WHERE key = ?', row, makeRow(context, database).key);
  }
}

/**
 * Fields of most types keep JSON: a cell with anything else would fail its whole table. Only the tasks of a checklist
 * have words in it, and keep them.
 */
function mendCells(store: Store): void {
  for (const [table, type] of [
    ['cells', '(SELECT type FROM fields WHERE key = field)'],
    ['former_cells', 'type'],
  ]) {
    const broken = store.rows<{ field: number; row: number; type: FieldType; content: string }>(
      `SELECT field, row, ${type} AS type, content FROM ${table}
       WHERE ${type} IN (${typesKeeping('json')}) AND content <> '' AND NOT json_valid(content)`,
    );
    for (const { field, row, type: cellType, content } of broken) {
      const names = cellType === FieldType.Checklist ? wordsIn(content, 'name').filter(Boolean) : [];
      const where = `WHERE field = ? AND row = ? AND ${type} = ?`;
      if (names.length === 0) store.run(`DELETE FROM ${table} ${where}`, field, row, cellType);
      else {
        const tasks = writeTasks(names.map((name) => ({ id: newId(), name })));
        store.run(`UPDATE ${table} SET content = ? ${where}`, tasks, field, row, cellType);
      }
    }
  }
}

/** What only says something about a thing that is lost goes, too. */
function dropLooseEnds(store: Store): void {
  const references = store.rows<{ name: string; column: string; parent: string; onDelete: string }>(
    `SELECT tables.name, "from" AS column, "table" AS parent, on_delete AS onDelete
     FROM pragma_table_list AS tables, pragma_foreign_key_list(tables.name)
     WHERE tables.schema = 'main' AND "table" <> 'users'`,
  );
  for (const { name, column, parent, onDelete } of references) {
    const where = `WHERE ${column} IS NOT NULL AND ${column} NOT IN (SELECT key FROM ${parent})`;
    store.run(
      onDelete === 'SET NULL'
        ? `UPDATE ${name} SET ${column} = NULL ${where}`
        : `DELETE FROM ${name} ${where}`,
    );
  }
}

/** A view shows only the rows and fields of its own table. */
function dropStrangers(store: Store): void {
  for (const [table, column, parent] of [
    ['row_order', 'row', 'rows'],
    ['view_fields', 'field', 'fields'],
  ]) {
    store.run(
      `DELETE FROM ${table} WHERE (SELECT database FROM ${parent} WHERE key = ${column})
         <> (SELECT database FROM database_views WHERE key = view)`,
    );
  }
}

/** Pages and tables that have lost each other come together in the order in which they were made. */
function remakeViews(context: Context): void {
  const { store } = context;
  const alone = store.column<number>(
    'SELECT key FROM databases WHERE key NOT IN (SELECT database FROM database_views) ORDER BY key',
  );
  const pages = store.rows<{ id: string; layout: DatabaseViewLayout }>(
    `SELECT id, layout FROM views WHERE layout <> ? AND id NOT IN (SELECT id FROM database_views)
     ORDER BY create_time, place`,
    ViewLayoutPB.Document,
  );
  for (const { id, layout } of pages) {
    const database = alone.shift();
    if (database === undefined) createDatabase(context, id, layout);
    else addView(store, database, id, databaseLayoutOf(layout));
  }
  for (const database of alone) addView(store, database, newId(), databaseLayoutOf(ViewLayoutPB.Grid));
}

function mendPrimaryField(store: Store, database: number): void {
  if (store.value('SELECT key FROM fields WHERE database = ? AND is_primary', database) !== undefined) return;
  const sql = 'SELECT key FROM fields WHERE database = ? AND type = ? ORDER BY key';
  const first = store.value<number>(sql, database, FieldType.RichText);
  if (first === undefined) {
    addField(store, database, {
      fieldType: FieldType.RichText,
      name: speaker(store)('Name'),
      isPrimary: true,
    });
  } else store.run('UPDATE fields SET is_primary = 1 WHERE key = ?', first);
}

function mendTypeOptions(store: Store): void {
  const lost = store.rows<{ key: number; type: FieldType }>(
    `SELECT key, type FROM fields
     WHERE NOT EXISTS (SELECT 1 FROM type_options AS own WHERE field = key AND own.type = fields.type)`,
  );
  for (const { key, type } of lost) saveTypeOption(store, key, type, fieldKinds[type].newOption(store));
}

/** Every view shows all rows and fields of its table, each in an order of its own. */
function fillViews(store: Store): void {
  store.run(
    `INSERT INTO row_order (view, place, row)
     SELECT views.key,
       row_number() OVER (PARTITION BY views.key ORDER BY rows.key)
         + ifnull((SELECT max(place) FROM row_order WHERE view = views.key), 0),
       rows.key
     FROM database_views AS views JOIN rows USING (database)
     WHERE NOT EXISTS (SELECT 1 FROM row_order WHERE view = views.key AND row = rows.key)`,
  );
  store.run(
    `INSERT INTO view_fields (view, field, place, visibility, width)
     SELECT views.key, fields.key,
       row_number() OVER (PARTITION BY views.key ORDER BY fields.key)
         + ifnull((SELECT max(place) FROM view_fields WHERE view = views.key), 0),
       ?, 150
     FROM database_views AS views JOIN fields USING (database)
     WHERE NOT EXISTS (SELECT 1 FROM view_fields WHERE view = views.key AND field = fields.key)`,
    FieldVisibilityPB.AlwaysShown,
  );
}
