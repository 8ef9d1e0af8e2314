/*
 * Drives a field through changes of type by sending commands to a table's core, then compares what
 * its cells show. The usual path is to add a field, write into rows A and B, change the type once
 * or several times and read the shown text. Two rules have to hold together: a cell is converted
 * from what was last written in it, and what it held as another type comes back with that type
 * unless it was written since. The other tests cover the count of emptied cells, the limit on
 * options, copies, and the views that depend on a field. The table is opened anew before each
 * test.
 */
import { beforeEach, expect, it } from 'vitest';
import { fc } from '~/base/testing/chance.ts';
import { readTypeOption, writeTypeOption } from '~/bridge/protocol/type_options.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { FieldType as Type } from '~proto/field_pb.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { DateFormatPB, NumberFormatPB, TimeFormatPB } from '~proto/type_option_pb.ts';
import { TestTable } from '../testing/test_table.ts';

const viewId = 'grid';
let table: TestTable;

beforeEach(async () => {
  table = await TestTable.open();
});

/**
 * Drops the answer, so tests that check the number of emptied cells or a refusal send the command
 * themselves.
 */
async function change(field: string, fieldType: Type): Promise<void> {
  await table.core.send('UpdateFieldType', { viewId, fieldId: table.id(field), fieldType });
}

// In '1.234,50' the last sign counts as the decimal one, and '5/4/27', with no other date in the
// column to settle the order, is read month first. 'maybe' leaves the cell empty while 'no' gives
// an unticked box; the two results must stay distinct.
it.each<[Type, string, Type, string]>([
  [Type.RichText, '1.234,50', Type.Number, '1234.50'],
  [Type.RichText, 'much', Type.Number, ''],
  [Type.RichText, '2027-05-04', Type.DateTime, 'May 4, 2027'],
  [Type.RichText, '5/4/27', Type.DateTime, 'May 4, 2027'],
  [Type.RichText, 'tomorrow', Type.DateTime, ''],
  [Type.RichText, 'TRUE', Type.Checkbox, 'Yes'],
  [Type.RichText, 'maybe', Type.Checkbox, ''],
  [Type.RichText, 'no', Type.Checkbox, 'No'],
  [Type.RichText, 'blue', Type.SingleSelect, 'blue'],
  [Type.RichText, 'wash, dry', Type.MultiSelect, 'wash, dry'],
  [Type.RichText, 'wash', Type.Checklist, '- wash'],
  [Type.RichText, 'example.com', Type.URL, 'example.com <http://example.com>'],
  [Type.Number, '1', Type.Checkbox, 'Yes'],
  [Type.Number, '7', Type.RichText, '7'],
  [Type.Checkbox, 'Yes', Type.RichText, 'Yes'],
  [Type.URL, 'https://a.b', Type.RichText, 'https://a.b'],
])('turns a cell of type %i that holds "%s" into type %i', async (from, text, to, shown) => {
  await table.addField('F', from);
  await table.type('B', 'F', text);
  await change('F', to);
  // Row A was not written, so it checks that an empty cell stays empty and gets no default such as
  // an unticked box.
  expect([await table.shown('A', 'F'), await table.shown('B', 'F')]).toEqual(['', shown]);
  await change('F', from);
  // The way back restores the kept content instead of converting again: 'much' became no number,
  // yet returns whole. The pattern cuts off the address that a URL cell shows after its text.
  expect((await table.shown('B', 'F')).replace(/ <.*/, '')).toBe(text);
});

it.each([
  [Type.Number, ['10', '20']],
  [Type.DateTime, ['May 5', '2027']],
])('makes no value of type %i of two tasks', async (fieldType, insertOptions) => {
  // Joined together, the tasks would read as 1020 or as May 5, 2027, values that nobody entered,
  // so several texts must give an empty cell here.
  await table.addField('F', Type.Checklist);
  const cell = { viewId, fieldId: table.id('F'), rowId: table.id('A') };
  await table.core.send('UpdateChecklistCell', { ...cell, insertOptions });
  await change('F', fieldType);
  expect(await table.shown('A', 'F')).toBe('');
});

it('tells how many cells said something that the new type can’t read', async () => {
  await table.addField('F', Type.RichText);
  await table.type('A', 'F', 'April 5th, 2027');
  await table.type('B', 'F', 'soon');
  const fieldId = table.id('F');
  const emptied: number[] = [];
  for (const fieldType of [Type.DateTime, Type.RichText, Type.Number, Type.RichText, Type.Checkbox]) {
    emptied.push((await table.core.send('UpdateFieldType', { viewId, fieldId, fieldType })).emptiedCells);
  }
  // Only 'soon' is no date, hence 1; neither text is a number or a checkbox, hence 2 each time.
  // Going back to text gives 0, since the cells that were already empty as a date or number are
  // not counted again.
  expect(emptied).toEqual([1, 0, 2, 0, 2]);
});

