import type { FieldType } from '~proto/field_pb.ts';
import type { Store } from '../../store/store.ts';
import type { DatabaseView } from '../views/database_view.ts';
import type { Field } from './field.ts';
import { selectTypes } from './kinds/select.ts';

/** The first and last key of a range of rows, both included. */
export type Rows = readonly [first: number, last: number];

export const allRows: Rows = [0, Number.MAX_SAFE_INTEGER];

/** What a cell held, and the field as it was then. */
export interface CellOnceHeld {
  row: number;
  content: string;
  field: Field;
}

/**
 * Notes as which type each cell was last written. To be called before cells move to `former_cells` under a further
 * type: until then only that content is there.
 */
export function rememberWrittenTypes(store: Store, view: DatabaseView, field: Field, rows: Rows): void {
  store.run(
    `INSERT OR REPLACE INTO written_types (field, row, type, database)
     SELECT field, row, max(type), ? FROM former_cells
     WHERE field = ? AND row BETWEEN ? AND ? AND content <> ''
     GROUP BY row HAVING count(*) = 1`,
    view.database,
    field.key,
    ...rows,
  );
}

/** The cells as they were last written, where the field had another type then. */
export function writtenCells(store: Store, field: Field, rows: Rows): CellOnceHeld[] {
  const types = store.rows<{ fieldType: FieldType; typeOptionData: Uint8Array }>(
    'SELECT type AS fieldType, option AS typeOptionData FROM type_options WHERE field = ? AND type <> ?',
    field.key,
    field.fieldType,
  );
  return types.flatMap((type) => {
    const former = { ...field, ...type };
    return store
      .rows<{ row: number; content: string }>(
        `SELECT row, content FROM written_types JOIN former_cells USING (field, row, type)
         WHERE field = ? AND type = ? AND row BETWEEN ? AND ? AND content <> ''`,
        field.key,
        type.fieldType,
        ...rows,
      )
      .map((cell) => ({ ...cell, field: former }));
  });
}

/** Called when numbers get another format: deletes the texts that their cells held as other types, with old signs. */
export function forgetFormerSigns(store: Store, field: Field): void {
  const rows = store.column<number>("SELECT row FROM cells WHERE field = ? AND content <> ''", field.key);
  forgetOtherTypes(store, field, rows, [field.fieldType]);
}

/** Called when options are renamed or go: deletes the texts that their cells held as other types, with old names. */
export function forgetFormerNames(store: Store, field: Field, options: readonly string[]): void {
  const types = selectTypes.join();
  const rows = store.column<number>(
    `SELECT row FROM (
       SELECT row, content FROM cells WHERE field = ?1
       UNION ALL SELECT row, content FROM former_cells WHERE field = ?1 AND type IN (${types}) AND content <> ''
     ) WHERE EXISTS (SELECT 1 FROM json_each(content) WHERE value IN (SELECT value FROM json_each(?2)))`,
    field.key,
    JSON.stringify(options),
  );
  forgetOtherTypes(store, field, rows, selectTypes);
}

function forgetOtherTypes(
  store: Store,
  field: Field,
  rows: readonly number[],
  types: readonly FieldType[],
): void {
  for (const table of ['former_cells', 'written_types']) {
    store.run(
      `DELETE FROM ${table}
       WHERE field = ? AND type NOT IN (${types.join()}) AND row IN (SELECT value FROM json_each(?))`,
      field.key,
      JSON.stringify(rows),
    );
  }
}
