import { holdThroughCrash, type Unsaved } from '~/bridge/unsaved/unsaved.ts';
import type { CellContext } from '../../../core/cells/cell_mem_cache.ts';
import type { DatabaseController } from '../../../core/database_controller.ts';
import { isVisible } from '../../../core/fields/field_info.ts';
import type { CellTexts } from './pasted_texts.ts';

/** A sheet that is being pasted. When the page ends, the core may have only some of its rows and cells. */
export interface UnsavedSheet extends Unsaved {
  readonly kind: 'sheet';
  readonly viewId: string;
  /** The first cell. Without a row, the sheet comes behind the last one that there was. */
  readonly at: Partial<CellContext>;
  readonly lastRowId: string | undefined;
  /** The columns that it fills. */
  readonly fieldIds: readonly string[];
  readonly texts: CellTexts;
}

let count = 0;

/** Holds it until the function that it returns is called. A single text is stored as a whole, or not at all. */
export function holdSheet(
  database: DatabaseController,
  at: Partial<CellContext>,
  texts: CellTexts,
): () => void {
  const { viewId, state } = database;
  // Where rows are sorted or left out, nobody could tell later which ones it has filled.
  if (texts.flat().length < 2 || state.sorts.length > 0 || state.filters.length > 0) return () => {};
  const lastRowId = state.rows.at(-1)?.rowId;
  const fieldIds = columnsFor(database, at, texts);
  const sheet: UnsavedSheet = { kind: 'sheet', viewId, at, lastRowId, fieldIds, texts };
  return holdThroughCrash(`sheet ${count++}`, sheet);
}

/** Those that the texts fill from this cell on, as the view shows them now. */
export function columnsFor(
  { state }: DatabaseController,
  { fieldId }: Partial<CellContext>,
  texts: CellTexts,
): readonly string[] {
  const shown = state.fields.filter(isVisible).map(({ field }) => field.id);
  const first = fieldId ? shown.indexOf(fieldId) : 0;
  const width = texts.reduce((widest, { length }) => Math.max(widest, length), 0);
  return first < 0 ? [] : shown.slice(first, first + width);
}
