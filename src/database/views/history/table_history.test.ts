/*
 * Checks undo and redo in a table against a core in memory. The long test plays random steps on a
 * `Grid` and on a small `Model`, mostly without waiting for the grid, and compares their cells at
 * the end. Where a text is typed or pasted, the grid gets the first of a pair and the model the
 * second. The other tests each set up one case by hand, such as changed columns, a refusal by the
 * core, or a table that is left midway.
 */
import { expect, test } from 'vitest';
import { equals } from '~/base/equals.ts';
import { fc } from '~/base/testing/chance.ts';
import { send } from '~/bridge/dispatch.ts';
import { readTypeOption } from '~/bridge/protocol/type_options.ts';
import { pageToClose } from '~/platform/testing/page_to_close.ts';
import { currentMessage, dismissMessages } from '~/ui_kit/message_bar/messages.ts';
import { settled } from '~/workspace/testing/workspace_in_memory.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { NumberFormatPB } from '~proto/type_option_pb.ts';
import { emptyCell } from '../../cells/cell_contents.ts';
import { toggleTick } from '../../cells/checkbox/toggle_tick.ts';
import { createOption } from '../../cells/select_option/change_options.ts';
import { cellTurns } from '../../core/cells/cell_turns.ts';
import { saveField } from '../../core/fields/save_field.ts';
import { answerOf, open } from '../../testing/database_in_memory.ts';
import { Grid, pass, types } from '../../testing/grid_in_memory.ts';
import { historyOf } from './table_history.ts';

/** What is typed or pasted in each column, and what is there then. Without the latter the column can't read it. */
const texts: readonly (readonly (readonly [string, string?])[])[] = [
  [[''], ['tea'], ['milk'], ['1 lb']].map(([text]) => [text!, text!]),
  [['', ''], ['5', '5'], ['1,200', '1200'], ['five']],
  [
    ['', ''],
    ['Yes', 'Yes'],
    ['no', ''],
  ],
  [
    ['', ''],
    ['red', 'red'],
    ['blue, red', 'blue, red'],
    ['green', 'green'],
  ],
  [['', ''], ['May 4, 2031', '2031, May 4'], ['soon']],
];

type Place = readonly [row: number, column: number];
type Rows = readonly (readonly string[])[];

/**
 * Counts on through all runs, so that no two rows ever share a name.
 */
let rowCount = 0;
/** Behind its cells it has a name of its own: of two rows that hold the same, either may be the first. */
const makeRow = (cells: readonly string[] = types.map(() => '')) => [...cells, `row ${rowCount++}`];
const cellsIn = (row: readonly string[]) => row.slice(0, types.length);

/** What a grid and its history should do, without any core: each step leads back to the rows before it. */
class Model {
  rows: Rows = [makeRow(), makeRow(), makeRow()];
  /**
   * The rows as they were before each step, the latest last. 'refused' stands for a paste that
   * changed nothing, yet takes up one undo.
   */
  readonly #done: (Rows | 'refused')[] = [];
  #undone: (Rows | 'refused')[] = [];

  /**
   * A new step drops what could be redone. The old rows are kept as they are, so whoever calls
   * this must hand in a new array.
   */
  change(rows: Rows): void {
    this.#done.push(this.rows);
    this.#undone = [];
    this.rows = rows;
  }

  /**
   * Counts as a step even when the text is the same: redo is gone then, but an undo passes over
   * it.
   */
  write([row, column]: Place, text: string): void {
    this.change(this.rows.with(row, this.rows[row]!.with(column, text)));
  }

  paste([firstRow, firstColumn]: Place, pasted: readonly (readonly [string, string?])[][]): void {
    if (!pasted.flat().some(([text]) => text)) return;
    let isRefused = true;
    const rows = this.rows.map((row) => [...row]);
    pasted.forEach((line, index) => {
      const row = firstRow + index;
      // The lines come in order, so the table grows by one row at a time. `push` answers with the
      // new length, never 0: a row that was added makes this a real step even if none of its cells
      // takes a text.
      if (row === rows.length) isRefused = rows.push(makeRow()) === 0;
      line.forEach(([, shown], index) => {
        const column = firstColumn + index;
        if (column >= types.length) return;
        // A single text that the column can't read changes nothing. Among several, it empties the cell.
        if (shown === undefined && (pasted.flat().length === 1 || !rows[row]![column])) return;
        isRefused = false;
        rows[row]![column] = shown ?? '';
      });
    });
    if (isRefused) this.#done.push('refused');
    else this.change(rows);
  }

