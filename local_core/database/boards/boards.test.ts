/*
 * Checks how boards group rows and what they are told when cells, rows, options or groups change.
 * Before each test a new table gets a board beside its grid, with A and B in one group and C in
 * none. `told` sends a request and gives its notifications as short lines, so their order is
 * tested too, while `groups` reads the columns back. In the lines `+` is gained, `-` lost, `~`
 * changed, `#` an index and parentheses a hidden group.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { writeTypeOption } from '~/bridge/protocol/type_options.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { changeLayout } from '../database_contents.ts';
import { TestTable } from '../testing/test_table.ts';

let table: TestTable;
const viewId = 'board';
/**
 * What `postField` tells when the Status field changes: one line for each open view, then one for
 * the field itself. Changes to an option begin with these.
 */
const field = ['Fields @grid ~Status', 'Fields @board ~Status', 'Field @Status'];

/**
 * Only adds choices and asks for none to be removed. In a multi-select field the row therefore
 * keeps its earlier ones and stands in several groups.
 */
async function choose(row: string, ...options: string[]): Promise<string[]> {
  const cellIdentifier = { viewId, fieldId: table.id('Status'), rowId: table.id(row) };
  const insertOptionIds = options.map((name) => table.id(name));
  return table.told('UpdateSelectOptionCell', { cellIdentifier, insertOptionIds });
}

/**
 * Without `before` no target row is sent, and the card goes behind the last one of the group.
 */
async function move(row: string, from: string, to: string, before?: string): Promise<string[]> {
  return table.told('MoveGroupRow', {
    viewId,
    fromRowId: table.id(row),
    fromGroupId: groupId(from),
    toGroupId: groupId(to),
    toRowId: before && table.id(before),
  });
}

const groupId = (name: string) => table.id(name === 'Ungrouped' ? 'Status' : name);

beforeEach(async () => {
  table = await TestTable.open();
  await table.addView('board', ViewLayoutPB.Board);
  await choose('A', 'To do');
  await choose('B', 'To do');
});

it('groups the rows by the first field that can', async () => {
  expect(await table.groups('board')).toEqual(['Ungrouped C', 'To do A B', 'In progress', 'Done']);
  // A grid has no groups, though it shows the same field.
  expect(await table.groups('grid')).toEqual([]);
  const { groupSettings } = await table.core.send('GetDatabaseSetting', { value: viewId });
  expect(groupSettings!.items).toMatchObject([{ fieldId: table.id('Status') }]);
});

it('tells groups of the rows that come and go', async () => {
  // The lines for the cell come first, as `postCells` sends them, then the groups, the losing one
  // before the gaining one.
  expect(await choose('C', 'To do')).toEqual([
    'ViewRows @grid ~C(Status)',
    'ViewRows @board ~C(Status)',
    'Cell @C:Status',
    'GroupRow @Status -C',
    'GroupRow @To do +C#2',
  ]);
  // Each index counts in its own list: the new row is the fourth of the table, `#3`, but the first
  // of its group, `#0`.
  expect(await table.told('CreateRow', { viewId, groupId: table.id('Done') })).toEqual([
    'ViewRows @grid +new#3!',
    'ViewRows @board +new#3!',
    'GroupRow @Done +new#0',
  ]);
  expect(await table.told('DuplicateRow', { viewId, rowId: table.id('A') })).toEqual([
    'ViewRows @grid +A#1!',
    'ViewRows @board +A#1!',
    'GroupRow @To do +A#1',
  ]);
  expect(await table.told('DeleteRow', { viewId, rowId: table.id('B') })).toEqual([
    'ViewRows @grid -B',
    'ViewRows @board -B',
    'GroupRow @To do -B',
  ]);
  // The change is asked for in the grid, yet the board's group hears of it too, since its card
  // shows the row.
  expect(await table.told('UpdateRowMeta', { viewId: 'grid', id: table.id('C'), iconUrl: 'x' })).toEqual([
    'ViewRows @grid ~C(meta)',
    'ViewRows @board ~C(meta)',
    'RowMeta @C',
    'GroupRow @To do ~C',
  ]);
  expect(await table.groups('board')).toEqual(['Ungrouped', 'To do A A C', 'In progress', 'Done new']);
});

