import { readTypeOption, writeTypeOption } from '~/bridge/protocol/type_options.ts';
import { FieldType } from '~proto/field_pb.ts';
import { newId } from '../../engine/ids.ts';
import type { Store } from '../../store/store.ts';
import { copyCells } from '../rows/copy_cells.ts';
import type { Field } from './field.ts';
import { addField, saveTypeOption } from './new_field.ts';

/**
 * Adds a copy of a field to a database, with its cells and all that comes back with its former types. The copied rows'
 * keys lie `rowDistance` behind the old ones.
 */
export function copyField(
  store: Store,
  database: number,
  from: Field,
  rowDistance = 0,
): { key: number; id: string } {
  const { fieldType, name, isPrimary } = from;
  /** New ids for the options of select fields, by the old ones. */
  const ids = new Map<string, string>();
  const copied = (type: FieldType, option: Uint8Array): Uint8Array => {
    const field = { fieldType: type, typeOptionData: option };
    const read = readTypeOption(field, FieldType.SingleSelect, FieldType.MultiSelect);
    if (!read) return option;
    for (const { id } of read.options) if (!ids.has(id)) ids.set(id, newId());
    const options = read.options.map((each) => ({ ...each, id: ids.get(each.id)! }));
    return writeTypeOption(type as FieldType.SingleSelect, { options, disableColor: read.disableColor });
  };
  const option = copied(fieldType, from.typeOptionData);
  const copy = addField(store, database, { fieldType, name, option, isPrimary: isPrimary === 1 });
  const others = store.rows<{ type: FieldType; option: Uint8Array }>(
    'SELECT type, option FROM type_options WHERE field = ? AND type <> ?',
    from.key,
    fieldType,
  );
  for (const other of others) {
    saveTypeOption(store, copy.key, other.type, copied(other.type, other.option));
  }
  copyCells(store, { from, to: copy.key, rowDistance, options: ids });
  return copy;
}
