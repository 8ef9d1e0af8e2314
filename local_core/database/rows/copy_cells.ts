import type { FieldType } from '~proto/field_pb.ts';
import type { Store } from '../../store/store.ts';
import type { Field } from '../fields/field.ts';
import { fieldKinds } from '../fields/field_kinds.ts';
import { isSelect } from '../fields/kinds/select.ts';

interface CellsCopy {
  from: Field;
  /** The key of the field that gets the copies. */
  to: number;
  /** How far the keys of the rows that get them lie behind the old ones. */
  rowDistance?: number;
  /** The key of the only row to copy; absent for the whole column. */
  row?: number;
  /** The ids of a select field's options, each with that of its copy; absent where they stay the same. */
  options?: ReadonlyMap<string, string>;
}

/** Copies cells, with what they have held under the field's former types. */
export function copyCells(store: Store, { from, to, rowDistance = 0, row, options }: CellsCopy): void {
  const copyOf = (type: FieldType): string =>
    options && isSelect(type)
      ? // Choices of options that are gone have no copy.
        '(SELECT json_group_array(ids.value) FROM json_each(content) AS choice JOIN ids ON ids.key = choice.value)'
      : (fieldKinds[type].copiedContent ?? 'content');
  const copy = (table: string, type: FieldType, columns: string, where: string) =>
    store.run(
      `WITH ids AS (SELECT key, value FROM json_each(?5))
       INSERT INTO ${table} (field, row, ${columns}content)
       SELECT ?1, row + ?2, ${columns}copy FROM (
         SELECT row, ${columns}iif(content = '', '', ${copyOf(type)}) AS copy FROM ${table}
         WHERE field = ?3 AND (?4 IS NULL OR row = ?4)${where}
       ) WHERE copy NOT IN ('[]', '{}')`,
      to,
      rowDistance,
      from.key,
      row,
      JSON.stringify(Object.fromEntries(options ?? [])),
    );
  copy('cells', from.fieldType, '', '');
  const types = store.column<FieldType>('SELECT type FROM type_options WHERE field = ?', from.key);
  // Most fields have never had another type.
  if (types.length === 1) return;
  for (const type of types) copy('former_cells', type, 'type, ', ` AND type = ${type}`);
  store.run(
    `INSERT INTO written_types (field, row, type, database)
     SELECT ?1, row + ?2, type, (SELECT database FROM fields WHERE key = ?1) FROM written_types
     WHERE field = ?3 AND (?4 IS NULL OR row = ?4)`,
    to,
    rowDistance,
    from.key,
    row,
  );
}
