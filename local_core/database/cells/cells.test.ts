/*
 * Checks reading and changing cells through requests to a fresh test table, which starts with the
 * rows A, B and C. Rows, fields and select options are addressed by name, and `table.id` turns the
 * names into ids. Results are mostly compared as the short text that `table.shown` gives, and
 * notifications as the lines that `table.told` gives, where their order counts too.
 */
import { fromBinary } from '@bufbuild/protobuf';
import { beforeEach, describe, expect, it } from 'vitest';
import { SelectOptionCellDataPBSchema } from '~proto/cell_pb.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { TestTable } from '../testing/test_table.ts';

let table: TestTable;
const viewId = 'grid';
const cell = (field: string, row = 'A') => ({ viewId, fieldId: table.id(field), rowId: table.id(row) });

beforeEach(async () => {
  table = await TestTable.open();
});

it('tells the list of rows before the cells, and counts the change as the last one', async () => {
  await table.addView('other', ViewLayoutPB.Grid);
  await table.addField('Edited', FieldType.LastEditedTime);
  // Row A already holds "A" in Name, so the change is told although the text stays the same.
  // Edited is listed as well, because the write also sets the row's edit time, which that field
  // shows.
  expect(await table.told('UpdateCell', { ...cell('Name'), cellChangeset: 'A' })).toEqual([
    'ViewRows @grid ~A(Name,Edited)',
    'ViewRows @other ~A(Name,Edited)',
    'Cell @A:Name',
    'Cell @A:Edited',
  ]);
});

// The columns are the field type, the typed text and the text shown afterwards. A number loses its
// grouping comma but keeps its last zero, and a URL shows its link in angle brackets, which stay
// empty when the text gives no link.
it.each<[FieldType, string, string]>([
  [FieldType.RichText, ' as\nwritten 👩‍👩‍👧 ', ' as\nwritten 👩‍👩‍👧 '],
  [FieldType.Number, '1,234.50', '1234.50'],
  [FieldType.Checkbox, 'Yes', 'Yes'],
  [FieldType.Checkbox, '✓', 'Yes'],
  [FieldType.Checkbox, 'X', 'Yes'],
  [FieldType.Checkbox, 'FALSCH', 'No'],
  [FieldType.URL, 'HTTPS://a.b', 'HTTPS://a.b <HTTPS://a.b>'],
  [FieldType.URL, 'mailto:a@b.c', 'mailto:a@b.c <mailto:a@b.c>'],
  [FieldType.URL, 'example.com/x?y', 'example.com/x?y <http://example.com/x?y>'],
  [FieldType.URL, 'javascript:alert(1)', 'javascript:alert(1) <>'],
  [FieldType.URL, 'see 3.14', 'see 3.14 <>'],
])('writes a cell of type %i with "%s"', async (type, text, shown) => {
  await table.addField('F', type);
  expect(await table.shown('A', 'F')).toBe('');
  await table.type('A', 'F', text);
  expect(await table.shown('A', 'F')).toBe(shown);
  // Typing nothing must clear the cell for every type listed, including those that refuse some
  // texts.
  await table.type('A', 'F', '');
  expect(await table.shown('A', 'F')).toBe('');
});

it('refuses what a cell cannot take, and keeps what it has', async () => {
  const { core } = table;
  // Price and Paid get a value first, so that a refused change that wiped the cell would be
  // noticed at the end.
  await table.addField('Price', FieldType.Number);
  await table.type('A', 'Price', '5');
  await table.addField('Paid', FieldType.Checkbox);
  await table.type('A', 'Paid', 'Yes');
  const { FieldInvalidOperation, InvalidDateTimeFormat, InvalidParams, RecordNotFound } = ErrorCode;
  // The requests are all sent while this list is built, and their answers are checked afterwards
  // one by one. The long text for Name fails on its length alone, since a text field takes any
  // characters.
  const cases: [ErrorCode, Promise<unknown>][] = [
    [InvalidParams, core.send('UpdateCell', { ...cell('Price'), cellChangeset: 'five' })],
    [InvalidParams, core.send('UpdateCell', { ...cell('Paid'), cellChangeset: 'maybe' })],
    [InvalidParams, core.send('UpdateCell', { ...cell('Name'), cellChangeset: 'x'.repeat(10_000_000) })],
    [InvalidDateTimeFormat, core.send('UpdateCell', { ...cell('Date'), cellChangeset: '5' })],
    [FieldInvalidOperation, core.send('UpdateCell', { ...cell('Status'), cellChangeset: '5' })],
    [FieldInvalidOperation, core.send('UpdateDateCell', { cellId: cell('Name'), date: 5n })],
    [FieldInvalidOperation, core.send('UpdateChecklistCell', { ...cell('Name') })],
    [FieldInvalidOperation, core.send('GetSelectOptionCellData', cell('Name'))],
    [RecordNotFound, core.send('GetCell', { ...cell('Name'), rowId: 'unknown' })],
    [RecordNotFound, core.send('UpdateDateCell', {})],
  ];
  for (const [code, answer] of cases) expect(await core.codeOf(answer)).toBe(code);
  const shown = ['Price', 'Paid', 'Name'].map((field) => table.shown('A', field));
  expect(await Promise.all(shown)).toEqual(['5', 'Yes', 'A']);
});

