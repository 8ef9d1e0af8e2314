/*
 * Runs random series of pastes, row changes, column changes and view changes on a table in memory,
 * and checks that each undo brings back what was seen before. A second class instance stands for
 * an unrelated table, which the undos must leave alone. The test keeps a stack of readings beside
 * the history: one is pushed before each step that can be undone, and popped when that step was
 * undone. Readings are compared only in the views and columns that both have, since changes of
 * columns and views aren't undone.
 */
import { expect, test } from 'vitest';
import { services } from '~/base/services.ts';
import { fc } from '~/base/testing/chance.ts';
import { send, sendAndRead } from '~/bridge/dispatch.ts';
import { remindersKey } from '~/notifications/reminders.ts';
import { currentMessage, dismissMessages } from '~/ui_kit/message_bar/messages.ts';
import { settled } from '~/workspace/testing/workspace_in_memory.ts';
import { FieldType } from '~proto/field_pb.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { textOfData } from '../../cells/cell_contents.ts';
import { chooseCellReminder } from '../../cells/date/change_cell_date.ts';
import { type CellData, cellValue, ifRead } from '../../core/cells/cell_data.ts';
import { readCell } from '../../core/cells/cell_mem_cache.ts';
import { cellTurns } from '../../core/cells/cell_turns.ts';
import type { DatabaseController } from '../../core/database_controller.ts';
import { answerOf, DatabaseInMemory, open } from '../../testing/database_in_memory.ts';
import { fillCells } from '../grid/clipboard/fill_cells.ts';
import { historyOf, type TableHistory } from './table_history.ts';

const columnTypes = [
  FieldType.RichText,
  FieldType.Number,
  FieldType.Checkbox,
  FieldType.MultiSelect,
  FieldType.SingleSelect,
  FieldType.DateTime,
  FieldType.Checklist,
  FieldType.URL,
  FieldType.CreatedTime,
] as const;
/**
 * Picked by index in `paste`. The same word lands in columns of different types, so `5` may be
 * written to a number, a checkbox or a date.
 */
const words = ['', '5', 'Yes', 'red, blue', 'May 4, 2031', 'soon', '250'];

/** What is there at some moment. */
interface Seen {
  /** The ids of the rows by the views that show them, each in its order. */
  readonly rows: ReadonlyMap<string, readonly string[]>;
  /** The texts of the cells by row and column. */
  readonly cells: ReadonlyMap<string, string>;
}

/** A table whose columns and views come, go and change while its rows do. */
class ChangingTable {
  /** The rows from the start. */
  readonly #first: readonly string[];
  readonly boards: DatabaseController[] = [];
  /** Columns are others when their type was changed: what was written under one type needn't be there under another. */
  readonly #changes = new Map<string, number>();
  /** The pages of the rows that have notes. */
  readonly notes = new Map<string, string>();
  /** Copies of them, which have notes, too. */
  readonly #copies = new Set<string>();
  /**
   * Shared by `paste` and `remind`, so that no name is written twice in one table.
   */
  #written = 0;

  constructor(
    readonly table: DatabaseController,
    readonly history = historyOf(table),
  ) {
    // The function that ends this isn't called. `undo` follows only while it runs; without this
    // follower its release would be the last one, and would empty both piles.
    history.follow();
    this.#first = table.state.rows.map(({ rowId }) => rowId);
  }

  async see(): Promise<Seen> {
    await settled();
    const { viewId, state } = this.table;
    const rowIds = state.rows.map(({ rowId }) => rowId);
    const cells = await Promise.all(
      state.fields.flatMap((field) =>
        rowIds.map(async (rowId) => {
          const { id: fieldId } = field.field;
          const data = answerOf(await sendAndRead(readCell, 'GetCell', { viewId, rowId, fieldId }));
          // With the count in the key, a column is another one after a change of type: `r1 f1 0`
          // becomes `r1 f1 1`, and `shared` leaves both out.
          const key = `${rowId} ${fieldId} ${this.#changes.get(fieldId) ?? 0}`;
          // Sorted, because the order of the options in a cell doesn't matter here: `red, blue`
          // and `blue, red` both read as `blue, red`.
          const text = textOfData(data, field).split(', ').sort().join(', ');
          // A box that isn't ticked reads like an empty cell.
          const shown = text === 'No' ? '' : text;
          // The reminder is part of the text, so one that is lost or left behind by an undo shows
          // up as a difference.
          return [key, hasReminder(data) ? `${shown} ⏰` : shown] as const;
        }),
      ),
    );
    // Asks the core for the rows of each view instead of relying on what the grid shows. Their
    // order counts, too.
    const views = await Promise.all(
      [this.table, ...this.boards].map(async ({ viewId: value }) => {
        const { rows } = answerOf(await send('GetDatabase', { value }));
        return [value, rows.map(({ id }) => id)] as const;
      }),
    );
    return { rows: new Map(views), cells: new Map(cells) };
  }

