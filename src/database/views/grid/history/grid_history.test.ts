/*
 * Checks `GridHistory` on a database in memory. The first test plays random steps on a `Grid`,
 * with random pauses and a slowed core, and the same steps on a `Model` that knows nothing but
 * texts; in the end both must show the same. The other tests walk through chosen cases: a changed
 * type, a deleted row, a changed number format, a refused command, and a paste whose texts are
 * unclear one by one. `Grid.shown` reads the cells from the core in a form that can be compared.
 */
import { expect, test } from 'vitest';
import { fc } from '~/base/testing/chance.ts';
import { send, sendAndRead } from '~/bridge/dispatch.ts';
import { currentMessage, dismissMessages } from '~/ui_kit/message_bar/messages.ts';
import { settled } from '~/workspace/testing/workspace_in_memory.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import { NumberFormatPB } from '~proto/type_option_pb.ts';
import { nextTurn } from '../../../../../local_core/engine/next_turn.ts';
import { textOfData } from '../../../cells/cell_contents.ts';
import { toggleTick } from '../../../cells/checkbox/toggle_tick.ts';
import { createOption } from '../../../cells/select_option/change_options.ts';
import { readCell } from '../../../core/cells/cell_mem_cache.ts';
import { cellTurns } from '../../../core/cells/cell_turns.ts';
import { saveField } from '../../../core/fields/save_field.ts';
import { answerOf, DatabaseInMemory } from '../../../testing/database_in_memory.ts';
import { GridHistory } from './grid_history.ts';

/**
 * The order matters: the tests name columns by number, so 2 is the checkbox and 3 the options, and
 * `texts` has its entries in the same order.
 */
const types = [
  FieldType.RichText,
  FieldType.Number,
  FieldType.Checkbox,
  FieldType.MultiSelect,
  FieldType.DateTime,
] as const;

/** A grid with a column of each type above, and what it shows. */
class Grid {
  readonly history: GridHistory;

  private constructor(
    readonly memory: DatabaseInMemory,
    readonly columns: readonly string[],
  ) {
    this.history = new GridHistory(memory.grid);
  }

  /**
   * Keeps the first field that the database starts with, deletes the others and creates the
   * remaining four types. It settles before it answers, as `cell` looks fields up in the state.
   */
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
    // Each request is chained to the one before, so a short wait can't overtake a long one: with
    // waits of 5 and 0 turns, the second still goes out after the first.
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

  /**
   * Parts between commas are sorted, so the order of chosen options doesn't count. Dates are
   * treated alike: 'May 4, 2031' would become '2031, May 4', the form that the tests expect.
   */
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

/** What a grid's cells and its history should do, without any core. */
class Model {
  rows: string[][] = Array.from({ length: 3 }, () => types.map(() => ''));
  readonly #done: ModelStep[] = [];
  #undone: ModelStep[] = [];

  /**
   * Writing what is already there makes no step and leaves the redo pile alone, as going into a
   * cell without changing it should.
   */
  write(place: Place, text: string): void {
    if (this.rows[place[0]]![place[1]] !== text) this.#change([[place, text]]);
  }

  paste([firstRow, firstColumn]: Place, pasted: readonly (readonly [string, string?])[][]): void {
    if (!pasted.flat().some(([text]) => text)) return;
    // Rows count from 0, so three lines pasted at row 2 of a table of three need 2 + 3 - 3 = 2 new
    // ones.
    const made = Math.max(0, firstRow + pasted.length - this.rows.length);
    this.#make(made);
    const cells = pasted.flatMap((line, row) =>
      line.flatMap(([, shown], column) =>
        shown === undefined || firstColumn + column >= types.length
          ? []
          : [[[firstRow + row, firstColumn + column], shown] as [Place, string]],
      ),
    );
    // With nothing readable and no row made, the step is kept as refused and the redo pile stays.
    // Undoing it takes it off and changes nothing.
    if (cells.length === 0 && made === 0) this.#done.push({ cells: [], made: 0, isRefused: true });
    else this.#change(cells, made);
  }

  undo = () => this.#turn(this.#done, this.#undone, false);
  redo = () => this.#turn(this.#undone, this.#done, true);

  #make(count: number): void {
    for (let row = 0; row < count; row++) this.rows.push(types.map(() => ''));
  }

  #change(cells: readonly (readonly [Place, string])[], made = 0): void {
    this.#done.push({ cells: this.#set(cells), made });
    this.#undone = [];
  }

  /** Answers with what was there before. */
  #set(cells: readonly (readonly [Place, string])[]): readonly (readonly [Place, string])[] {
    return cells.map(([[row, column], text]) => {
      const before = this.rows[row]![column]!;
      this.rows[row]![column] = text;
      return [[row, column], before];
    });
  }

  #turn(from: ModelStep[], to: ModelStep[], isRedone: boolean): void {
    for (let step = from.pop(); step; step = from.pop()) {
      if (step.isRefused) return;
      // Rows must exist before `#set` writes into them. When undoing, the cells are set first and
      // the rows cut off afterwards, so `back` still gets their texts for a redo.
      if (isRedone) this.#make(step.made);
      const changed = step.cells.filter(([[row, column], text]) => this.rows[row]![column] !== text);
      const back = this.#set(changed);
      if (!isRedone) this.rows.length -= step.made;
      // A step that would change nothing is dropped and the next older one is tried, so that no
      // undo is spent on it.
      if (changed.length === 0 && step.made === 0) continue;
      to.push({ cells: back, made: step.made });
      return;
    }
  }
}
interface ModelStep {
  readonly cells: readonly (readonly [Place, string])[];
  readonly made: number;
  readonly isRefused?: boolean;
}

