import { expect, test } from 'vitest';
import { equals } from '~/base/equals.ts';
import { fc } from '~/base/testing/chance.ts';
import { send, sendAndRead } from '~/bridge/dispatch.ts';
import { readTypeOption } from '~/bridge/protocol/type_options.ts';
import { currentMessage, dismissMessages } from '~/ui_kit/message_bar/messages.ts';
import { settled } from '~/workspace/testing/workspace_in_memory.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import { NumberFormatPB } from '~proto/type_option_pb.ts';
import { nextTurn } from '../../../../local_core/engine/next_turn.ts';
import { textOfData } from '../../cells/cell_contents.ts';
import { toggleTick } from '../../cells/checkbox/toggle_tick.ts';
import { createOption } from '../../cells/select_option/change_options.ts';
import { readCell } from '../../core/cells/cell_mem_cache.ts';
import { cellTurns } from '../../core/cells/cell_turns.ts';
import { saveField } from '../../core/fields/save_field.ts';
import { answerOf, DatabaseInMemory } from '../../testing/database_in_memory.ts';
import { TableHistory } from './table_history.ts';

const types = [
  FieldType.RichText,
  FieldType.Number,
  FieldType.Checkbox,
  FieldType.MultiSelect,
  FieldType.DateTime,
] as const;

/** A grid with a column of each type above, and what it shows. */
class Grid {
  readonly history: TableHistory;

  private constructor(
    readonly memory: DatabaseInMemory,
    readonly columns: readonly string[],
  ) {
    this.history = new TableHistory(memory.grid);
  }

  static async start(): Promise<Grid> {
    const memory = await DatabaseInMemory.start();
    const { viewId, state } = memory.grid;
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
    let last = Promise.resolve();
    core.asyncEvent = (...request) => {
      last = last.then(() => pass(turns())).then(() => asyncEvent(...request));
    };
  }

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

  async shown(): Promise<string[][]> {
    await settled();
    const { viewId, state } = this.memory.grid;
    const read = async (row: number, column: number) => {
      const data = answerOf(await sendAndRead(readCell, 'GetCell', { viewId, ...this.at(row, column) }));
      const text = textOfData(data, this.cell(row, column).field);
      // An open tick says no more than none.
      return text === 'No' ? '' : text.split(', ').sort().join(', ');
    };
    return Promise.all(
      state.rows.map((_, row) => Promise.all(this.columns.map((_, column) => read(row, column)))),
    );
  }
}

const pass = async (turns: number) => {
  for (let turn = 0; turn < turns; turn++) await nextTurn();
};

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

let rowCount = 0;
/** Behind its cells it has a name of its own: of two rows that hold the same, either may be the first. */
const makeRow = (cells: readonly string[] = types.map(() => '')) => [...cells, `row ${rowCount++}`];
const cellsIn = (row: readonly string[]) => row.slice(0, types.length);

/** What a grid and its history should do, without any core: each step leads back to the rows before it. */
class Model {
  rows: Rows = [makeRow(), makeRow(), makeRow()];
  readonly #done: (Rows | 'refused')[] = [];
  #undone: (Rows | 'refused')[] = [];

  change(rows: Rows): void {
    this.#done.push(this.rows);
    this.#undone = [];
    this.rows = rows;
  }

  write([row, column]: Place, text: string): void {
    if (this.rows[row]![column] !== text)
      this.change(this.rows.with(row, this.rows[row]!.with(column, text)));
  }

  paste([firstRow, firstColumn]: Place, pasted: readonly (readonly [string, string?])[][]): void {
    if (!pasted.flat().some(([text]) => text)) return;
    let isRefused = true;
    const rows = this.rows.map((row) => [...row]);
    pasted.forEach((line, index) => {
      const row = firstRow + index;
      if (row === rows.length) isRefused = rows.push(makeRow()) === 0;
      line.forEach(([, shown], index) => {
        const column = firstColumn + index;
        if (shown === undefined || column >= types.length) return;
        isRefused = false;
        rows[row]![column] = shown;
      });
    });
    if (isRefused) this.#done.push('refused');
    else this.change(rows);
  }

  undo = () => this.#turn(this.#done, this.#undone);
  redo = () => this.#turn(this.#undone, this.#done);

