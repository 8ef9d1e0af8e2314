/*
 * Pastes sheets into a grid in memory and checks what its cells then hold, what is reported and
 * what undo restores. The grid starts with three rows and five columns: text, number, checkbox,
 * tags and date. Some tests paste through the grid's helper, others call `pasteInto` with a
 * made-up clipboard. To play a page that ends halfway, tests call `leaveUnsaved` in the middle of
 * a paste and later let `takeUpSheet` go on with what was left.
 */
import { expect, test, vi } from 'vitest';
import { services } from '~/base/services.ts';
import { send, sendAndRead } from '~/bridge/dispatch.ts';
import { storageInMemory } from '~/bridge/testing/storage_in_memory.ts';
import { leaveUnsaved, takeUpUnsaved } from '~/bridge/unsaved/unsaved.ts';
import { currentMessage, dismissMessages } from '~/ui_kit/message_bar/messages.ts';
import { authServiceKey } from '~/user/auth/auth_service.ts';
import { CoreAuthService } from '~/user/auth/core_auth_service.ts';
import { signOut } from '~/user/auth/log_out.ts';
import { settled } from '~/workspace/testing/workspace_in_memory.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import { AuthTypePB } from '~proto/user_pb.ts';
import { textOfData } from '../../../cells/cell_contents.ts';
import { optionsOf } from '../../../cells/select_option/change_options.ts';
import { readCell } from '../../../core/cells/cell_mem_cache.ts';
import { cellTurns } from '../../../core/cells/cell_turns.ts';
import { answerOf } from '../../../testing/database_in_memory.ts';
import { Grid } from '../../../testing/grid_in_memory.ts';
import { pasteInto } from './paste_cells.ts';
import { takeUpSheet } from './take_up_sheet.ts';
import type { UnsavedSheet } from './unsaved_sheet.ts';

test('a sheet that is pasted over filled rows leaves nothing of them among what is new', async () => {
  const grid = await Grid.start();
  // Gives each column of the first row a value, so that anything left over would show.
  await grid.paste(grid.at(0, 0), () => [['Hall', '250', 'Yes', 'rent', 'Jan 5, 2031']]);
  const before = await grid.shown();
  const filled = await grid.paste(grid.at(0, 0), () => [
    ['Tea', 'n/a', 'maybe', 'fee', 'soon', 'beyond'],
    ['Bun', '3', '', '', '', ''],
  ]);
  // "n/a", "maybe" and "soon" don't fit their columns, which makes three unread. "beyond" would be
  // in a sixth column and is left out.
  expect(filled).toMatchObject({ unread: 3, leftOut: 1 });
  // Texts that can't be read empty their cells, and so do empty ones: 250 doesn't stay beside
  // "Tea". The third row is outside the sheet and untouched.
  expect(await grid.shown()).toEqual([['Tea', '', '', 'fee', ''], ['Bun', '3', '', '', ''], before[2]]);
  // One step takes back the whole sheet, not a single cell.
  await grid.history.undo();
  expect(await grid.shown()).toEqual(before);
});

test('cells keep what they hold where the store takes nothing at the moment, and so does a single one', async () => {
  const grid = await Grid.start();
  await grid.paste(grid.at(0, 0), () => [['Hall', '250']]);
  const before = await grid.shown();
  const { core } = grid.memory;
  // First a row whose cells the store refuses, then a single text that isn't a number. Both leave
  // the cells alone and both count nothing as unread, as the message already gives the reason.
  for (const [texts, code, reason] of [
    [[['Tea', 'n/a']], ErrorCode.ExcessStorageLimited, 'No UpdateCell.'],
    [[['n/a']], undefined, 'This can’t be read as a number.'],
  ] as const) {
    dismissMessages();
    if (code) core.refuse('UpdateCell', code);
    else core.allow('UpdateCell');
    const filled = await grid.paste(grid.at(0, code ? 0 : 1), () => texts);
    expect(filled).toMatchObject({ unread: 0, leftOut: 0 });
    // The message may have either form of the apostrophe.
    expect(currentMessage()?.text.replace("'", '’')).toBe(reason);
    expect(await grid.shown()).toEqual(before);
  }
});