describe('moving a card', () => {
  it('takes the place of another in the same group', async () => {
    await choose('C', 'To do');
    // A card that goes down takes the index of its target and ends up behind it: A B C becomes B C
    // A.
    expect(await move('A', 'To do', 'To do', 'C')).toEqual([
      'DidReorderSingleRow @board A 0→2',
      'GroupRow @To do -A +A#2',
    ]);
    expect(await move('B', 'To do', 'To do')).toEqual([
      'DidReorderSingleRow @board B 0→2',
      'GroupRow @To do -B +B#2',
    ]);
    expect(await table.groups('board')).toContain('To do C A B');
    // Only the board was told of the new places, and the order read here is still the old one.
    expect(await table.rows()).toBe('A B C');
  });

  it('goes before a card of another group, or behind its last one', async () => {
    // One request changes both the choice and the place. The new place is told between the list of
    // rows and the cell, which is where `postCells` calls `postOrder`.
    expect(await move('C', 'Ungrouped', 'To do', 'A')).toEqual([
      'ViewRows @grid ~C(Status)',
      'ViewRows @board ~C(Status)',
      'DidReorderSingleRow @board C 2→0',
      'Cell @C:Status',
      'GroupRow @Status -C',
      'GroupRow @To do +C#0',
    ]);
    await move('A', 'To do', 'Done');
    await move('C', 'To do', 'Done');
    expect(await table.groups('board')).toEqual(['Ungrouped', 'To do B', 'In progress', 'Done A C']);
    await move('C', 'Done', 'Ungrouped');
    // Moving a card to the ungrouped ones takes away its choice.
    expect(await table.shown('C', 'Status')).toBe('');
  });

  it('swaps one choice of several', async () => {
    await table.core.send('UpdateFieldType', {
      viewId,
      fieldId: table.id('Status'),
      fieldType: FieldType.MultiSelect,
    });
    // A now has two choices and so stands in two groups at once.
    await choose('A', 'Done');
    expect(await table.groups('board')).toEqual(['Ungrouped C', 'To do A B', 'In progress', 'Done A']);
    // Only the group that the card leaves and the one it enters are told. Done, which it also
    // stands in, hears nothing.
    expect((await move('A', 'To do', 'In progress')).slice(-2)).toEqual([
      'GroupRow @To do -A',
      'GroupRow @In progress +A#0',
    ]);
    expect(await table.shown('A', 'Status')).toBe('Done, In progress');
    // The card comes from Done, but its choice of In progress goes too, as a row with any choice
    // left would not be ungrouped.
    await move('A', 'Done', 'Ungrouped');
    expect(await table.groups('board')).toEqual(['Ungrouped C A', 'To do B', 'In progress', 'Done']);
  });
});

it('makes, renames, hides, moves and deletes groups', async () => {
  // A new group is a new option, so the field is told first. Index 4 counts the ungrouped rows as
  // group 0.
  expect(await table.told('CreateGroup', { viewId, name: 'Later' })).toEqual([
    ...field,
    'NumOfGroups @board +Later[]#4',
  ]);
  const name = 'Now';
  expect(await table.told('UpdateGroup', { viewId, groupId: table.id('To do'), name })).toEqual([
    ...field,
    'NumOfGroups @board ~Now[A B]',
  ]);
  // The name it already has is not refused as a duplicate and is told in four lines. A request
  // with neither name nor visibility tells nothing.
  expect(await table.told('UpdateGroup', { viewId, groupId: table.id('Now'), name })).toHaveLength(4);
  expect(await table.told('UpdateGroup', { viewId, groupId: table.id('Now') })).toEqual([]);
  // Hiding changes the board and not the option, so the lines of the field are missing.
  expect(await table.told('UpdateGroup', { viewId, groupId: table.id('Now'), visible: false })).toEqual([
    'NumOfGroups @board ~(Now[A B])',
  ]);
  // Like a card, a group that goes down ends up behind its target. Nothing is told of this, so the
  // order is read back.
  const moved = { viewId, fromGroupId: table.id('Now'), toGroupId: table.id('Done') };
  expect(await table.told('MoveGroup', moved)).toEqual([]);
  expect(await table.groups('board')).toEqual(['Ungrouped C', 'In progress', 'Done', '(Now) A B', 'Later']);
  // The rows lose their choice with the option and come before C, as in the order of the rows. The
  // deleted group gets no line about lost rows, since it goes with them.
  expect(await table.told('DeleteGroup', { viewId, groupId: table.id('Now') })).toEqual([
    ...field,
    'NumOfGroups @board -Now',
    'GroupRow @Status +A#0 +B#1',
  ]);
  expect(await table.groups('board')).toEqual(['Ungrouped A B C', 'In progress', 'Done', 'Later']);
});