it('counts no cell that a checkbox can read as emptied', async () => {
  await table.addField('F', Type.RichText);
  await table.type('A', 'F', 'no');
  await table.type('B', 'F', 'Yes cash');
  const request = { viewId, fieldId: table.id('F'), fieldType: Type.Checkbox };
  // 'no' becomes an unticked box, which is stored as a content of its own and so isn't counted.
  // Only 'Yes cash' is lost.
  expect((await table.core.send('UpdateFieldType', request)).emptiedCells).toBe(1);
});

it('keeps the choices between select types, and makes a text or task of each elsewhere', async () => {
  const fieldId = table.id('Status');
  const cellIdentifier = { viewId, fieldId, rowId: table.id('A') };
  await change('Status', Type.MultiSelect);
  const insertOptionIds = [table.id('Done'), table.id('To do')];
  await table.core.send('UpdateSelectOptionCell', { cellIdentifier, insertOptionIds });
  const shown: string[] = [];
  for (const type of [
    Type.SingleSelect,
    Type.MultiSelect,
    Type.RichText,
    Type.MultiSelect,
    Type.Checklist,
    Type.SingleSelect,
  ]) {
    await change('Status', type);
    shown.push(await table.shown('A', 'Status'));
  }
  // Single select keeps just the first choice, Done. Both choices return with multi select because
  // nothing was written in between, so narrowing them for a while costs nothing.
  expect(shown).toEqual(['Done', 'Done, To do', 'Done, To do', 'Done, To do', '- Done, - To do', 'Done']);
  const { items } = await table.core.send('GetFields', { viewId });
  const { options } = readTypeOption(items.find(({ id }) => id === fieldId)!, Type.SingleSelect)!;
  // The options keep their own order, not the order in which the cell chose them, and the detour
  // through text and tasks adds no duplicates.
  expect(options.map(({ name }) => name)).toEqual(['To do', 'In progress', 'Done']);
});

it('keeps the options that no cell holds, whatever types lie between the two select types', async () => {
  const fieldId = table.id('Status');
  const cellIdentifier = { viewId, fieldId, rowId: table.id('A') };
  const insertOptionIds = [table.id('Done')];
  await table.core.send('UpdateSelectOptionCell', { cellIdentifier, insertOptionIds });
  // Leaving single select also saves its options for multi select, a type the field has not had in
  // this test. Without that, the next change could only make options from the cells, and would
  // find Done alone.
  await change('Status', Type.Checkbox);
  for (const type of [Type.MultiSelect, Type.SingleSelect] as const) {
    await change('Status', type);
    const { items } = await table.core.send('GetFields', { viewId });
    const { options } = readTypeOption(items.find(({ id }) => id === fieldId)!, type)!;
    expect(options.map(({ name }) => name)).toEqual(['To do', 'In progress', 'Done']);
  }
  expect(await table.shown('A', 'Status')).toBe('Done');
});

it.each([
  [Type.RichText, 'blue', 'red'],
  [Type.URL, 'blue <>', 'red <>'],
  [Type.Checklist, '- blue', '- red'],
])('keeps the new name of an option when its field has type %i again', async (type, renamed, other) => {
  await table.addField('F', Type.RichText);
  await table.type('A', 'F', 'bleu');
  await table.type('B', 'F', 'red');
  // Goes through both select types and back, so that contents are kept under several types before
  // the option is renamed. For RichText the first step asks for the type that the field already
  // has, which must lose nothing.
  for (const each of [type, Type.SingleSelect, Type.MultiSelect, type, Type.SingleSelect])
    await change('F', each);
  // The existing id makes this a new name for the option, not a further option. The text kept from
  // before still says 'bleu', so it must not simply be put back afterwards.
  const items = [{ id: table.id('bleu'), name: 'blue' }];
  await table.core.send('InsertOrUpdateSelectOption', { viewId, fieldId: table.id('F'), items });
  await change('F', type);
  expect([await table.shown('A', 'F'), await table.shown('B', 'F')]).toEqual([renamed, other]);
});