test('whoever pastes more rows than the device has room for hears of the device, not of texts that don’t fit', async () => {
  const grid = await Grid.start();
  dismissMessages();
  grid.memory.core.refuse('CreateRow', ErrorCode.ExcessStorageLimited);
  // Starts in the last of three rows, so two of the three lines need a new row, which is refused.
  const filled = await grid.paste(grid.at(2, 0), () => [['Hall'], ['Tea'], ['Bun']]);
  expect(filled).toMatchObject({ unread: 0, leftOut: 0 });
  expect(currentMessage()?.text).toBe('No CreateRow.');
});

test.each<[string, () => Promise<unknown>]>([
  ['the pages go to another tab', () => services.reset()],
  [
    'its person is logged out',
    async () => {
      services.register(authServiceKey, () => new CoreAuthService(AuthTypePB.Local));
      answerOf(await signOut());
      answerOf(await send('OpenAnonUser'));
    },
  ],
])('a paste that is on its way is whole before %s', async (_, leave) => {
  const grid = await Grid.start();
  const { viewId } = grid.memory.grid;
  grid.makeBusy(() => 2);
  // Each line has its number in both columns, so a row that is missing, doubled or half filled
  // shows in the comparison.
  const lines = Array.from({ length: 30 }, (_, row) => `${row}\t${row}`);
  const clipboard = { getData: (type: string) => (type === 'text/plain' ? lines.join('\n') : '') };
  // Not awaited: the leaving has to begin while the paste is still under way.
  void pasteInto(grid.memory.grid, grid.at(0, 0), clipboard as DataTransfer);
  await leave();
  // Asks the store and not the grid, so that only what was really saved counts. The thirty lines
  // fill the three rows there are and 27 new ones.
  const { rows } = answerOf(await send('GetDatabase', { value: viewId }));
  const read = async (rowId: string, fieldId: string) =>
    answerOf(await sendAndRead(readCell, 'GetCell', { viewId, rowId, fieldId })).value;
  const [name, number] = grid.columns;
  expect(
    await Promise.all(rows.map(async ({ id }) => `${await read(id, name!)}\t${await read(id, number!)}`)),
  ).toEqual(lines);
});

test('a sheet whose page ends meanwhile is whole after the next start, and no row of it is there twice', async () => {
  vi.stubGlobal('localStorage', storageInMemory());
  const lines = ['Hall\t250\tYes\trent', 'Tea\t3\t\tfee', 'Bun\t4\tYes\trent', 'Jam\t5\t\tfee'];
  const clipboard = { getData: (type: string) => (type === 'text/plain' ? lines.join('\n') : '') };
  const changes = [
    'CreateRow',
    'InsertOrUpdateSelectOption',
    'UpdateCell',
    'UpdateSelectOptionCell',
  ] as const;
  // From row 1 the four lines cover two rows and need two new ones. At 3 no cell is given, and all
  // four become new rows behind the others.
  for (const firstRow of [1, 3]) {
    for (const request of changes) {
      const grid = await Grid.start();
      const { core, grid: database } = grid.memory;
      const before = await grid.shown();
      const { asyncEvent } = core;
      let served = 0;
      core.asyncEvent = (...sent) => {
        asyncEvent(...sent);
        // The request is passed on first, so the store has already taken it. The count goes up
        // only for the request in question, and the page ends right after the first one.
        if (core.requests.at(-1)?.event !== request || ++served !== 1) return;
        leaveUnsaved();
        // From here on nothing more gets through, as if the page were gone.
        for (const change of changes) core.refuse(change, ErrorCode.Internal);
      };
      const at = firstRow < 3 ? grid.at(firstRow, 0) : {};
      await pasteInto(database, at, clipboard as DataTransfer);
      // The next start finds a store that takes changes again.
      for (const change of changes) core.allow(change);
      await takeUpUnsaved((unsaved) => takeUpSheet(unsaved as UnsavedSheet));
      await cellTurns().whenFree();
      // The lines have four cells, so the fifth column stays empty.
      const whole = lines.map((line) => [...line.split('\t'), '']);
      // A row that was made before the end and then again afterwards would make this list longer.
      expect(await grid.shown()).toEqual([...before.slice(0, firstRow), ...whole]);
      // What was kept for the next start is removed once it is done, otherwise it would be taken
      // up again at each start.
      await vi.waitFor(() => expect(Object.keys(localStorage)).toEqual([]));
    }
  }
  vi.unstubAllGlobals();
});