  undo = () => this.#turn(this.#done, this.#undone);
  redo = () => this.#turn(this.#undone, this.#done);

  /**
   * Takes the latest step from one list and puts the present rows on the other, so that undo and
   * redo are one walk in two directions. Changes nothing when the list is empty.
   */
  #turn(from: (Rows | 'refused')[], to: (Rows | 'refused')[]): void {
    for (let rows = from.pop(); rows; rows = from.pop()) {
      // Nothing of it is in the grid, so there is nothing to redo either.
      if (rows === 'refused') return;
      // Typing 'tea' over 'tea' left such a step: one undo goes on to the step before it, and the
      // skipped one isn't kept for redo.
      if (equals(rows, this.rows)) continue;
      to.push(this.rows);
      this.rows = rows;
      return;
    }
  }
}

/**
 * Undo stands here three times among 14, so that it is drawn more often and runs get deeper into
 * the history.
 */
const kindsOfSteps = [
  ...(['type', 'tick', 'choose', 'empty', 'paste', 'undo', 'undo', 'undo', 'redo', 'wait'] as const),
  ...(['make', 'copy', 'delete', 'move'] as const),
];
const someSteps = fc.array(
  fc.record({
    kind: fc.constantFrom(...kindsOfSteps),
    row: fc.nat({ max: 5 }),
    column: fc.nat({ max: types.length - 1 }),
    picks: fc.array(fc.array(fc.nat({ max: 3 }), { minLength: 1, maxLength: 3 }), {
      minLength: 1,
      maxLength: 3,
    }),
    /** How long somebody takes before the next key. */
    pause: fc.constantFrom(0, 0, 1, 5, 40),
  }),
  { minLength: 3, maxLength: 20 },
);