it.each([
  [Type.RichText, Type.SingleSelect],
  [Type.RichText, Type.MultiSelect],
  [Type.URL, Type.SingleSelect],
])('brings no deleted option back when its field has type %i again after %i', async (type, selectType) => {
  await table.addField('F', type);
  await table.type('A', 'F', 'blue');
  await table.type('B', 'F', 'red');
  await change('F', selectType);
  const fieldId = table.id('F');
  await table.core.send('DeleteSelectOption', { viewId, fieldId, items: [{ id: table.id('blue') }] });
  // The kept text 'blue' could return directly with the first change, or be made into an option
  // again by the second and show up after the third. Going round twice covers both.
  for (const each of [type, selectType, type]) await change('F', each);
  expect(
    [await table.shown('A', 'F'), await table.shown('B', 'F')].map((text) => text.replace(' <>', '')),
  ).toEqual(['', 'red']);
});

it('brings back what was not written since, with the type option', async () => {
  await table.addField('F', Type.DateTime);
  const fieldId = table.id('F');
  const cellId = (row: string) => ({ viewId, fieldId, rowId: table.id(row) });
  const typeOptionData = writeTypeOption(Type.DateTime, {
    dateFormat: DateFormatPB.ISO,
    timeFormat: TimeFormatPB.TwentyFourHour,
  });
  await table.core.send('UpdateFieldTypeOption', { viewId, fieldId, typeOptionData });
  // Months count from 0, so this is May 4 at 15:05 local time, in seconds. BigInt throws on
  // fractions, but a time without milliseconds divides evenly by 1000.
  const date = BigInt(new Date(2027, 4, 4, 15, 5).getTime() / 1000);
  for (const row of ['A', 'B', 'C']) {
    await table.core.send('UpdateDateCell', { cellId: cellId(row), date, includeTime: true });
  }
  await change('F', Type.Number);
  expect(await table.shown('A', 'F')).toBe('');
  await table.type('B', 'F', '7');
  // Emptying a cell counts as writing too: row C must stay empty when the dates return, just as
  // row B, whose 7 is no date. Only the untouched row A gets its date back, in the ISO format set
  // above.
  await table.type('C', 'F', '');
  await change('F', Type.DateTime);
  expect([await table.shown('A', 'F'), await table.shown('B', 'F'), await table.shown('C', 'F')]).toEqual([
    '2027-5-4 15:05',
    '',
    '',
  ]);
});

it('writes a number that becomes a text once more with the signs that it has by then', async () => {
  const setFormat = async (format: NumberFormatPB) => {
    const typeOptionData = writeTypeOption(Type.Number, { format });
    await table.core.send('UpdateFieldTypeOption', { viewId, fieldId: table.id('F'), typeOptionData });
  };
  await table.addField('F', Type.Number);
  await setFormat(NumberFormatPB.USD);
  await table.type('A', 'F', '990');
  await change('F', Type.RichText);
  await table.type('B', 'F', 'ask again');
  await change('F', Type.Number);
  // The text made at the first change carries the USD format. Row A was last written as a number,
  // so its text has to be made afresh with EUR, while row B was last written as text and returns
  // unchanged.
  await setFormat(NumberFormatPB.EUR);
  await change('F', Type.RichText);
  expect([await table.shown('A', 'F'), await table.shown('B', 'F')]).toEqual(['€990', 'ask again']);
});

it('reads a cell as it was last written, whatever type its field had by a slip', async () => {
  await table.addField('F', Type.RichText);
  for (const row of ['A', 'B']) await table.type(row, 'F', `${row}nna`);
  for (const slip of [Type.Number, Type.Checkbox, Type.DateTime, Type.CreatedTime]) await change('F', slip);
  // The field shows the rows' creation times here. Whether this write is refused or not, it must
  // not replace 'Bnna' as what was last written, so a refusal is ignored.
  await table.type('B', 'F', 'x').catch(() => {});
  await change('F', Type.SingleSelect);
  expect([await table.shown('A', 'F'), await table.shown('B', 'F')]).toEqual(['Anna', 'Bnna']);
});