test.each([
  ['a column is deleted', false],
  ['a filter leaves out a row', true],
])(
  'a sheet whose page ends takes the place of nothing else at the next start when %s',
  async (_, isFiltered) => {
    vi.stubGlobal('localStorage', storageInMemory());
    const grid = await Grid.start();
    const { core, grid: database } = grid.memory;
    const { viewId } = database;
    const [name, number] = grid.columns;
    const filter = { id: 'filter', fieldId: name!, fieldType: FieldType.RichText };
    if (isFiltered) core.report('DidUpdateFilter', viewId, { insertFilters: [filter] });
    await grid.paste(grid.at(0, 0), () => ['Hall', 'Tea', 'Bun'].map((text) => [text, '', 'Yes', 'rent']));
    const { asyncEvent } = core;
    core.asyncEvent = (...sent) => {
      asyncEvent(...sent);
      // Keeps the state after each changed cell, so the last one kept is from late in the paste.
      if (core.requests.at(-1)?.event === 'UpdateCell') leaveUnsaved();
    };
    const clipboard = { getData: (type: string) => (type === 'text/plain' ? 'Jam\t1\t\nEgg\t2\t' : '') };
    await pasteInto(database, grid.at(0, 0), clipboard as DataTransfer);
    // The second row of the sheet, which the filter is about to leave out.
    const { rowId } = grid.at(1, 0);
    if (isFiltered) core.report('DidUpdateViewRowsVisibility', viewId, { invisibleRows: [rowId] });
    else await send('DeleteField', { viewId, fieldId: number! });
    // A deleted column can't be read any more. With the filter all columns are compared.
    const columns = grid.columns.filter((id) => isFiltered || id !== number);
    // Taken after the change and before the sheet is taken up. Counting rows or columns by
    // position would now hit a neighbour, and the comparison below would show it.
    const before = await grid.shown(columns);
    await takeUpUnsaved((unsaved) => takeUpSheet(unsaved as UnsavedSheet));
    await cellTurns().whenFree();
    expect(await grid.shown(columns)).toEqual(before);
    vi.unstubAllGlobals();
  },
);

test('whoever pastes a long sheet, or takes it back, reads that it is on its way', async () => {
  const grid = await Grid.start();
  dismissMessages();
  const clipboard = { getData: () => 'Hall' } as unknown as DataTransfer;
  // Undo comes second, as it takes back what the first round has pasted.
  for (const work of [() => pasteInto(grid.memory.grid, grid.at(0, 0), clipboard), grid.history.undo]) {
    let end = () => {};
    // Occupies the turn until `end` is called, so the work that follows has to wait.
    void cellTurns().hold(() => new Promise<void>((resolve) => (end = resolve)));
    // Only the timers are replaced; promises go on as usual. This must come before the work
    // starts, or its timer would be a real one that `advanceTimersByTime` doesn't move.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    const done = work();
    // Nothing is said at once, so a short paste goes by without a message.
    expect(currentMessage()).toBeUndefined();
    vi.advanceTimersByTime(1000);
    vi.useRealTimers();
    expect(currentMessage()?.text).toContain('Loading');
    end();
    await done;
    expect(currentMessage()).toBeUndefined();
  }
});