  #turn(from: (Rows | 'refused')[], to: (Rows | 'refused')[]): void {
    for (let rows = from.pop(); rows; rows = from.pop()) {
      if (rows === 'refused') return;
      if (equals(rows, this.rows)) continue;
      to.push(this.rows);
      this.rows = rows;
      return;
    }
  }
}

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
      grid.makeBusy(() => delays[request++ % delays.length]!);
      for (const { kind, row: anyRow, column, picks, pause } of steps) {
        // A row is dragged at once, and nobody drags one as quickly as a key repeats.
        if (isShifted || kind === 'move') {
          await cellTurns().send(settled);
          reachable = model.rows.length;
        }
        if (reachable === 0 && !/make|do/.test(kind)) continue;
        const row = anyRow % reachable;
        const [text, shown] = texts[column]![picks[0]![0]! % texts[column]!.length]!;
        if (kind === 'type' && column < 2 && shown !== undefined) {
          history.begin(grid.at(row, column));
          await pass(pause);
          void grid.memory.grid.cells.save(grid.at(row, column), text);
          model.write([row, column], shown);
        } else if (kind === 'tick') {
          history.begin(grid.at(row, 2));
          void toggleTick(grid.cell(row, 2));
          model.write([row, 2], model.rows[row]![2] ? '' : 'Yes');
        } else if (kind === 'choose') {
          const name = ['red', 'blue', 'grey'][picks[0]![0]! % 3]!;
          history.begin(grid.at(row, 3));
          void createOption(grid.cell(row, 3) as never, name);
          const chosen = new Set(model.rows[row]![3]!.split(', ').filter(Boolean)).add(name);
          model.write([row, 3], [...chosen].sort().join(', '));
        } else if (kind === 'empty') {
          void history.empty(grid.at(row, column));
          model.write([row, column], '');
        } else if (kind === 'paste') {
          const pasted = picks.map((line) =>
            line.map((pick, index) => {
              const known = texts[column + index] ?? texts[0]!;
              return known[pick % known.length]!;
            }),
          );
          void history.paste(grid.at(row, column), () => pasted.map((line) => line.map(([text]) => text)));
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
        if (/paste|do/.test(kind)) reachable = 3;
        if (/copy|delete|move/.test(kind)) isShifted = true;
        await pass(pause);
      }
      await history.redo().then(() => history.undo());
      model.redo();
      model.undo();
      expect(await grid.shown()).toEqual(model.rows.map(cellsIn));
    }),
    { numRuns: Number(process.env.RUNS ?? 30) },
  );
});

test('what was changed under another type is passed over, and undone once that is back; what is gone never is', async () => {
  dismissMessages();
  const grid = await Grid.start();
  const { history, memory } = grid;
  const { viewId, cells } = memory.grid;
  const write = async (row: number, column: number, text: string) => {
    history.begin(grid.at(row, column));
    await cells.save(grid.at(row, column), text);
  };
  const setType = async (fieldType: FieldType) => {
    await send('UpdateFieldType', { viewId, fieldId: grid.columns[1]!, fieldType });
    await settled();
  };
  const shown = async () => (await grid.shown()).map(([name, number]) => [name, number]);
  const undoOlder = async () => {
    const before = await shown();
    await history.undo();
    expect(await shown()).toEqual(before);
    expect(currentMessage()?.text).toMatch('Properties were changed last');
    dismissMessages();
    await history.undo();
  };
  await write(0, 0, 'tea');
  await write(0, 1, '5');
  await write(1, 0, 'milk');
  await write(2, 0, 'gone');
  await send('DeleteRow', { viewId, rowId: grid.at(2, 0).rowId });
  await setType(FieldType.RichText);
  await undoOlder();
  expect(await shown()).toEqual([
    ['tea', '5'],
    ['', ''],
  ]);
  for (const rows of [
    [
      ['', '5'],
      ['', ''],
    ],
    [
      ['', '5'],
      ['', ''],
    ],
  ]) {
    await history.undo();
    expect(await shown()).toEqual(rows);
  }
  await setType(FieldType.Number);
  await undoOlder();
  expect(await shown()).toEqual([
    ['', ''],
    ['', ''],
  ]);
  for (let step = 0; step < 3; step++) await history.redo();
  expect(await shown()).toEqual([
    ['tea', '5'],
    ['milk', ''],
  ]);
  expect(currentMessage()).toBeUndefined();
});

