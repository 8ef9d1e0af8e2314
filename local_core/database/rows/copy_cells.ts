import type { Store } from '../../store/store.ts';
import type { Field } from '../fields/field.ts';
import { fieldKinds } from '../fields/field_kinds.ts';

interface CellsCopy {
  from: Field;
  /** The key of the field that gets the copies. */
  to: number;
  /** How far the keys of the rows that get them lie behind the old ones. */
  rowDistance?: number;
  /** The key of the only row to copy; absent for the whole column. */
  row?: number;
  /** The ids of a select field's options, each with that of its copy. */
  options?: ReadonlyMap<string, string>;
}

export function copyCells(store: Store, { from, to, rowDistance = 0, row, options }: CellsCopy): void {
  const content = options
    ? `(SELECT json_group_array(copy.value)
        FROM json_each(content) AS choice JOIN json_each(?5) AS copy ON copy.key = choice.value)`
    : (fieldKinds[from.fieldType].copiedContent ?? 'content');
  const values = [to, rowDistance, from.key, row];
  store.run(
    `INSERT INTO cells (field, row, content)
     SELECT ?1, row + ?2, copy
     FROM (SELECT row, ${content} AS copy FROM cells WHERE field = ?3 AND ${row === undefined ? '?4 IS NULL' : 'row = ?4'})
     WHERE copy NOT IN ('[]', '{}')`,
    ...(options ? [...values, JSON.stringify(Object.fromEntries(options))] : values),
  );
}
