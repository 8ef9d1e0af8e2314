/*
 * Holds DatabaseController against an in-memory core. The first test sends random, partly
 * overlapping steps through four views of one database, then demands that each view's state equals
 * that of a controller opened afresh, and that the grid's cached cells equal what the core
 * answers. The others fix single cases: a change of layout, and moves of rows, cards and columns.
 * The moves are compared right after the call, once the answer is in, and after a refusal.
 */
import { expect, test } from 'vitest';
import { fc } from '~/base/testing/chance.ts';
import { send } from '~/bridge/dispatch.ts';
import { settled } from '~/workspace/testing/workspace_in_memory.ts';
import { DatabaseLayoutPB } from '~proto/database_pb.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { FieldType, FieldVisibilityPB } from '~proto/field_pb.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { answerOf, DatabaseInMemory } from '../testing/database_in_memory.ts';
import { readCellData } from './cells/cell_data.ts';
import type { CellContext } from './cells/cell_mem_cache.ts';
import { DatabaseController } from './database_controller.ts';
import type { DatabaseState } from './database_state.ts';

/** Everything that the steps below choose from. */
interface Table {
  readonly view: DatabaseController;
  readonly viewId: string;
  readonly row: string;
  readonly otherRow: string;
  readonly field: string;
  readonly otherField: string;
  readonly number: number;
}

/**
 * Looked up anew for each step that needs it, since earlier ones may have deleted the field or
 * changed its type. With no single select left it gives an empty id.
 */
const statusOf = ({ view }: Table) =>
  view.state.fields.find(({ field }) => field.fieldType === FieldType.SingleSelect)?.field.id ?? '';

/** What people do to a table, through the one view or the other. What the core refuses changes nothing. */
const steps = {
  createRow: ({ viewId }: Table) => send('CreateRow', { viewId }),
  duplicateRow: ({ viewId, row }: Table) => send('DuplicateRow', { viewId, rowId: row }),
  deleteRow: ({ viewId, row }: Table) => send('DeleteRow', { viewId, rowId: row }),
  // Goes through the controller, as `moveField`, `moveCard` and `moveGroup` do, so that the order
  // shown ahead of the answer is tried too. Steps that use `send` alone reach the views only by
  // what the core reports.
  moveRow: ({ view, row, otherRow }: Table) => view.moveRow(row, otherRow),
  setIcon: ({ viewId, row, number }: Table) =>
    send('UpdateRowMeta', { viewId, id: row, iconUrl: `${number}` }),
  write: ({ viewId, row, field, number }: Table) =>
    send('UpdateCell', { viewId, rowId: row, fieldId: field, cellChangeset: `${number}` }),
  // `number` counts days from the start of 1970, sent in seconds: 3 gives 259200, which is 4
  // January in UTC.
  setDate: ({ viewId, row, field, number }: Table) =>
    send('UpdateDateCell', {
      cellId: { viewId, rowId: row, fieldId: field },
      date: BigInt(number * 86_400),
    }),
  placeByDate: ({ viewId, field }: Table) =>
    send('SetLayoutSetting', { viewId, calendar: { fieldId: field } }),
  createField: ({ viewId, number }: Table) => send('CreateField', { viewId, fieldType: number % 10 }),
  duplicateField: ({ viewId, field }: Table) => send('DuplicateField', { viewId, fieldId: field }),
  deleteField: ({ viewId, field }: Table) => send('DeleteField', { viewId, fieldId: field }),
  renameField: ({ viewId, field, number }: Table) =>
    send('UpdateField', { viewId, fieldId: field, name: `As ${number}` }),
  changeType: ({ viewId, field, number }: Table) =>
    send('UpdateFieldType', { viewId, fieldId: field, fieldType: number % 10 }),
  moveField: ({ view, field, otherField }: Table) => view.moveField(field, otherField),
  hideField: ({ viewId, field }: Table) =>
    send('UpdateFieldSettings', { viewId, fieldId: field, visibility: FieldVisibilityPB.AlwaysHidden }),
  widenField: ({ viewId, field, number }: Table) =>
    send('UpdateFieldSettings', { viewId, fieldId: field, width: number }),
  createGroup: ({ viewId, number }: Table) => send('CreateGroup', { viewId, name: `Group ${number}` }),
  // Inserts at most one option into the row's single select cell. The first `number % 4` options
  // are skipped: 6 skips two and takes the third, or none if there are only two.
  choose: async (table: Table) => {
    const { viewId, row, number } = table;
    const cellIdentifier = { viewId, rowId: row, fieldId: statusOf(table) };
    const answer = await send('GetSelectOptionCellData', cellIdentifier);
    const options = answer.kind === 'success' ? answer.value.options : [];
    const insertOptionIds = options.slice(number % 4).map(({ id }) => id);
    return send('UpdateSelectOptionCell', { cellIdentifier, insertOptionIds: insertOptionIds.slice(0, 1) });
  },
  // Looks up the columns that hold the two rows; in a view without groups both ids are empty. The
  // target row is left out only when the columns differ and `number` is a multiple of 3, because a
  // card that stays in its column needs one. So between two columns 9 puts the card behind all
  // others, and 10 aims at `otherRow`.
  moveCard: ({ view, row, otherRow, number }: Table) => {
    const groupOf = (rowId: string) =>
      view.state.groups.find(({ rowIds }) => rowIds.includes(rowId))?.groupId ?? '';
    const [fromGroupId, toGroupId] = [groupOf(row), groupOf(otherRow)];
    const toRowId = number % 3 === 0 && fromGroupId !== toGroupId ? undefined : otherRow;
    return view.moveCard({ rowId: row, fromGroupId, toGroupId, toRowId });
  },
  moveGroup: ({ view, number }: Table) => {
    const { groups } = view.state;
    // With four columns, 5 moves the one at index 1 to index 3, as 35 % 4 is 3, while an even
    // number moves a column onto itself. Without columns the remainder is NaN, which finds nothing
    // and leaves both ids empty.
    const [from, to] = [number, number * 7].map((at) => groups[at % groups.length]?.groupId ?? '');
    return view.moveGroup(from!, to!);
  },
  /** Others go on while the view is read. */
  openAgain: ({ view }: Table) => view.open(),
  hideUngrouped: ({ viewId }: Table) =>
    send('SetLayoutSetting', { viewId, board: { hideUngroupedColumn: true } }),
};

