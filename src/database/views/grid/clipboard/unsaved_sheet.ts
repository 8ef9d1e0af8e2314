import { holdThroughCrash, type Unsaved } from '~/bridge/unsaved/unsaved.ts';
import type { CellContext } from '../../../core/cells/cell_mem_cache.ts';
import type { DatabaseController } from '../../../core/database_controller.ts';
import type { CellTexts } from './pasted_texts.ts';

/** A sheet that is being pasted. When the page ends, the core may have only some of its rows and cells. */
export interface UnsavedSheet extends Unsaved {
  readonly kind: 'sheet';
  readonly viewId: string;
  /** The first cell. Without a row, the sheet comes behind the last one that there was. */
  readonly at: Partial<CellContext>;
  readonly lastRowId: string | undefined;
  readonly texts: CellTexts;
}

let count = 0;

/** Holds it until the function that it returns is called. A single text is stored as a whole, or not at all. */
export function holdSheet(
  database: DatabaseController,
  at: Partial<CellContext>,
  texts: CellTexts,
): () => void {
  // Where rows are sorted, nobody could tell later which ones it has filled.
  if (texts.flat().length < 2 || database.state.sorts.length > 0) return () => {};
  const { viewId, state } = database;
  const lastRowId = state.rows.at(-1)?.rowId;
  const sheet: UnsavedSheet = { kind: 'sheet', viewId, at, lastRowId, texts };
  return holdThroughCrash(`sheet ${count++}`, sheet);
}
