import type { StoredCell } from './cell_kind.ts';

/** By which the core finds a cell. */
export const idsOf = ({ database, field, row }: StoredCell) => ({
  viewId: database.viewId,
  fieldId: field.field.id,
  rowId: row.rowId,
});

/** By which what is typed there is found again until it is stored. */
export const textPlaceOf = (cell: StoredCell) => ({ kind: 'cell', ...idsOf(cell) }) as const;