/**
 * 'undo' is listed twice and so is drawn twice as often as each other kind. Rows and picks are
 * brought into range later, by remainders.
 */
const someSteps = fc.array(
  fc.record({
    kind: fc.constantFrom('type', 'tick', 'choose', 'empty', 'paste', 'undo', 'undo', 'redo', 'wait'),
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
      // The waits are used in a circle: [3, 0] gives 3, 0, 3, 0 turns. Set only here, it doesn't
      // slow the making of the grid.
      grid.makeBusy(() => delays[request++ % delays.length]!);
      for (const { kind, row: anyRow, column, picks, pause } of steps) {
        const row = anyRow % reachable;
        const [text, shown] = texts[column]![picks[0]![0]! % texts[column]!.length]!;
        if (kind === 'type' && column < 2 && shown !== undefined) {
          // Has to come before the save, because it keeps what the cell held until then. The save
          // isn't awaited, so later steps may overlap with it.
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
          // An empty text splits into one empty part, which `filter` removes before the name is
          // added.
          const chosen = new Set(model.rows[row]![3]!.split(', ').filter(Boolean)).add(name);
          model.write([row, 3], [...chosen].sort().join(', '));
        } else if (kind === 'empty') {
          void history.empty(grid.at(row, column));
          model.write([row, column], '');
        } else if (kind === 'paste') {
          const pasted = picks.map((line) =>
            line.map((pick, index) => {
              // A line may reach past the last column, where texts of the first one are used. They
              // are pasted too, and both sides have to leave them out.
              const known = texts[column + index] ?? texts[0]!;
              return known[pick % known.length]!;
            }),
          );
          void history.paste(
            grid.at(row, column),
            pasted.map((line) => line.map(([text]) => text)),
          );
          model.paste([row, column], pasted);
        } else if (kind === 'undo') {
          void history.undo();
          model.undo();
        } else if (kind === 'redo') {
          void history.redo();
          model.redo();
        } else {
          // A 'type' that drew a column after the second, or a text its column can't read, also
          // ends up here and counts as a wait. Once all is settled, rows that were added can be
          // written in.
          await cellTurns().send(settled);
          reachable = model.rows.length;
        }
        // Matches 'paste', 'undo' and 'redo', which may add or remove rows. Rows 0 to 2 stay
        // through all of them, so only these are used until the next wait.
        if (/paste|do/.test(kind)) reachable = 3;
        await pass(pause);
      }
      // One more redo and undo on both sides also compares what is left on the piles, not just
      // what the cells hold.
      await history.redo().then(() => history.undo());
      model.redo();
      model.undo();
      expect(await grid.shown()).toEqual(model.rows);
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
  await write(0, 0, 'tea');
  await write(0, 1, '5');
  await write(1, 0, 'milk');
  await write(2, 0, 'gone');
  await send('DeleteRow', { viewId, rowId: grid.at(2, 0).rowId });
  await setType(FieldType.RichText);
  for (const rows of [
    [
      ['tea', '5'],
      ['', ''],
    ],
    [
      ['', '5'],
      ['', ''],
    ],
    [
      ['', '5'],
      ['', ''],
    ],
  ]) {
    // The first undo passes over the deleted row and takes back 'milk'. The second leaves '5',
    // written when the column held numbers, and takes back 'tea'. The third finds only '5' and
    // changes nothing.
    await history.undo();
    expect(await shown()).toEqual(rows);
  }
  // The step for '5' was kept all along, so it can be undone now that the column holds numbers
  // again.
  await setType(FieldType.Number);
  await history.undo();
  expect(await shown()).toEqual([
    ['', ''],
    ['', ''],
  ]);
  // Brings back '5', 'tea' and 'milk', the last undone first. Nothing is left of 'gone'.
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
  await history.paste(grid.at(0, 0), [['tea', '1250.5']]);
  history.begin(grid.at(0, 1));
  await cells.save(grid.at(0, 1), '99');
  await setFormat(NumberFormatPB.USD);

  // Takes back 99. The number pasted while the format was EUR returns as the same amount, now
  // shown in dollars.
  await history.undo();
  expect((await grid.shown())[0]!.slice(0, 2)).toEqual(['tea', '$1,250.50']);
  await history.redo();
  // The refused undo must stop at 99. If it went on to the paste beneath, 'tea' would disappear as
  // well.
  memory.core.refuse('UpdateCell', ErrorCode.InvalidParams);
  await history.undo();
  memory.core.allow('UpdateCell');
  expect((await grid.shown())[0]!.slice(0, 2)).toEqual(['tea', '$99']);
  expect(currentMessage()?.text).toBe('No UpdateCell.');
});

test('a pasted column is read in one way, which its clearest texts tell', async () => {
  const grid = await Grid.start();
  // Alone, '1.250' and '3/4/2031' can each be read in two ways. '1.250,50' shows that the dot
  // groups thousands, and 13 can't be a month, so 3/4 is April 3 and 5/12 is December 5. The empty
  // texts fall on the checkbox and the options.
  const lines = ['1.250\t\t\t13/4/2031', '1.250,50\t\t\t3/4/2031', '2.000\t\t\t5/12/2031'];
  await grid.history.paste(
    grid.at(0, 1),
    lines.map((line) => line.split('\t')),
  );
  const shown = (await grid.shown()).map(([, number, , , date]) => [number, date]);
  expect(shown).toEqual([
    ['1250', '2031, Apr 13'],
    ['1250.50', '2031, Apr 3'],
    ['2000', '2031, Dec 5'],
  ]);
});