test('whatever keys do at any pace, however busy the core is, the grid holds what they meant', async () => {
  await fc.assert(
    fc.asyncProperty(someSteps, fc.array(fc.nat({ max: 50 }), { minLength: 1 }), async (steps, delays) => {
      const grid = await Grid.start();
      const { history } = grid;
      const model = new Model();
      let request = 0;
      /** Rows that are still coming or going are none to write in. */
      let reachable = 3;
      /** The first three may be others by now. */
      let isShifted = false;
      // The delays are used in turn and then from the start: with 0 and 50, every second call gets
      // 50. The list has at least one, or the index would be no number.
      grid.makeBusy(() => delays[request++ % delays.length]!);
      for (const { kind, row: anyRow, column, picks, pause } of steps) {
        // A row is dragged at once, and nobody drags one as quickly as a key repeats.
        if (isShifted || kind === 'move') {
          await cellTurns().send(settled);
          reachable = model.rows.length;
        }
        // Without rows, only making one, undo and redo make sense. `row` is NaN for them below,
        // which none of them uses.
        if (reachable === 0 && !/make|do/.test(kind)) continue;
        const row = anyRow % reachable;
        const [text, shown] = texts[column]![picks[0]![0]! % texts[column]!.length]!;
        // In the other columns, or with a text that can't be read, this falls through to the last
        // branch and only waits.
        if (kind === 'type' && column < 2 && shown !== undefined) {
          await pass(pause);
          // Not awaited, like the other changes to the grid here, so that the next step may come
          // while the core still works on this one.
          void grid.memory.grid.cells.save(grid.at(row, column), text);
          model.write([row, column], shown);
        } else if (kind === 'tick') {
          void toggleTick(grid.cell(row, 2));
          model.write([row, 2], model.rows[row]![2] ? '' : 'Yes');
        } else if (kind === 'choose') {
          const name = ['red', 'blue', 'grey'][picks[0]![0]! % 3]!;
          void createOption(grid.cell(row, 3) as never, name);
          // Choosing 'red' again leaves 'blue, red' as it was, while 'grey' makes it 'blue, grey,
          // red'.
          const chosen = new Set(model.rows[row]![3]!.split(', ').filter(Boolean)).add(name);
          model.write([row, 3], [...chosen].sort().join(', '));
        } else if (kind === 'empty') {
          void emptyCell(grid.cell(row, column));
          // Emptying an empty cell is no step, unlike typing in it: what was undone can still be
          // redone.
          if (model.rows[row]![column]) model.write([row, column], '');
        } else if (kind === 'paste') {
          const pasted = picks.map((line) =>
            line.map((pick, index) => {
              const known = texts[column + index] ?? texts[0]!;
              return known[pick % known.length]!;
            }),
          );
          void grid.paste(grid.at(row, column), () => pasted.map((line) => line.map(([text]) => text)));
          model.paste([row, column], pasted);
        } else if (kind === 'make') {
          void history.createRow();
          model.change([...model.rows, makeRow()]);
        } else if (kind === 'copy') {
          void history.duplicateRow(grid.at(row, 0).rowId);
          model.change(model.rows.toSpliced(row + 1, 0, makeRow(cellsIn(model.rows[row]!))));
        } else if (kind === 'delete') {
          void history.deleteRow(grid.at(row, 0).rowId);
          model.change(model.rows.toSpliced(row, 1));
        } else if (kind === 'move') {
          const to = picks.length % reachable;
          if (row === to) continue;
          void history.moveRow(grid.at(row, 0).rowId, grid.at(to, 0).rowId);
          // `to` counts in the table without the row, so the row ends there in both directions:
          // with a, b, c, moving 0 to 2 gives b, c, a.
          model.change(model.rows.toSpliced(row, 1).toSpliced(to, 0, model.rows[row]!));
        } else if (kind === 'undo') {
          void history.undo();
          model.undo();
        } else if (kind === 'redo') {
          void history.redo();
          model.redo();
        } else {
          await cellTurns().send(settled);
          reachable = model.rows.length;
        }
        // After these, the last rows may still be on their way in or out. As long as no row was
        // copied, deleted or moved, the first three stay; otherwise the count is read anew before
        // the next step.
        if (/paste|do/.test(kind)) reachable = 3;
        if (/copy|delete|move/.test(kind)) isShifted = true;
        await pass(pause);
      }
      // Both lists must agree at the end as well: a redo and an undo lead back here if there was
      // something to redo, and otherwise take off the last step in grid and model alike.
      await history.redo().then(() => history.undo());
      model.redo();
      model.undo();
      expect(await grid.shown()).toEqual(model.rows.map(cellsIn));
    }),
    { numRuns: Number(process.env.RUNS ?? 30) },
  );
});