describe('select cells', () => {
  // Takes the names of options; the ones in `chosen` are added and the ones in `unchosen` removed
  // in a single request.
  const choose = (field: string, chosen: string[], unchosen: string[] = []) =>
    table.core.send('UpdateSelectOptionCell', {
      cellIdentifier: cell(field),
      insertOptionIds: chosen.map((name) => table.id(name)),
      deleteOptionIds: unchosen.map((name) => table.id(name)),
    });

  it('keeps the last single choice', async () => {
    await choose('Status', ['To do']);
    // Two options arrive at once for a field that holds one: "To do" is replaced, and of "In
    // progress" and "Done" the later one stays.
    await choose('Status', ['In progress', 'Done']);
    expect(await table.shown('A', 'Status')).toBe('Done');
    // Ids that the field does not know are passed over without an error, and the present choice
    // survives.
    const unknown = { cellIdentifier: cell('Status'), insertOptionIds: ['x'], deleteOptionIds: ['y'] };
    await table.core.send('UpdateSelectOptionCell', unknown);
    expect(await table.shown('A', 'Status')).toBe('Done');
    await choose('Status', [], ['Done']);
    expect(await table.shown('A', 'Status')).toBe('');
    const { options, selectOptions } = await table.core.send('GetSelectOptionCellData', cell('Status'));
    // The field still offers its three options after the cell has lost its choice.
    expect([options.length, selectOptions.length]).toEqual([3, 0]);
  });

  it('bring their choices alone, or a long table would bring all options of a column thousands of times', async () => {
    await choose('Status', ['Done']);
    const { data } = await table.core.send('GetCell', cell('Status'));
    const { options, selectOptions } = await table.core.send('GetSelectOptionCellData', cell('Status'));
    expect(options).toHaveLength(3);
    // The data of `GetCell` leaves `options` empty but holds the same choices as the full answer.
    expect(fromBinary(SelectOptionCellDataPBSchema, data)).toMatchObject({ options: [], selectOptions });
  });

  it('thinks up an option, stores and chooses it, renames and deletes it', async () => {
    const { core } = table;
    const ids = { viewId, fieldId: table.id('Status') };
    const items = [await core.send('CreateSelectOption', { ...ids, optionName: 'Later' })];
    // `CreateSelectOption` only returns an option: the field still has three until
    // `InsertOrUpdateSelectOption` stores it. A name that is already taken gives back the existing
    // option with its id.
    expect((await core.send('GetSelectOptionCellData', cell('Status'))).options).toHaveLength(3);
    expect(await core.send('CreateSelectOption', { ...ids, optionName: 'Done' })).toMatchObject({
      id: table.id('Done'),
    });
    expect(await core.codeOf(core.send('CreateSelectOption', { ...ids, optionName: '' }))).toBe(
      ErrorCode.SelectOptionNameIsEmpty,
    );

    const field = ['Fields @grid ~Status', 'Field @Status'];
    const insert = { ...ids, rowId: table.id('A'), items };
    // With a `rowId` the stored option is also chosen in that row, so the row and its cell are
    // told of after the field.
    expect(await table.told('InsertOrUpdateSelectOption', insert)).toEqual([
      ...field,
      'ViewRows @grid ~A(Status)',
      'Cell @A:Status',
    ]);
    expect(await table.shown('A', 'Status')).toBe('Later');

    const renamed = { ...ids, items: [{ ...items[0]!, name: 'Never' }] };
    // Without a `rowId` only the field is told of. The cell shows the new name all the same,
    // because it refers to the option by id.
    expect(await table.told('InsertOrUpdateSelectOption', renamed)).toEqual(field);
    expect(await table.shown('A', 'Status')).toBe('Never');
    const taken = { ...ids, items: [{ ...items[0]!, name: 'Done' }] };
    expect(await core.codeOf(core.send('InsertOrUpdateSelectOption', taken))).toBe(
      ErrorCode.RecordAlreadyExists,
    );

    // These items still carry the name "Later" although the option is now called "Never", so the
    // id decides what is deleted.
    expect(await table.told('DeleteSelectOption', { ...ids, items })).toEqual(field);
    expect(await table.shown('A', 'Status')).toBe('');
  });
});

it('changes the tasks of a checklist', async () => {
  await table.addField('Tasks', FieldType.Checklist);
  const change = async (members: object) => {
    await table.core.send('UpdateChecklistCell', { ...cell('Tasks'), ...members });
    return table.shown('A', 'Tasks');
  };
  // Tasks get their ids when they are stored, and the shown text leaves them out, so they are read
  // from the stored JSON. The query names no row, which works as long as only row A has tasks.
  const task = async (index: number) => {
    const { content } = table.context.store.row<{ content: string }>(
      'SELECT content FROM cells WHERE field = (SELECT key FROM fields WHERE name = ?)',
      'Tasks',
    )!;
    return JSON.parse(content)[index].id as string;
  };
  expect(await change({ insertOptions: ['wash', '', 'dry'] })).toBe('- wash, - , - dry');
  const [wash, empty] = [await task(0), await task(1)];
  expect(await change({ selectedOptionIds: [wash] })).toBe('x wash, - , - dry');
  // Selecting flips a task: "wash" was ticked before and loses its tick, while the unnamed task
  // gains one.
  expect(await change({ selectedOptionIds: [wash, empty] })).toBe('- wash, x , - dry');
  expect(
    await change({
      updateOptions: [
        { id: empty, name: 'spin' },
        { id: 'gone', name: 'x' },
      ],
    }),
  ).toBe('- wash, x spin, - dry');
  // "spin" keeps its tick when the task before it goes, and the unknown id is ignored, as it was
  // in the update above.
  expect(await change({ deleteOptionIds: [wash, 'gone'] })).toBe('x spin, - dry');
});
