import type { CellContext } from '../../core/cells/cell_mem_cache.ts';
import type { Columns } from './columns.ts';
import type { KeptCell } from './kept_cells.ts';

/**
 * What people do at once: type a word, paste a sheet, delete a row. A step knows what was there before, and so how to turn
 * it back: its cells get what they held, rows that came with it go, those that went come back, and one that was moved takes
 * its old place. Turned back (`turn_back.ts`), it becomes the step that leads here again.
 */
export class Step {
  /** What the cells held before, by `keyOf`. */
  readonly cells = new Map<string, KeptCell>();
  /** By their ids. */
  readonly came = new Map<string, NewRow>();
  /** The core keeps them whole. */
  readonly went: string[] = [];
  moved: RowMove | undefined;

  get isEmpty(): boolean {
    return this.cells.size + this.came.size + this.went.length === 0 && !this.moved;
  }
}

/** A step on the pile. */
export class DoneStep {
  /** Whether the core has taken any of its changes. */
  isTaken = false;
  /** The present columns, once the person was told that they have changed since this step. */
  toldOf: Columns | undefined;
  /** Called when it has been turned back. */
  readonly onUndone: (() => void)[] = [];

  constructor(
    /** Tells it from others while it goes on. */
    readonly id: symbol,
    /** As they were then. */
    readonly columns: Columns,
    readonly step = new Step(),
  ) {}
}

export interface NewRow {
  readonly rowId: string;
  readonly hasNotes: boolean;
}

/** A row that takes the place of another. */
export interface RowMove {
  readonly rowId: string;
  readonly toRowId: string;
}

export const keyOf = ({ rowId, fieldId }: CellContext) => `${rowId}:${fieldId}`;