test('a sheet comes back whole, also where a column has another type by now, and not at all where that can’t hold it', async () => {
  dismissMessages();
  const grid = await Grid.start();
  const { history, memory } = grid;
  const { viewId } = memory.grid;
  const fieldId = answerOf(await send('CreateField', { viewId, fieldType: FieldType.RichText })).id;
  answerOf(await saveField({ viewId, fieldId }, { name: 'Amount' }));
  const columns = [grid.columns[0]!, fieldId];
  const setType = async (fieldType: FieldType) => {
    await send('UpdateFieldType', { viewId, fieldId, fieldType });
    await settled();
  };
  const write = async (lines: readonly (readonly string[])[]) => {
    for (const [row, line] of lines.entries()) {
      for (const [column, text] of line.entries())
        await memory.grid.cells.save({ rowId: grid.at(row, 0).rowId, fieldId: columns[column]! }, text);
    }
  };
  const shown = () => grid.shown(columns).then((rows) => rows.slice(0, 2));
  await settled();
  await write([
    ['Hall', '250'],
    ['Tea', '3.50'],
  ]);
  // The sixth text lands in `Amount`, behind the grid's own five columns. The second line is
  // shorter, so '3.50' stays untouched.
  await grid.paste({ rowId: grid.at(0, 0).rowId, fieldId: columns[0]! }, () => [
    ['a', '', '', '', '', '7'],
    ['b'],
  ]);
  const pasted = await shown();
  await setType(FieldType.Number);
  // The first undo only tells that the columns have changed; the second carries it out.
  await history.undo();
  expect(currentMessage()?.text).toMatch('Properties were changed last');
  await history.undo();
  expect(await shown()).toEqual([
    ['Hall', '250'],
    ['Tea', '3.50'],
  ]);
  await history.redo();
  expect(await shown()).toEqual(pasted);

  await setType(FieldType.RichText);
  await write([['Hall', 'soon']]);
  await grid.paste({ rowId: grid.at(0, 0).rowId, fieldId: columns[0]! }, () => [
    ['c', '', '', '', '', '8'],
    ['d'],
  ]);
  await setType(FieldType.Number);
  dismissMessages();
  await history.undo();
  expect(currentMessage()?.text).toMatch('Properties were changed last');
  // 'soon' is no number, so the whole sheet stays, names included. The second try shows that the
  // step was kept and nothing older was undone in its place.
  for (let tries = 0; tries < 2; tries++) {
    await history.undo();
    expect(currentMessage()?.text).toBe('This only works once “Amount” has the type “Text” again.');
    expect(await shown()).toEqual([
      ['c', '8'],
      ['d', '3.50'],
    ]);
  }
  await setType(FieldType.RichText);
  await history.undo();
  expect((await shown())[0]).toEqual(['Hall', 'soon']);
});

test('a window that closes in the midst of an undo or redo asks first: half a sheet would stay', async () => {
  const mayClose = pageToClose();
  const grid = await Grid.start();
  await grid.paste(grid.at(0, 0), () => [['tea'], ['milk']]);
  // Both are called without their object, so they must not need it as `this`. `mayClose` is asked
  // before any await: the page has to be held as soon as the call returns.
  for (const turn of [grid.history.undo, grid.history.redo]) {
    const turned = turn();
    expect(mayClose()).toBe(false);
    await turned;
    expect(mayClose()).toBe(true);
  }
});

test('a sheet is taken back to its end, whenever somebody leaves the table meanwhile', async () => {
  for (let moment = 0; moment < 8; moment++) {
    const grid = await Grid.start();
    await grid.paste(grid.at(0, 0), () => [['tea'], ['milk'], ['salt']]);
    const rows = await grid.shown();
    // Writes over three rows and adds two, so the undo has both cells to give back and rows to
    // take away.
    await grid.paste(grid.at(0, 0), () => [['a'], ['b'], ['c'], ['d'], ['e']]);
    grid.makeBusy(() => 1);
    const undone = grid.history.undo();
    // Leaves after 0, 3, 6 and so on up to 21, to hit different stages of the undo.
    await pass(moment * 3);
    grid.leave();
    await undone;
    await pass(20);
    await open(grid.memory.grid.viewId);
    expect(await grid.shown()).toEqual(rows);
  }
});

test('a number comes back whatever format its column has since, and what is refused waits for the next try', async () => {
  dismissMessages();
  const grid = await Grid.start();
  const { history, memory } = grid;
  const { viewId, cells } = memory.grid;
  const setFormat = async (numberFormat: NumberFormatPB) => {
    answerOf(await saveField({ viewId, fieldId: grid.columns[1]! }, { numberFormat }));
    await settled();
  };
  const shown = async () => (await grid.shown())[0]!.slice(0, 2);
  await setFormat(NumberFormatPB.EUR);
  await grid.paste(grid.at(0, 0), () => [['tea', '1250.5']]);
  await cells.save(grid.at(0, 1), '99');
  await setFormat(NumberFormatPB.USD);

  await history.undo();
  expect(await shown()).toEqual(['tea', '$1,250.50']);
  await history.redo();
  memory.core.refuse('UpdateCell', ErrorCode.InvalidParams);
  // The refused undo must stay on the pile: the same call, once the core takes it, brings back
  // 1,250.50 and not the state before the paste.
  await history.undo();
  memory.core.allow('UpdateCell');
  expect(await shown()).toEqual(['tea', '$99']);
  expect(currentMessage()?.text).toBe('No UpdateCell.');
  dismissMessages();
  await history.undo();
  expect(await shown()).toEqual(['tea', '$1,250.50']);
  await history.undo();
  expect(await shown()).toEqual(['tea', '$1,250.50']);
  expect(currentMessage()?.text).toMatch('Properties were changed last');
  await history.undo();
  expect(await shown()).toEqual(['', '']);
});