it('follows the options of its field', async () => {
  const fieldId = table.id('Status');
  const { data } = await table.core.send('GetCell', { viewId, fieldId, rowId: table.id('A') });
  const options = ['To do', 'Done'].map((name) => ({ id: table.id(name), name: `${name}!` }));
  // Sends the whole list of options, so an option left out is deleted.
  const replace = (all: typeof options) =>
    table.told('UpdateFieldTypeOption', {
      viewId,
      fieldId,
      typeOptionData: writeTypeOption(FieldType.SingleSelect, { options: all }),
    });
  expect(await replace(options.slice(1))).toEqual([
    ...field,
    'NumOfGroups @board -To do -In progress ~Done![]',
    'GroupRow @Status +A#0 +B#1',
  ]);
  // The choices are still there when an option comes back.
  expect(await replace(options)).toEqual([
    ...field,
    'NumOfGroups @board +To do![A B]#2',
    'GroupRow @Status -A -B',
  ]);
  expect((await table.core.send('GetCell', { viewId, fieldId, rowId: table.id('A') })).data).not.toEqual(
    data,
  );

  // The option is made and chosen for C in one request. Late therefore arrives with its row
  // inside, and only the group that C leaves gets a `GroupRow` line.
  const items = [{ id: 'late', name: 'Late' }];
  expect(
    await table.told('InsertOrUpdateSelectOption', { viewId, fieldId, rowId: table.id('C'), items }),
  ).toEqual([
    ...field,
    'ViewRows @grid ~C(Status)',
    'ViewRows @board ~C(Status)',
    'Cell @C:Status',
    'NumOfGroups @board +Late[C]#3',
    'GroupRow @Status -C',
  ]);
});

it('fills the columns anew when many rows change their group', async () => {
  // With A and B, 202 rows change their group, more than the 200 that `watchBoards` tells of one
  // by one. The board gets its settings and groups anew instead.
  for (let i = 0; i < 200; i++) await table.core.send('CreateRow', { viewId, groupId: table.id('To do') });
  const told = await table.told('DeleteGroup', { viewId, groupId: table.id('To do') });
  expect(told.map((line) => line.slice(0, 60))).toEqual([
    ...field,
    'Settings @board',
    'DidGroupByField @board Ungrouped[A B C new new new new new n',
  ]);
});

it('speaks once for two boards with the same groups, and for itself where they differ', async () => {
  await table.addField('Tick', FieldType.Checkbox);
  await table.addView('twin', ViewLayoutPB.Board);
  // This board is not open, so it must not be told anything.
  await table.addView('closed', ViewLayoutPB.Board, { isOpen: false });
  // `board` and `twin` both show the groups of Status, but the ids are the same and `speakersOf`
  // lets one board tell them. Two speakers would add C twice.
  expect((await choose('C', 'Done')).filter((line) => line.includes('Group'))).toEqual([
    'GroupRow @Status -C',
    'GroupRow @Done +C#0',
  ]);
  // Visibility belongs to each board, so this goes to `twin` alone and Done stays visible on the
  // other.
  const hide = { viewId: 'twin', groupId: table.id('Done'), visible: false };
  expect(await table.told('UpdateGroup', hide)).toEqual(['NumOfGroups @twin ~(Done[C])']);
  expect(await table.groups('board')).toContain('Done C');
});

it('groups by a checkbox', async () => {
  const { core } = table;
  const tick = await table.addField('Tick', FieldType.Checkbox);
  // Without Status the board falls back on the checkbox. There an empty cell counts as No, so no
  // row is ungrouped.
  await core.send('DeleteField', { viewId, fieldId: table.id('Status') });
  expect(await table.groups('board')).toEqual(['Yes', 'No A B C']);
  const [yes, no] = [`${tick}:Yes`, `${tick}:No`];
  const row = { viewId, fromRowId: table.id('B'), fromGroupId: no, toGroupId: yes };
  expect((await table.told('MoveGroupRow', row)).slice(-2)).toEqual([
    'GroupRow @Tick:No -B',
    'GroupRow @Tick:Yes +B#0',
  ]);
  // Creating a row in the Yes group has to tick it, or it would stand under No.
  await core.send('CreateRow', { viewId, groupId: yes });
  expect(await table.groups('board')).toEqual(['Yes B new', 'No A C']);

  // Yes and No are not options of the field, so they can't be added to, deleted or renamed.
  for (const refused of [
    core.send('CreateGroup', { viewId, name: 'x' }),
    core.send('DeleteGroup', { viewId, groupId: yes }),
    core.send('UpdateGroup', { viewId, groupId: yes, name: 'x' }),
  ]) {
    expect(await core.codeOf(refused)).toBe(ErrorCode.InvalidParams);
  }
});