/** Rows may be unpacked or not. */
const readable = ({ rows, ...state }: DatabaseState) => ({
  ...state,
  rows: rows.map(({ rowMeta }) => rowMeta),
});

const someSteps = fc.array(
  fc.record({
    kind: fc.constantFrom(...(Object.keys(steps) as (keyof typeof steps)[])),
    through: fc.constantFrom(0, 1, 2, 3),
    numbers: fc.array(fc.nat({ max: 30 }), { minLength: 4, maxLength: 4 }),
    /** Otherwise the next one is sent without waiting for the answer. */
    isAwaited: fc.boolean(),
  }),
  { minLength: 5, maxLength: 25 },
);

test('whatever four views do at once, each shows what a fresh reading shows', async () => {
  await fc.assert(
    fc.asyncProperty(someSteps, async (taken) => {
      const database = await DatabaseInMemory.start();
      const views = [
        database.grid,
        await database.addView(ViewLayoutPB.Board),
        // Its groups have the ids of the other board's.
        await database.addView(ViewLayoutPB.Board),
        await database.addView(ViewLayoutPB.Calendar),
      ] as const;
      const cells = new Map<string, CellContext>();
      const stops = [] as (() => void)[];
      // Subscribes once to each cell of the grid that is not followed yet. It runs after each
      // step, because a step may bring new rows or fields; cells of deleted ones stay followed
      // until the end.
      const followCells = () => {
        for (const { rowId } of database.grid.state.rows) {
          for (const { field } of database.grid.state.fields) {
            const key = `${rowId}:${field.id}`;
            if (cells.has(key)) continue;
            cells.set(key, { rowId, fieldId: field.id });
            stops.push(database.grid.cells.subscribe({ rowId, fieldId: field.id }, () => {}));
          }
        }
      };

      for (const { kind, through, numbers, isAwaited } of taken) {
        const view = views[through];
        const { rows, fields } = view.state;
        // A number beyond the list wraps round: with 3 rows, 7 picks the one at index 1. An empty
        // list makes the index NaN, and the default turns the missing id into an empty one.
        const [row = '', otherRow = ''] = numbers.map((at) => rows[at % rows.length]?.rowId);
        const [, , field = '', otherField = ''] = numbers.map((at) => fields[at % fields.length]?.field.id);
        const done = steps[kind]({
          view,
          viewId: view.viewId,
          row,
          otherRow,
          field,
          otherField,
          number: numbers[3]!,
        });
        if (isAwaited) await done;
        followCells();
      }
      await settled();
      for (const view of views) {
        // A new controller has seen none of the steps, so its state comes from reading alone. That
        // state is taken once, while the followed view is asked again until it agrees or the poll
        // runs out of time.
        const fresh = new DatabaseController(view.viewId);
        answerOf(await fresh.open());
        await expect.poll(() => readable(view.state)).toEqual(readable(fresh.state));
      }
      // Only now are all fields there.
      followCells();
      const { viewId } = database.grid;
      for (const { rowId } of database.grid.state.rows) {
        for (const { field } of database.grid.state.fields) {
          const cell = { rowId, fieldId: field.id };
          const stored = readCellData(answerOf(await send('GetCell', { viewId, ...cell })));
          // A cell is read a moment after it was followed or has changed.
          await expect.poll(() => database.grid.cells.get(cell), { interval: 2 }).toEqual(stored);
        }
      }
      for (const stop of stops) stop();
    }),
    // One that fails has waited long: to look for a shorter way would take hours.
    { numRuns: 40, endOnFailure: true },
  );
});