test('whoever has renamed a column, or renamed or deleted an option, doesn’t lose a sheet by the first step back', async () => {
  const grid = await Grid.start();
  const { history, memory } = grid;
  const place = { viewId: memory.grid.viewId, fieldId: grid.columns[3]! };
  const inCell = { ...place, rowId: grid.at(0, 0).rowId };
  const options = () => {
    const { field } = memory.grid.state.fields.find(({ field }) => field.id === place.fieldId)!;
    return readTypeOption(field, FieldType.MultiSelect)!.options;
  };
  const names = async () => (await grid.shown()).slice(0, 2).map(([name]) => name);
  // Functions, since a paste may add options: `options()` has to be read when the change is made.
  for (const change of [
    () => saveField(place, { name: 'How' }),
    () => send('InsertOrUpdateSelectOption', { ...inCell, items: [{ ...options()[0]!, name: 'warm' }] }),
    () => send('DeleteSelectOption', { ...inCell, items: options() }),
  ]) {
    dismissMessages();
    await grid.paste(grid.at(0, 0), () => [
      ['tea', '', '', 'hot'],
      ['milk', '', '', 'cold'],
    ]);
    answerOf<unknown>(await change());
    await settled();
    await history.undo();
    expect(await names()).toEqual(['tea', 'milk']);
    expect(currentMessage()?.text).toMatch('Properties were changed last');
    await history.undo();
    expect(await names()).toEqual(['', '']);
  }
});

test('a text that is saved in pauses is one step until somebody leaves it, and what is only looked at is none', async () => {
  const grid = await Grid.start();
  const { history, memory } = grid;
  const { core, grid: table } = memory;
  const asked = core.requestsOf('GetCell').length;
  const [first, second] = [Symbol(), Symbol()];
  // The three saves share a symbol, and so one step: the core is asked just once for what stood
  // there before. `second` begins a new step on the same cell.
  for (const text of ['t', 'te', 'tea']) await table.cells.save(grid.at(0, 0), text, { step: first });
  expect(core.requestsOf('GetCell')).toHaveLength(asked + 1);
  for (const text of ['teap', 'teapot']) await table.cells.save(grid.at(0, 0), text, { step: second });
  const name = async () => (await grid.shown())[0]![0];
  await history.undo();
  expect(await name()).toBe('tea');
  await history.undo();
  expect(await name()).toBe('');
  await history.redo();
  await history.redo();
  expect(await name()).toBe('teapot');
});

test('a deleted row that the core can’t bring back waits for the next try, and nothing older is undone', async () => {
  const grid = await Grid.start();
  const { history, memory } = grid;
  await grid.paste(grid.at(0, 0), () => [['tea'], ['milk']]);
  const rows = await grid.shown();
  await history.deleteRow(grid.at(0, 0).rowId);
  memory.core.refuse('RestoreRow', ErrorCode.RocksdbIOError);
  await history.undo();
  // Had the undo gone on to the paste, this name would be empty.
  expect((await grid.shown())[0]![0]).toBe('milk');
  memory.core.allow('RestoreRow');
  await history.undo();
  expect(await grid.shown()).toEqual(rows);
});

test('a row that is deleted on a board comes back in the grid beside it, and the board knows that it can', async () => {
  const grid = await Grid.start();
  const rows = await grid.shown();
  const board = historyOf(await grid.memory.addView(ViewLayoutPB.Board));
  expect(board.keepsRows).toBe(true);
  await board.deleteRow(grid.at(1, 0).rowId);
  expect(await grid.shown()).toHaveLength(rows.length - 1);
  // The board deleted the row, yet the grid's own history turns it back: both views must share
  // their steps.
  await grid.history.undo();
  expect(await grid.shown()).toEqual(rows);
});
