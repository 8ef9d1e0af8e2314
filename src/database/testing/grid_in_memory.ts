/*
 * Sets up a grid in memory for tests of cells, pasting and undoing, and reads back what the core
 * holds as a table of texts. Starting swaps the fields that come with the grid for one column of
 * each type, and only then begins to follow the history. Tests name cells by row and column
 * number, which are turned into ids against the grid's state at that moment. Whoever starts a grid
 * ends it with `leave`, which also stops the following.
 */
import { send, sendAndRead } from '~/bridge/dispatch.ts';
import { settled } from '~/workspace/testing/workspace_in_memory.ts';
import { FieldType } from '~proto/field_pb.ts';
import { nextTurn } from '../../../local_core/engine/next_turn.ts';
import { textOfData } from '../cells/cell_contents.ts';
import { type CellContext, readCell } from '../core/cells/cell_mem_cache.ts';
import { cellTurns } from '../core/cells/cell_turns.ts';
import { fillCells } from '../views/grid/clipboard/fill_cells.ts';
import type { CellTexts } from '../views/grid/clipboard/pasted_texts.ts';
import { historyOf, type TableHistory } from '../views/history/table_history.ts';
import { answerOf, DatabaseInMemory, leave } from './database_in_memory.ts';

export const types = [
  FieldType.RichText,
  FieldType.Number,
  FieldType.Checkbox,
  FieldType.MultiSelect,
  FieldType.DateTime,
] as const;

/** A grid with a column of each type above, what it shows, and its history. */
export class Grid {
  readonly history: TableHistory;
  readonly #endFollowing: () => void;

  private constructor(
    readonly memory: DatabaseInMemory,
    readonly columns: readonly string[],
  ) {
    // By now `start` has made all the columns, so the history is followed only from a finished
    // grid on.
    this.history = historyOf(memory.grid);
    this.#endFollowing = this.history.follow();
  }

  static async start(): Promise<Grid> {
    const memory = await DatabaseInMemory.start();
    const { viewId, state } = memory.grid;
    // The first field stays and stands for the first of `types`, so a column's number is also its
    // type's place in that list.
    const [name, ...others] = state.fields.map(({ field }) => field.id);
    for (const fieldId of others) await send('DeleteField', { viewId, fieldId });
    const columns = [name!];
    for (const fieldType of types.slice(1)) {
      columns.push(answerOf(await send('CreateField', { viewId, fieldType })).id);
    }
    await settled();
    return new Grid(memory, columns);
  }

  /** From now on the core takes its time, and keeps the order of what it is asked. */
  makeBusy(turns: () => number): void {
    const { core } = this.memory;
    const { asyncEvent } = core;
    // Each request is chained to the one before. If `turns` gives 3 and then 1, the second request
    // still goes out after the first, though its own wait is shorter.
    let last = Promise.resolve();
    core.asyncEvent = (...request) => {
      last = last.then(() => pass(turns())).then(() => asyncEvent(...request));
    };
  }

  /** Leaves its page. */
  leave(): void {
    this.#endFollowing();
    leave(this.memory.grid);
  }

  /**
   * Both numbers count from 0 and must exist: the row in the present order of the view, the column
   * in that of `types`.
   */
  at(row: number, column: number) {
    return { rowId: this.memory.grid.state.rows[row]!.rowId, fieldId: this.columns[column]! };
  }

  cell(row: number, column: number) {
    const { rowId, fieldId } = this.at(row, column);
    const database = this.memory.grid;
    return {
      database,
      row: { rowId },
      field: database.state.fields.find(({ field }) => field.id === fieldId)!,
    };
  }

  /**
   * The turns are held for the whole paste and handed on to `fillCells`.
   */
  paste(at: CellContext, textsFor: () => CellTexts) {
    return cellTurns().hold((turns) => fillCells(this.memory.grid, at, textsFor, turns));
  }

  /**
   * Asks the core for each cell instead of looking at what the grid has in memory. The parts of a
   * text are sorted, so "b, a" reads "a, b" and the order in which options were chosen doesn't
   * count.
   */
  async shown(columns = this.columns): Promise<string[][]> {
    await settled();
    const { viewId, state } = this.memory.grid;
    const read = async (rowId: string, fieldId: string) => {
      const data = answerOf(await sendAndRead(readCell, 'GetCell', { viewId, rowId, fieldId }));
      const field = state.fields.find(({ field }) => field.id === fieldId)!;
      const text = textOfData(data, field);
      // A box that isn't ticked reads like an empty cell.
      return text === 'No' ? '' : text.split(', ').sort().join(', ');
    };
    return Promise.all(
      state.rows.map(({ rowId }) => Promise.all(columns.map((fieldId) => read(rowId, fieldId)))),
    );
  }
}

/** Lets a busy core do something else. */
export const pass = async (turns: number) => {
  for (let turn = 0; turn < turns; turn++) await nextTurn();
};