test('a view that becomes a board has groups, and the settings of a board', async () => {
  const { grid } = await DatabaseInMemory.start();
  await send('UpdateView', { viewId: grid.viewId, layout: ViewLayoutPB.Board });
  // The controller learns of the new layout by a notification, upon which it opens the view again
  // by itself. The test gets no promise of that to await.
  await settled();
  await settled();
  expect(grid.state.layout).toBe(DatabaseLayoutPB.Board);
  expect(grid.state.groups).toHaveLength(4);
  expect(grid.state.layoutSetting?.board).toBeDefined();
});

const order = ({ state }: DatabaseController) => state.rows.map(({ rowId }) => rowId);

test('a moved row takes the place of the other at once, and goes back when the core refuses', async () => {
  const { core, grid } = await DatabaseInMemory.start();
  const [a, b, c] = order(grid) as [string, string, string];
  const moved = grid.moveRow(a, c);
  // `a` moves down to the place of `c` and so ends up behind it. Nothing has been awaited yet:
  // only the move laid over the data can show this.
  expect(order(grid)).toEqual([b, c, a]);
  await moved;
  expect(order(grid)).toEqual([b, c, a]);
  // Opening again drops all that the controller held, so the order now has to come from the core.
  await grid.open();
  expect(order(grid)).toEqual([b, c, a]);

  core.refuse('MoveRow', ErrorCode.Internal);
  const refused = grid.moveRow(b, a);
  expect(order(grid)).toEqual([c, a, b]);
  await refused;
  expect(order(grid)).toEqual([b, c, a]);
});

test('a card is in its new column at once, before or behind the others, and goes back when the core refuses', async () => {
  const database = await DatabaseInMemory.start();
  const board = await database.addView(ViewLayoutPB.Board);
  const [a, b, c] = order(board) as [string, string, string];
  const [none, first, second] = board.state.groups.map(({ groupId }) => groupId) as [string, string, string];
  // Writes each column as the letters of its cards: 'ac' is a column with `a` above `c`.
  const columns = () =>
    board.state.groups.map(({ rowIds }) => rowIds.map((id) => 'abc'[[a, b, c].indexOf(id)]).join(''));
  const move = async (rowId: string, fromGroupId: string, toGroupId: string, toRowId?: string) => {
    const moved = board.moveCard({ rowId, fromGroupId, toGroupId, toRowId });
    const atOnce = columns();
    await moved;
    expect(columns()).toEqual(atOnce);
    return atOnce.slice(0, 3);
  };
  expect(await move(b, none, first)).toEqual(['ac', 'b', '']);
  expect(await move(c, none, first, b)).toEqual(['a', 'cb', '']);
  // Within a column the card takes its target's place: `c` goes from index 0 to 1, which puts it
  // behind `b`. Coming from another column, as above, it goes before the target.
  expect(await move(c, first, first, b)).toEqual(['a', 'bc', '']);
  expect(await move(a, none, first)).toEqual(['', 'bca', '']);

  const groupMoved = board.moveGroup(first, second);
  expect(columns().slice(0, 3)).toEqual(['', '', 'bca']);
  await groupMoved;
  // The move laid over the data is dropped with the answer, so this holds only if a success writes
  // the new column order into the data itself.
  expect(columns().slice(0, 3)).toEqual(['', '', 'bca']);

  database.core.refuse('MoveGroupRow', ErrorCode.Internal);
  // The columns have changed places by now: `second` stands at index 1 and `first` at index 2.
  const refused = board.moveCard({ rowId: b, fromGroupId: first, toGroupId: second, toRowId: undefined });
  expect(columns().slice(0, 3)).toEqual(['', 'b', 'ca']);
  await refused;
  expect(columns().slice(0, 3)).toEqual(['', '', 'bca']);
});
