import { type DescMessage, fromBinary } from '@bufbuild/protobuf';
import { readTypeOption, type TypeWithOption, writeTypeOption } from '~/bridge/protocol/type_options.ts';
import { BoardLayoutSettingPBSchema, CalendarLayoutSettingPBSchema } from '~proto/database_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import { ReminderPBSchema } from '~proto/reminder_pb.ts';
import { AppearanceSettingsPBSchema } from '~proto/settings_pb.ts';
import { fieldKinds } from '../database/fields/field_kinds.ts';
import { isSelect } from '../database/fields/kinds/select.ts';
import { saveTypeOption } from '../database/fields/new_field.ts';
import { decodeMeta, encodeMeta } from '../database/rows/row.ts';
import { newId } from '../engine/ids.ts';
import { readAppearance } from '../settings/app_language.ts';
import type { Store } from '../store/store.ts';
import { optionsIn } from './options_in.ts';

/** Lets go of stored messages that are no longer any: whoever reads one relies on it. */
export function mendRecords(store: Store): void {
  const isMessage = (schema: DescMessage) => (bytes: Uint8Array) => fromBinary(schema, bytes);
  const drop = (table: string, column: string, read: (bytes: Uint8Array) => unknown, sql: string) => {
    const records = store.column<Uint8Array>(
      `SELECT DISTINCT ${column} FROM ${table} WHERE ${column} NOTNULL`,
    );
    for (const record of records)
      if (!isReadable(() => read(record))) store.run(`${sql} WHERE ${column} = ?`, record);
  };
  // Other settings are sealed, and not for anybody to read here.
  const appearance = readAppearance(store);
  if (appearance && !isReadable(() => fromBinary(AppearanceSettingsPBSchema, appearance))) {
    store.run("DELETE FROM settings WHERE name = 'appearance'");
  }
  drop('reminders', 'record', isMessage(ReminderPBSchema), 'DELETE FROM reminders');
  for (const [column, schema] of [
    ['board_setting', BoardLayoutSettingPBSchema],
    ['calendar_setting', CalendarLayoutSettingPBSchema],
  ] as const) {
    drop('database_views', column, isMessage(schema), `UPDATE database_views SET ${column} = NULL`);
  }
  store.run('DELETE FROM former_arrangements WHERE NOT json_valid(groups)');
  mendTypes(store);
  mendOptions(store);
  mendMetas(store);
}

/** A field of a type that nobody knows becomes one of texts. */
function mendTypes(store: Store): void {
  const types = Object.keys(fieldKinds).join();
  store.run(`UPDATE fields SET type = ? WHERE type NOT IN (${types})`, FieldType.RichText);
  store.run(`DELETE FROM type_options WHERE type NOT IN (${types})`);
}

function mendOptions(store: Store): void {
  const options = store.rows<{ field: number; type: TypeWithOption; option: Uint8Array }>(
    'SELECT field, type, option FROM type_options WHERE length(option) > 0',
  );
  for (const { field, type, option } of options) {
    if (isReadable(() => readTypeOption({ fieldType: type, typeOptionData: option }, type))) continue;
    const options = isSelect(type) ? optionsIn(option) : [];
    if (options.length > 0)
      saveTypeOption(store, field, type, writeTypeOption(FieldType.MultiSelect, { options }));
    else store.run('DELETE FROM type_options WHERE field = ? AND type = ?', field, type);
  }
}

/**
 * A row whose own record is lost begins a new page, and keeps its cells. Zeros are read as an empty record with something
 * behind it, and with that no table could be opened.
 */
function mendMetas(store: Store): void {
  for (const { id, meta } of store.rows<{ id: string; meta: Uint8Array }>('SELECT id, meta FROM rows')) {
    if (isReadable(() => decodeMeta(meta)) && encodeMeta(decodeMeta(meta)).length === meta.length) continue;
    const made = encodeMeta({ id, documentId: newId(), isDocumentEmpty: true });
    store.run('UPDATE rows SET meta = ? WHERE id = ?', made, id);
  }
}

function isReadable(read: () => unknown): boolean {
  try {
    read();
    return true;
  } catch {
    return false;
  }
}