test('a number comes back whatever format its column has since, and what is refused lets nothing older go', async () => {
  dismissMessages();
  const grid = await Grid.start();
  const { history, memory } = grid;
  const { viewId, cells } = memory.grid;
  const setFormat = async (numberFormat: NumberFormatPB) => {
    answerOf(await saveField({ viewId, fieldId: grid.columns[1]! }, { numberFormat }));
    await settled();
  };
  await setFormat(NumberFormatPB.EUR);
  await history.paste(grid.at(0, 0), () => [['tea', '1250.5']]);
  history.begin(grid.at(0, 1));
  await cells.save(grid.at(0, 1), '99');
  await setFormat(NumberFormatPB.USD);

  await history.undo();
  expect((await grid.shown())[0]!.slice(0, 2)).toEqual(['tea', '$1,250.50']);
  await history.redo();
  memory.core.refuse('UpdateCell', ErrorCode.InvalidParams);
  await history.undo();
  memory.core.allow('UpdateCell');
  expect((await grid.shown())[0]!.slice(0, 2)).toEqual(['tea', '$99']);
  expect(currentMessage()?.text).toBe('No UpdateCell.');
  dismissMessages();
  await history.undo();
  expect((await grid.shown())[0]!.slice(0, 2)).toEqual(['tea', '$99']);
  expect(currentMessage()?.text).toMatch('Properties were changed last');
  await history.undo();
  expect((await grid.shown())[0]!.slice(0, 2)).toEqual(['', '']);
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
  for (const change of [
    () => saveField(place, { name: 'How' }),
    () => send('InsertOrUpdateSelectOption', { ...inCell, items: [{ ...options()[0]!, name: 'warm' }] }),
    () => send('DeleteSelectOption', { ...inCell, items: options() }),
  ]) {
    dismissMessages();
    await history.paste(grid.at(0, 0), () => [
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

test.each([
  [
    'a store that takes nothing, in the core’s own words',
    ErrorCode.ExcessStorageLimited,
    0,
    'No UpdateCell.',
  ],
  ['texts that don’t suit their columns, by their number', ErrorCode.InvalidParams, 2, undefined],
])('whoever pastes a sheet hears of %s', async (_, code, leftOut, message) => {
  dismissMessages();
  const grid = await Grid.start();
  const { history, memory } = grid;
  memory.core.refuse('UpdateCell', code);
  expect(await history.paste(grid.at(0, 0), () => [['tea'], ['milk']])).toMatchObject({ leftOut });
  expect(currentMessage()?.text).toBe(message);
});

test('a deleted row comes back to its place with all but its notes, and what was done on its page is one step', async () => {
  dismissMessages();
  const grid = await Grid.start();
  const { history, memory } = grid;
  const { viewId, cells } = memory.grid;
  await history.paste(grid.at(0, 0), () => [['tea', '5', 'Yes', 'red, blue', '2031-05-04'], ['milk']]);
  const rows = await grid.shown();
  const { rowId: id } = grid.at(0, 0);
  await send('UpdateRowMeta', { viewId, id, iconUrl: '🍵', isDocumentEmpty: false });
  await settled();

  history.beginRow(id);
  for (const [column, text] of ['coffee', '7', 'No'].entries()) await cells.save(grid.at(0, column), text);
  await history.deleteRow(id);
  expect((await grid.shown())[0]![0]).toBe('milk');
  await history.undo();
  expect((await grid.shown())[0]!.slice(0, 4)).toEqual(['coffee', '7', '', 'blue, red']);
  expect(memory.grid.state.rows[0]!.rowMeta).toMatchObject({ icon: '🍵', isDocumentEmpty: true });
  expect(currentMessage()?.text).toBe('The row is back, but its notes are gone.');
  await history.undo();
  expect(await grid.shown()).toEqual(rows);
});

test('a deleted row that the core can’t bring back waits for the next try, and nothing older is undone', async () => {
  const grid = await Grid.start();
  const { history, memory } = grid;
  await history.paste(grid.at(0, 0), () => [['tea'], ['milk']]);
  const rows = await grid.shown();
  await history.deleteRow(grid.at(0, 0).rowId);
  memory.core.refuse('CreateRow', ErrorCode.RocksdbIOError);
  await history.undo();
  expect((await grid.shown())[0]![0]).toBe('milk');
  memory.core.allow('CreateRow');
  await history.undo();
  expect(await grid.shown()).toEqual(rows);
});

test('a pasted column is read in one way, which its clearest texts tell', async () => {
  const grid = await Grid.start();
  const lines = ['1.250\t\t\t13/4/2031', '1.250,50\t\t\t3/4/2031', '2.000\t\t\t5/12/2031'];
  await grid.history.paste(grid.at(0, 1), () => lines.map((line) => line.split('\t')));
  const shown = (await grid.shown()).map(([, number, , , date]) => [number, date]);
  expect(shown).toEqual([
    ['1250', '2031, Apr 13'],
    ['1250.50', '2031, Apr 3'],
    ['2000', '2031, Dec 5'],
  ]);
});

test('a checklist keeps its ticks on the way from cell to cell, and takes over the lists of other programs', async () => {
  const grid = await Grid.start();
  const { viewId } = grid.memory.grid;
  const steps = answerOf(await send('CreateField', { viewId, fieldType: FieldType.Checklist })).id;
  const tags = grid.columns[3]!;
  await settled();
  const { rowId } = grid.at(0, 0);
  const pasted = async (text: string, fieldId = steps) => {
    await grid.history.paste({ rowId, fieldId }, () => [[text]]);
    await settled();
    const data = answerOf(await sendAndRead(readCell, 'GetCell', { viewId, rowId, fieldId }));
    const field = grid.memory.grid.state.fields.find((one) => one.field.id === fieldId)!;
    return textOfData(data, field);
  };
  const copied = '☑ buy, sell\n☐ count';
  expect(await pasted(copied)).toBe(copied);
  // What is there already stays as it is.
  expect(await pasted('- [ ] a\n- [x] b')).toBe(`${copied}\n☐ a\n☑ b`);
  await grid.history.undo();
  expect(await pasted('- a\n- 5 eggs')).toBe(`${copied}\n☐ a\n☐ 5 eggs`);
  await grid.history.undo();
  expect(await pasted('1. a')).toBe(`${copied}\n☐ 1. a`);
  expect(await pasted('☑ red\n☐ blue', tags)).toBe('red, blue');
});