it('refuses what makes no sense', async () => {
  const { core } = table;
  const { RecordNotFound, InvalidParams, SelectOptionNameIsEmpty, RecordAlreadyExists } = ErrorCode;
  // A known group that does not allow the change gives `InvalidParams`, an unknown id
  // `RecordNotFound`. The ungrouped rows are such a known group: they can be neither hidden nor
  // deleted.
  const cases: [ErrorCode, Promise<unknown>][] = [
    [SelectOptionNameIsEmpty, core.send('CreateGroup', { viewId, name: '' })],
    [RecordAlreadyExists, core.send('CreateGroup', { viewId, name: 'Done' })],
    [RecordAlreadyExists, core.send('UpdateGroup', { viewId, groupId: table.id('Done'), name: 'To do' })],
    [SelectOptionNameIsEmpty, core.send('UpdateGroup', { viewId, groupId: table.id('Done'), name: '' })],
    [InvalidParams, core.send('UpdateGroup', { viewId, groupId: table.id('Status'), visible: false })],
    [InvalidParams, core.send('DeleteGroup', { viewId, groupId: table.id('Status') })],
    [InvalidParams, core.send('CreateGroup', { viewId: 'grid', name: 'x' })],
    [RecordNotFound, core.send('DeleteGroup', { viewId, groupId: 'x' })],
    [RecordNotFound, core.send('CreateRow', { viewId, groupId: 'x' })],
  ];
  for (const [code, answer] of cases) expect(await core.codeOf(answer)).toBe(code);
  // The refused requests must have left nothing half done.
  expect(await table.groups('board')).toEqual(['Ungrouped C', 'To do A B', 'In progress', 'Done']);
});

it('keeps its groups while the view has another layout', async () => {
  const { core } = table;
  await core.send('UpdateGroup', { viewId, groupId: table.id('Done'), visible: false });
  changeLayout(table.context, viewId, ViewLayoutPB.Grid);
  await core.send('CreateSelectOption', { viewId, fieldId: table.id('Status'), optionName: 'x' });
  changeLayout(table.context, viewId, ViewLayoutPB.Board);
  // Done is still hidden after the time as a grid, and the option asked for meanwhile has not
  // become a group.
  expect(await table.groups('board')).toEqual(['Ungrouped C', 'To do A B', 'In progress', '(Done)']);
});

it('is as before when its field gets its old type again', async () => {
  const { core } = table;
  const fieldId = table.id('Status');
  // Opens the board after each change, as a screen would. `told` is taken before that and holds
  // only what the change itself caused.
  const turnInto = async (fieldType: FieldType) => {
    const told = await table.told('UpdateFieldType', { viewId, fieldId, fieldType });
    await core.send('GetDatabase', { value: viewId });
    return told;
  };
  await core.send('UpdateGroup', { viewId, groupId: table.id('Done'), visible: false });
  // Done goes up and so lands before To do. With the hidden state this gives a board that differs
  // from the default, so that a reset would be noticed.
  await core.send('MoveGroup', { viewId, fromGroupId: table.id('Done'), toGroupId: table.id('To do') });
  const [before, fields] = [await table.groups('board'), await table.fields()];
  expect(before).toEqual(['Ungrouped C', '(Done)', 'To do A B', 'In progress']);
  for (const type of [FieldType.Checkbox, FieldType.Number, FieldType.MultiSelect]) {
    await turnInto(type);
    const told = await turnInto(FieldType.SingleSelect);
    expect(told.at(-1)).toMatch(/^DidGroupByField @board Ungrouped/);
    expect(await table.groups('board')).toEqual(before);
    // A number can't group. Comparing the fields shows that no substitute stays behind once Status
    // has its type back.
    expect(await table.fields()).toBe(fields);
  }

  // Also by way of two other types, and with another one that can group.
  for (const types of [
    [FieldType.Checkbox, FieldType.Number, FieldType.SingleSelect],
    [FieldType.Number, FieldType.MultiSelect],
  ]) {
    for (const type of types) await turnInto(type);
    expect([await table.groups('board'), await table.fields()]).toEqual([before, fields]);
  }
  await turnInto(FieldType.SingleSelect);

  // The field that took its place stays when somebody has used it.
  await turnInto(FieldType.Number);
  await choose('A', 'Done');
  await turnInto(FieldType.SingleSelect);
  expect(await table.groups('board')).toEqual(before);
  // The substitute that was used remains as a second Status behind the other fields, while the
  // board groups by the first one again.
  expect(await table.fields()).toBe(`${fields} Status`);
});