test('a sheet brings all its options at once, and a name that is refused costs nobody else’s', async () => {
  const grid = await Grid.start();
  // The fourth name has 1500 characters and is the one that is refused. "FEE" means the same
  // option as "Fee".
  const tags = ['rent', 'Fee, rent', 'FEE', 'long '.repeat(300), 'tea', ''];
  const filled = await grid.paste(grid.at(0, 0), () => tags.map((tag) => ['Hall', '', '', tag]));
  expect(filled).toMatchObject({ unread: 1, leftOut: 0 });
  await settled();
  // Each cell shows the name as the option has it, so "FEE" becomes "Fee". The refused name leaves
  // its own cell empty and no other.
  expect((await grid.shown()).map((cells) => cells[3])).toEqual(['rent', 'Fee, rent', 'Fee', '', 'tea', '']);
  const options = optionsOf(grid.cell(0, 3));
  // Six cells need only three options, and each of these gets a colour of its own.
  expect(options.map(({ name }) => name)).toEqual(['rent', 'Fee', 'tea']);
  expect(new Set(options.map(({ color }) => color)).size).toBe(3);
});

test('a pasted column is read in one way, which its clearest texts tell', async () => {
  const grid = await Grid.start();
  // There is no month 13, so "13/4/2031" puts the day first, and "3/4/2031" is read as April 3
  // after it. In "1.250,50" the comma marks the decimals, so "1.250" is 1250 and not 1.25.
  const lines = ['1.250\t\t\t13/4/2031', '1.250,50\t\t\t3/4/2031', '2.000\t\t\t5/12/2031'];
  await grid.paste(grid.at(0, 1), () => lines.map((line) => line.split('\t')));
  // The sheet begins in the second column. Its first and fourth texts are therefore the number and
  // the date.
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
  // Pastes a single cell and answers with the text that copying it would give, so a copied list
  // can be compared with itself.
  const pasted = async (text: string, fieldId = steps) => {
    await grid.paste({ rowId, fieldId }, () => [[text]]);
    await settled();
    const data = answerOf(await sendAndRead(readCell, 'GetCell', { viewId, rowId, fieldId }));
    const field = grid.memory.grid.state.fields.find((one) => one.field.id === fieldId)!;
    return textOfData(data, field);
  };
  const copied = '☑ buy, sell\n☐ count';
  expect(await pasted(copied)).toBe(copied);
  // What is there already stays as it is.
  expect(await pasted('- [ ] a\n- [x] b')).toBe(`${copied}\n☐ a\n☑ b`);
  // Back to the two copied items, so that each list below is added to the same ones.
  await grid.history.undo();
  // The dash goes, but a number that belongs to the words stays: "- 5 eggs" becomes "5 eggs".
  expect(await pasted('- a\n- 5 eggs')).toBe(`${copied}\n☐ a\n☐ 5 eggs`);
  await grid.history.undo();
  // "1." isn't taken for a mark of a list and remains in the item.
  expect(await pasted('1. a')).toBe(`${copied}\n☐ 1. a`);
  // In a column of tags the boxes are dropped, and both lines become options whether ticked or
  // not.
  expect(await pasted('☑ red\n☐ blue', tags)).toBe('red, blue');
});

test('a sheet that is pasted over filled rows leaves nothing of their checklists, either', async () => {
  const grid = await Grid.start();
  const { viewId } = grid.memory.grid;
  const steps = answerOf(await send('CreateField', { viewId, fieldType: FieldType.Checklist })).id;
  await settled();
  const shown = () => grid.shown([grid.columns[0]!, steps]);
  // Four empty texts lie between the name and the steps, as the checklist is the sixth column.
  const paste = (...lines: [name: string, steps: string][]) =>
    grid.paste(grid.at(0, 0), () => lines.map(([name, steps]) => [name, '', '', '', '', steps]));
  await paste(['Hall', 'key'], ['Tea', '☑ cups'], ['Bun', 'jam']);
  const before = await shown();
  await paste(['Boat', 'oars'], ['Tent', '']);
  // In a sheet the old items are replaced: "key" is gone and only "oars" is there. A list pasted
  // into a single cell is added to what it holds instead.
  expect(await shown()).toEqual([['Boat', '☐ oars'], ['Tent', ''], before[2]]);
  await grid.history.undo();
  expect(await shown()).toEqual(before);
});
