import type { DatabaseController } from '../core/database_controller.ts';
import { isVisible } from '../core/fields/field_info.ts';
import { writtenCell } from './written_cell.ts';

/** A view as it is written for others: what its cells read, in its own columns and order. */
export interface WrittenTable {
  /** The first one has the columns' names. */
  readonly lines: readonly (readonly string[])[];
  readonly isWhole: boolean;
}

/** All of an open view that has been read, for printing and copying, which can't wait for the rest. */
export function writtenNow({ state, cells }: DatabaseController): WrittenTable {
  const fields = state.fields.filter(isVisible);
  const lines = [fields.map(({ field }) => field.name)];
  for (const { rowId } of state.rows) {
    const places = fields.map(({ field }) => ({ rowId, fieldId: field.id }));
    if (!places.every((place) => cells.isRead(place))) continue;
    lines.push(fields.map((field, column) => writtenCell(cells.get(places[column]!), field)));
  }
  return { lines, isWhole: state.loadingState.type === 'finish' && lines.length > state.rows.length };
}
