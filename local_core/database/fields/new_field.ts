/*
 * Stores a new field together with its type option and a place in each view of its database. The
 * row in `fields` comes first, because the key it returns is what the rows in `type_options` and
 * `view_fields` refer to. `saveTypeOption` also serves later changes of an option.
 */
import { type FieldType, FieldVisibilityPB } from '~proto/field_pb.ts';
import { newId } from '../../engine/ids.ts';
import { checkShort } from '../../engine/length_limits.ts';
import type { Store } from '../../store/store.ts';
import { speaker } from '../../texts/texts.ts';
import { checkLength } from '../length_limit.ts';
import { viewsOf } from '../views/database_view.ts';
import { fieldKinds } from './field_kinds.ts';

export interface NewField {
  fieldType: FieldType;
  /** Absent: the name that its type gives. */
  name?: string;
  /** Absent: as in every new field of the type. */
  option?: Uint8Array;
  isPrimary?: boolean;
}

const width = 150;

/** Adds a field to a database, at the end of all its views. Gives its key and id. */
export function addField(
  store: Store,
  database: number,
  { fieldType, name, option, isPrimary = false }: NewField,
): { key: number; id: string } {
  const kind = fieldKinds[fieldType];
  const id = newId();
  // Only an absent name gives way to the type's own; an empty one is passed on as it is.
  const key = store.value<number>(
    'INSERT INTO fields (id, database, name, type, is_primary) VALUES (?, ?, ?, ?, ?) RETURNING key',
    id,
    database,
    checkShort(name ?? kind.newName(speaker(store))),
    fieldType,
    isPrimary,
  )!;
  saveTypeOption(store, key, fieldType, option ?? kind.newOption(store));
  // Places are counted per view: after 0 to 4 comes 5, and a view without fields has no maximum
  // and starts at 0.
  for (const view of viewsOf(store, database)) {
    store.run(
      `INSERT INTO view_fields (view, field, place, visibility, width)
       VALUES (?1, ?2, (SELECT ifnull(max(place) + 1, 0) FROM view_fields WHERE view = ?1), ?3, ?4)`,
      view.key,
      key,
      FieldVisibilityPB.AlwaysShown,
      width,
    );
  }
  return { key, id };
}

export function saveTypeOption(store: Store, field: number, fieldType: FieldType, option: Uint8Array): void {
  // The type is part of the row because `writtenCells` looks here for the options of the field's
  // other types.
  const sql = 'INSERT OR REPLACE INTO type_options (field, type, option) VALUES (?, ?, ?)';
  store.run(sql, field, fieldType, checkLength(option));
}