it('takes along into copies what comes back with another type', async () => {
  await table.addField('F', Type.RichText);
  await table.type('A', 'F', 'Anna');
  for (const type of [Type.SingleSelect, Type.Number]) await change('F', type);
  await table.core.send('DuplicateField', { viewId, fieldId: table.id('F') });
  // The copy has the same name as its original, so from here on the two fields are told apart by
  // id.
  const [original, copy] = (await table.core.send('GetFields', { viewId })).items.filter(
    ({ name }) => name === 'F',
  );
  // Copied while the field is a number and shows nothing of 'Anna', so the copies are right only
  // if the contents kept under other types are copied along. The new row is expected directly
  // after A, among the first two.
  await table.core.send('DuplicateRow', { viewId, rowId: table.id('A') });
  const { rows } = await table.core.send('GetDatabase', { value: viewId });
  const shown = async (fieldId: string, fieldType: Type) => {
    await table.core.send('UpdateFieldType', { viewId, fieldId, fieldType });
    const cells = rows
      .slice(0, 2)
      .map(({ id: rowId }) => table.core.send('GetCell', { viewId, rowId, fieldId }));
    return (await Promise.all(cells)).map(({ data }) => new TextDecoder().decode(data));
  };
  for (const { id } of [original!, copy!]) {
    expect(await shown(id, Type.RichText)).toEqual(['Anna', 'Anna']);
    const selected = await shown(id, Type.SingleSelect);
    // The data of a select cell holds more than the chosen name, so the decoded bytes are searched
    // for it instead of being compared whole.
    expect(selected.every((data) => data.includes('Anna'))).toBe(true);
  }
});

it('brings back each cell that nobody touched, after any changes of type, edits and new names', async () => {
  // A numeric enum lists its names as well as its numbers at runtime; only the numbers are types.
  const cellTypes = Object.values(Type).filter((type) => typeof type === 'number');
  const typed: Partial<Record<Type, readonly string[]>> = {
    [Type.RichText]: ['Anna', '12', 'a, b', '2027-05-04', 'Yes'],
    [Type.Number]: ['12', '0.5'],
    [Type.URL]: ['example.com', 'a b'],
  };
  const someRows = ['A', 'B', 'C'];
  await fc.assert(
    fc.asyncProperty(
      fc.constantFrom<Type>(Type.RichText, Type.Number, Type.URL),
      fc.array(fc.tuple(fc.constantFrom(...cellTypes), fc.nat(5), fc.nat(9)), {
        minLength: 10,
        maxLength: 10,
      }),
      async (first, changes) => {
        // All runs share the one table that was opened for this test, so each needs a field name
        // of its own.
        const name = `F${crypto.randomUUID()}`;
        const fieldId = await table.addField(name, first);
        for (const [at, row] of someRows.entries())
          await table.type(row, name, typed[first]![at % typed[first]!.length]!);
        const shown = async () =>
          Object.fromEntries(
            await Promise.all(someRows.map(async (row) => [row, await table.shown(row, name)])),
          );
        const before = await shown();
        let type = first;
        let newNames = 0;
        // Of the values 0 to 5 in `what`, 0 writes into a row, 1 renames an option and the others
        // only change the type. `which` picks the row by its remainder by 3, so 7 means row B, and
        // the option by the number of options.
        for (const [next, what, which] of changes) {
          await change(name, next);
          type = next;
          const row = someRows[which % 3]!;
          if (what === 0 && typed[type]) {
            await table.type(row, name, typed[type]![0]!);
            // `before` holds only rows that are still untouched; a row that was written has no
            // claim to its first text any more.
            delete before[row];
          }
          if (what !== 1) continue;
          const { items } = await table.core.send('GetFields', { viewId });
          const options =
            readTypeOption(items.find(({ id }) => id === fieldId)!, Type.SingleSelect, Type.MultiSelect)
              ?.options ?? [];
          // The divisor is at least 1, as a remainder by 0 would be NaN. Without options the index
          // is 0, nothing is found, and the step is skipped.
          const option = options[which % Math.max(1, options.length)];
          if (!option) continue;
          // A new name changes the cells that show the option, so these rows leave the check
          // before the rename is sent. The match may also hit a name inside a longer text, which
          // merely leaves fewer rows to compare.
          for (const [each, text] of Object.entries<string>(await shown()))
            if (text.includes(option.name)) delete before[each];
          await table.core.send('InsertOrUpdateSelectOption', {
            viewId,
            fieldId,
            items: [{ ...option, name: `new ${newNames++}` }],
          });
        }
        await change(name, first);
        // Compares only the rows left in `before`; the written and renamed ones may show anything.
        expect(await shown()).toMatchObject(before);
      },
    ),
    { numRuns: 30 },
  );
});