  /**
   * Wraps around: 7 in a table of three rows is the row at index 1. Without rows the remainder is
   * NaN, which finds nothing, so callers must expect undefined.
   */
  rowAt = (row: number) => this.table.state.rows[row % this.table.state.rows.length]?.rowId;

  /** A column besides the names. */
  columnAt = (column: number) => {
    const others = this.table.state.fields.filter(({ field }) => !field.isPrimary);
    return others[column % others.length]?.field.id;
  };

  /** Each paste is seen: it brings new names. */
  paste(row: number, lines: readonly (readonly number[])[]) {
    // The first free number makes the name, and the picks follow: `[1, 3]` gives `name 0`, `5`,
    // `red, blue`. An empty line still writes a name.
    const texts = lines.map((line) => [`name ${this.#written++}`, ...line.map((pick) => words[pick]!)]);
    const [rowId, fieldId] = [this.rowAt(row), this.table.state.fields[0]!.field.id];
    const at = rowId ? { rowId, fieldId } : { fieldId };
    // All cells and new rows get the same turns, which makes the paste one step, undone by one
    // undo.
    return cellTurns().hold((turns) => fillCells(this.table, at, () => texts, turns));
  }

  async writeNotes(row: number): Promise<void> {
    const { viewId } = this.table;
    const rowId = this.rowAt(row);
    // Only for rows from the start: an undo of a new row that has notes would ask.
    if (!rowId || !this.#first.includes(rowId)) return;
    const { documentId } = answerOf(await send('GetRowMeta', { viewId, rowId }));
    answerOf(await send('CreateOrphanView', { viewId: documentId }));
    answerOf<unknown>(await send('UpdateRowMeta', { viewId, id: rowId, isDocumentEmpty: false }));
    // Kept for the end of the test, where the row must still have this very document. Notes aren't
    // a step, so no reading is pushed for them.
    this.notes.set(rowId, documentId);
  }

  hasNotes = (rowId: string) => this.notes.has(rowId) || this.#copies.has(rowId);

  async copy(rowId: string, history: TableHistory): Promise<void> {
    const known = new Set(this.table.state.rows.map((row) => row.rowId));
    await history.duplicateRow(rowId);
    await settled();
    // The copy is known only by its id being new, hence the list from before and the wait until
    // all has settled.
    const copy = this.table.state.rows.find((row) => !known.has(row.rowId));
    if (copy && this.hasNotes(rowId)) this.#copies.add(copy.rowId);
  }

  /** Also a new name, or nobody would see the step when the date's column is gone. */
  remind(rowId: string): Promise<unknown> {
    const { viewId, state, cells } = this.table;
    const date = state.fields.find(({ field }) => field.fieldType === FieldType.DateTime);
    const name = { rowId, fieldId: state.fields[0]!.field.id };
    // One hold for both changes: an undo must take back the reminder and the name together.
    return cellTurns().hold(async (turns) => {
      if (date) await chooseCellReminder({ viewId, rowId, fieldId: date.field.id }, 'oneDayBefore', turns);
      await cells.save(name, `name ${this.#written++}`, { turns });
    });
  }

  async setType(fieldId: string, fieldType: FieldType): Promise<void> {
    answerOf<unknown>(await send('UpdateFieldType', { viewId: this.table.viewId, fieldId, fieldType }));
    this.#changes.set(fieldId, (this.#changes.get(fieldId) ?? 0) + 1);
  }
}

const hasReminder = (data: CellData): boolean => {
  const { reminderId } = ifRead(cellValue(data, [FieldType.DateTime])) ?? {};
  // An id in the cell isn't enough, as the reminder itself must exist. Without an id, nothing
  // matches.
  return services.get(remindersKey).state.reminders.some(({ id }) => id === reminderId);
};

/** Of two moments, what stands in views and columns that were there at both, unchanged. */
function shared(one: Seen, other: Seen) {
  const rows = [...one.rows].filter(([viewId]) => other.rows.has(viewId));
  // Cuts off the row: `r1 f1 0` becomes `f1 0`.
  const columnOf = (key: string) => key.slice(key.indexOf(' ') + 1);
  const columns = new Set([...other.cells.keys()].map(columnOf));
  // Filters by column but not by row. A row that only one of the moments has stays in the
  // comparison and makes it fail.
  return { rows, cells: new Map([...one.cells].filter(([key]) => columns.has(columnOf(key))).sort()) };
}

const expectSame = (now: Seen, then: Seen) => expect(shared(now, then)).toEqual(shared(then, now));

/**
 * Kinds that are listed twice come up twice as often. Each record has all the values, though a
 * kind uses only some. Twenty steps at most stay below the hundred that a history keeps, so none
 * drops out while `before` still counts it.
 */
const someSteps = fc.array(
  fc.record({
    kind: fc.constantFrom(
      ...(['paste', 'paste', 'delete', 'delete', 'make', 'copy', 'notes', 'remind', 'undo', 'undo'] as const),
      ...(['type', 'type', 'removeColumn', 'addColumn', 'removeView', 'addView', 'elsewhere'] as const),
    ),
    row: fc.nat({ max: 7 }),
    column: fc.nat({ max: 7 }),
    type: fc.constantFrom(...columnTypes),
    lines: fc.array(fc.array(fc.nat({ max: words.length - 1 }), { maxLength: 5 }), {
      minLength: 1,
      maxLength: 3,
    }),
  }),
  { minLength: 5, maxLength: 20 },
);

test('whatever became of the columns and views, a step is turned back whole or not at all', async () => {
  await fc.assert(
    fc.asyncProperty(someSteps, async (steps) => {
      const memory = await DatabaseInMemory.start();
      const { grid, workspaceId } = memory;
      const table = new ChangingTable(grid);
      const { viewId } = grid;
      const beside = { parentViewId: workspaceId, name: 'Beside', layout: ViewLayoutPB.Grid };
      const other = new ChangingTable(await open(answerOf(await send('CreateView', beside)).id));
      // The last reading belongs to the step that the next undo turns back. After two pastes it
      // holds the states before the first and before the second; one undo must lead to the latter.
      const before: Seen[] = [];
      const step = async (change: () => Promise<unknown>) => {
        // Read before the change. The change has to be visible, because an undo passes over steps
        // that have nothing to turn back, and the readings would no longer match the steps.
        before.push(await table.see());
        await change();
      };

      /** Answers false when the step stays. */
      const undo = async (): Promise<boolean> => {
        const now = await table.see();
        const then = before.at(-1);
        // So that a message found below comes from this undo.
        dismissMessages();
        await table.history.undo();
        // The first undo after a change of columns only tells of it. The next one goes on, and
        // `before` has lost nothing yet.
        if (currentMessage()?.text.startsWith('Properties were changed last')) return undo();
        const seen = await table.see();
        // Either no step is left or a message says that it stays. Then nothing at all may have
        // changed, and the reading isn't popped.
        if (!then || currentMessage()) {
          expect(seen).toEqual(now);
          return false;
        }
        expectSame(seen, then);
        // Redo must lead back to the state before the undo. The second undo then takes the step
        // away again, so that table and `before` agree when the reading is popped.
        await table.history.redo();
        expectSame(await table.see(), now);
        await table.history.undo();
        expectSame(await table.see(), then);
        before.pop();
        return true;
      };

      for (const { kind, row, column, type, lines } of steps) {
        const rowId = table.rowAt(row);
        const fieldId = table.columnAt(column);
        // Also what is done in another view is undone in the table.
        const views = [grid, ...table.boards];
        // With one board, column 3 picks index 1, the board. Its history isn't followed here, but
        // rows that it makes, copies or deletes are added to every followed history of the table.
        const history = historyOf(views[column % views.length]!);
        // Only what goes through `step` leaves a reading. Columns, views, notes and the other
        // table aren't in this history. A kind that lacks its row or column does nothing.
        if (kind === 'paste') await step(() => table.paste(row, lines));
        else if (kind === 'make') await step(() => history.createRow());
        else if (kind === 'undo') await undo();
        else if (kind === 'addColumn') await send('CreateField', { viewId, fieldType: type });
        else if (kind === 'addView') table.boards.push(await memory.addView(ViewLayoutPB.Board));
        else if (kind === 'removeView') {
          // No wrapping here: an index past the end takes out nothing, and no view is deleted.
          const [board] = table.boards.splice(row, 1);
          if (board) await send('DeleteView', { items: [board.viewId] });
        } else if (kind === 'elsewhere') {
          await other.paste(row, lines);
          const otherRow = other.rowAt(column);
          if (otherRow) await other.history.deleteRow(otherRow);
        } else if (kind === 'type' && fieldId) await table.setType(fieldId, type);
        else if (kind === 'removeColumn' && fieldId) await send('DeleteField', { viewId, fieldId });
        else if (kind === 'notes') await table.writeNotes(row);
        else if (kind === 'remind' && rowId) await step(() => table.remind(rowId));
        else if (kind === 'delete' && rowId) await step(() => history.deleteRow(rowId));
        else if (kind === 'copy' && rowId) await step(() => table.copy(rowId, history));
        await settled();
      }
      // Taken after the last change to the other table, so the undos that follow are all that
      // could alter it.
      const besideNow = await other.see();
      // Stops at the first step that stays, as those below it can't be reached.
      while (before.length > 0 && (await undo()));
      expect(await other.see()).toEqual(besideNow);

      for (const { rowId } of grid.state.rows) {
        const documentId = table.notes.get(rowId);
        const meta = answerOf(await send('GetRowMeta', { viewId, rowId }));
        expect(meta.isDocumentEmpty).toBe(!table.hasNotes(rowId));
        // Of copies only the mark is checked, as their documents weren't noted down.
        if (!documentId) continue;
        expect(meta.documentId).toBe(documentId);
        answerOf(await send('GetView', { value: documentId }));
        answerOf(await send('GetDocumentData', { documentId }));
      }
      for (const { viewId: value } of table.boards) answerOf(await send('GetGroups', { value }));
    }),
    { numRuns: Number(process.env.RUNS ?? 10) },
  );
});