it("shows the row's own times, and keeps them when the field becomes another", async () => {
  await table.addField('F', Type.RichText);
  await table.type('A', 'F', 'hello');
  await change('F', Type.CreatedTime);
  const created = await table.shown('B', 'F');
  expect(created).toMatch(/^\w+ \d+, \d{4} \d\d:\d\d/);
  await change('F', Type.RichText);
  // Row B was empty as a text, and its creation time must not fill it when the field becomes a
  // text again.
  expect([await table.shown('A', 'F'), await table.shown('B', 'F')]).toEqual(['hello', '']);

  for (const type of [Type.CreatedTime, Type.URL]) await change('F', type);
  // The field has not been a URL before, so row B takes over its time as text. That it was empty
  // as RichText has to be remembered at this change, or the time would end up in the text column
  // by way of the URL.
  expect(await table.shown('B', 'F')).toBe(`${created} <>`);
  await change('F', Type.RichText);
  expect([await table.shown('A', 'F'), await table.shown('B', 'F')]).toEqual(['hello', '']);

  await table.addField('G', Type.CreatedTime);
  await change('G', Type.DateTime);
  // A field that began as creation times has no older contents, so the times are carried over,
  // clock time included. `created` was read from row B, so rows A and B must show the same time.
  expect(await table.shown('A', 'G')).toBe(created);
  await change('G', Type.RichText);
  expect(await table.shown('A', 'G')).toBe(created);
});

it('refuses to make more than 300 options, and changes nothing', async () => {
  await table.addField('F', Type.RichText);
  const fieldId = table.id('F');
  // With rows A, B and C this makes 301 different texts, one more than a select field may have
  // options.
  for (let i = 0; i < 298; i++) {
    await table.core.send('CreateRow', { viewId, data: { cellDataByFieldId: { [fieldId]: `text ${i}` } } });
  }
  for (const [index, row] of ['A', 'B', 'C'].entries()) await table.type(row, 'F', `other ${index}`);
  // Empties the list of notifications, so that the check below sees only what the refused change
  // sent.
  table.core.takeNotifications();
  const changed = table.core.send('UpdateFieldType', { viewId, fieldId, fieldType: Type.SingleSelect });
  expect(await table.core.codeOf(changed)).toBe(ErrorCode.InvalidParams);
  expect(table.core.takeNotifications()).toEqual([]);
  // The cells have already been moved out of the column when the options turn out to be too many,
  // so this holds only if the refused command's writes are undone as a whole.
  expect(await table.shown('A', 'F')).toBe('other 0');
  // Now A repeats the text of B, which leaves exactly 300 different texts, the highest number
  // allowed.
  await table.type('A', 'F', 'other 1');
  await change('F', Type.SingleSelect);
  expect(await table.shown('A', 'F')).toBe('other 1');
});

it('gives boards and calendars another field when theirs no longer serves', async () => {
  await table.addView('board', ViewLayoutPB.Board);
  await table.addView('calendar', ViewLayoutPB.Calendar);
  const cellIdentifier = { viewId, fieldId: table.id('Status'), rowId: table.id('B') };
  await table.core.send('UpdateSelectOptionCell', { cellIdentifier, insertOptionIds: [table.id('Done')] });

  // A checkbox can still group a board, so it stays with Status. Row B's Done is no checkbox
  // value, and all three rows land under No.
  expect(
    await table.told('UpdateFieldType', { viewId, fieldId: table.id('Status'), fieldType: Type.Checkbox }),
  ).toEqual([
    'Fields @grid ~Status',
    'Fields @board ~Status',
    'Fields @calendar ~Status',
    'Field @Status',
    'Settings @board',
    'DidGroupByField @board Yes[] No[A B C]',
  ]);
  // A text can't group a board, which is left without groups until it is opened.
  expect(
    await table.told('UpdateFieldType', { viewId, fieldId: table.id('Status'), fieldType: Type.RichText }),
  ).toEqual([
    'Fields @grid ~Status',
    'Fields @board ~Status',
    'Fields @calendar ~Status',
    'Field @Status',
    'Settings @board',
    'DidGroupByField @board',
  ]);
  // Opening the board gives it a new Status field with the three usual options. It holds no
  // choices yet, so all rows are ungrouped, and the other views are told of the field too.
  expect(await table.told('GetDatabase', { value: 'board' })).toEqual([
    'Fields @grid +Status#3',
    'Fields @board +Status#3',
    'Fields @calendar +Status#3',
    'Settings @board',
    'DidGroupByField @board Ungrouped[A B C] To do[] In progress[] Done[]',
  ]);
  // A second date field has to exist before Date is deleted, so that the calendar has one to move
  // to.
  await table.addField('Day', Type.DateTime);
  expect(await table.told('DeleteField', { viewId, fieldId: table.id('Date') })).toEqual([
    'Fields @grid -Date',
    'Fields @board -Date',
    'Fields @calendar -Date',
    'LayoutSettings @calendar Calendar Day',
  ]);
});
