/*
 * Tests the field requests through the core, as a screen would send them, against a table with the
 * fields Name, Status and Date. Most tests compare the notifications of a request, written as
 * short lines, with the state read back afterwards. A second grid view shows what reaches all
 * views and what stays in one. In the short lines + is an insertion with its index, - a deletion
 * and ~ a change.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { readTypeOption, writeTypeOption } from '~/bridge/protocol/type_options.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { FieldType, FieldVisibilityPB, OrderObjectPositionTypePB as Place } from '~proto/field_pb.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { NumberFormatPB, SelectOptionColorPB } from '~proto/type_option_pb.ts';
import { TestTable } from '../testing/test_table.ts';

let table: TestTable;
const viewId = 'grid';

// Each test gets its own table, so changes don't reach the next one. The second view has the same
// three fields.
beforeEach(async () => {
  table = await TestTable.open();
  await table.addView('other', ViewLayoutPB.Grid);
});

it('reads the fields of a view, the primary one first', async () => {
  const { core } = table;
  expect(await table.fields()).toBe('Name Status Date');
  const primary = await core.send('GetPrimaryField', { value: viewId });
  expect(primary).toMatchObject({ name: 'Name', isPrimary: true, visibility: true, width: 150 });
  // Asked for against the view's order, to show that the answer follows the request.
  const fieldIds = { items: [{ fieldId: table.id('Date') }, { fieldId: table.id('Name') }] };
  const { items } = await core.send('GetFields', { viewId, fieldIds });
  expect(items.map(({ name }) => name)).toEqual(['Date', 'Name']);
  // An unknown id is refused and not just left out.
  const unknown = core.send('GetFields', { viewId, fieldIds: { items: [{ fieldId: 'x' }] } });
  expect(await core.codeOf(unknown)).toBe(ErrorCode.RecordNotFound);
});

// Each case has a title, the position asked for, the order expected in the grid and the index
// expected in the notification. Two of them ask for a place at or before the primary field and get
// index 1.
it.each<[string, { position: Place; object?: string } | undefined, string, number]>([
  ['at the end', undefined, 'Name Status Date Number', 3],
  ['behind the primary field at the start', { position: Place.Start }, 'Name Number Status Date', 1],
  ['before another', { position: Place.Before, object: 'Date' }, 'Name Status Number Date', 2],
  [
    'never before the primary field',
    { position: Place.Before, object: 'Name' },
    'Name Number Status Date',
    1,
  ],
  ['after another', { position: Place.After, object: 'Status' }, 'Name Status Number Date', 2],
])('puts a new field %s', async (_, place, order, index) => {
  // Names become ids only here, because the table doesn't exist yet when the cases are listed.
  const fieldPosition = place && {
    position: place.position,
    objectId: place.object && table.id(place.object),
  };
  // The position counts for the grid alone. The other view gets the field at its end, index 3.
  expect(await table.told('CreateField', { viewId, fieldType: FieldType.Number, fieldPosition })).toEqual([
    `Fields @grid +Number#${index}`,
    'Fields @other +Number#3',
  ]);
  expect(await table.fields()).toBe(order);
  const { items } = await table.core.send('GetAllFieldSettings', { value: viewId });
  // Three fields from the start and the new one, each with the default settings.
  expect(items).toHaveLength(4);
  expect(
    items.every(({ visibility, width }) => visibility === FieldVisibilityPB.AlwaysShown && width === 150),
  ).toBe(true);
});

it('moves a field to the place of another, in one view', async () => {
  // Gives the notifications and the resulting order in one list, so each move is checked for both.
  const move = async (from: string, to: string) => {
    const ids = { fromFieldId: table.id(from), toFieldId: table.id(to) };
    const told = await table.told('MoveField', { viewId, ...ids });
    return [...told, await table.fields()];
  };
  // With a fourth field there is room to move both ways.
  await table.addField('Last', FieldType.URL);
  // Moving down lands behind the target: without Status the others are Name, Date and Last, and
  // index 3 is their end.
  expect(await move('Status', 'Last')).toEqual(['Fields @grid -Status +Status#3', 'Name Date Last Status']);
  // Moving up lands before the target, which stood at 1.
  expect(await move('Status', 'Date')).toEqual(['Fields @grid -Status +Status#1', 'Name Status Date Last']);
  // The primary field as a target gives index 0, which is raised to 1.
  expect(await move('Date', 'Name')).toEqual(['Fields @grid -Date +Date#1', 'Name Date Status Last']);
  // None of the three moves has touched the order of the other view.
  expect(await table.fields('other')).toBe('Name Status Date Last');
});

it('renames, copies, hides and deletes fields', async () => {
  const fieldId = table.id('Status');
  // An empty name is allowed, so the lines end where the name would stand.
  expect(await table.told('UpdateField', { viewId, fieldId, name: '' })).toEqual([
    'Fields @grid ~',
    'Fields @other ~',
    'Field @',
  ]);
  // The notifications expected below contain the name, so it is given back first.
  await table.core.send('UpdateField', { viewId, fieldId, name: 'Status' });

  const hidden = { viewId, fieldId, visibility: FieldVisibilityPB.AlwaysHidden };
  // Only the view whose setting changed is told, and the width stays at 150.
  expect(await table.told('UpdateFieldSettings', hidden)).toEqual([
    'FieldSettings @grid ~Status AlwaysHidden 150',
  ]);
  const shownIn = async (view: string) =>
    (await table.core.send('GetFields', { viewId: view })).items.map(({ visibility }) => visibility);
  // GetFields answers with a boolean, false only for the hidden field in the grid.
  expect([await shownIn('grid'), await shownIn('other')]).toEqual([
    [true, false, true],
    [true, true, true],
  ]);

  // Unlike hiding, deleting reaches both views.
  expect(await table.told('DeleteField', { viewId, fieldId })).toEqual([
    'Fields @grid -Status',
    'Fields @other -Status',
  ]);
  expect(await table.fields()).toBe('Name Date');
});

it('copies a field with its cells and gives its options new ids', async () => {
  const cellIdentifier = { viewId, fieldId: table.id('Status'), rowId: table.id('B') };
  // Row B gets a value before the copy is made, so that there is a cell to copy.
  await table.core.send('UpdateSelectOptionCell', { cellIdentifier, insertOptionIds: [table.id('Done')] });
  const done = table.id('Done');
  // The copy stands right behind its original in both views, from index 1 to 2.
  expect(await table.told('DuplicateField', { viewId, fieldId: table.id('Status') })).toEqual([
    'Fields @grid +Status#2',
    'Fields @other +Status#2',
  ]);
  expect(await table.shown('B', 'Status')).toBe('Done');
  // Looking up the option by its name now gives another id than before, so the copy doesn't share
  // its options with the original.
  expect(table.id('Done')).not.toBe(done);

  // The copy of the primary field keeps the name but isn't primary, and it comes second.
  await table.core.send('DuplicateField', { viewId, fieldId: table.id('Name') });
  const { items } = await table.core.send('GetFields', { viewId });
  expect(items.map(({ name, isPrimary }) => `${name} ${isPrimary}`).slice(0, 2)).toEqual([
    'Name true',
    'Name false',
  ]);
});

describe('type options', () => {
  const optionOf = async (name: string) => {
    const { items } = await table.core.send('GetFields', { viewId });
    return items.find((field) => field.name === name)!;
  };

  it('replaces the whole option', async () => {
    const fieldId = await table.addField('Price', FieldType.Number);
    await table.type('A', 'Price', '1234.5');
    // The symbol is sent along to show that a member besides the format survives as well.
    const typeOptionData = writeTypeOption(FieldType.Number, { format: NumberFormatPB.EUR, symbol: 'kept' });
    expect(await table.told('UpdateFieldTypeOption', { viewId, fieldId, typeOptionData })).toEqual([
      'Fields @grid ~Price',
      'Fields @other ~Price',
      'Field @Price',
    ]);
    // Compares the bytes, so any member lost on the way would show.
    expect((await optionOf('Price')).typeOptionData).toEqual(typeOptionData);
    // The cell was typed before the format changed. Its content 1234.5 is only shown in another
    // way.
    expect(await table.shown('A', 'Price')).toBe('€1,234.50');
  });

  it('leaves out new options without a name, and lets known ones keep theirs', async () => {
    const fieldId = table.id('Status');
    // A known option without a name, a new one without a name and a new one with a name. The first
    // keeps "Done" but takes the blue colour, the second is dropped and the third is added.
    const options = [
      { id: table.id('Done'), name: '', color: SelectOptionColorPB.Blue },
      { id: 'new', name: '' },
      { id: 'later', name: 'Later' },
    ];
    const typeOptionData = writeTypeOption(FieldType.SingleSelect, { options });
    await table.core.send('UpdateFieldTypeOption', { viewId, fieldId, typeOptionData });
    const option = readTypeOption(await optionOf('Status'), FieldType.SingleSelect)!;
    // To do and In progress are gone, since the list that was sent replaces the former one.
    expect(option.options.map(({ name, color }) => [name, color])).toEqual([
      ['Done', SelectOptionColorPB.Blue],
      ['Later', SelectOptionColorPB.Purple],
    ]);
  });

  it('gives no option the name of another, but leaves those that are alike', async () => {
    const { core } = table;
    const ids = { viewId, fieldId: table.id('Status') };
    // This request lets a second option be called Done, which gives the field two that are alike.
    await core.send('InsertOrUpdateSelectOption', { ...ids, items: [{ id: 'alike', name: 'Done' }] });
    const { options } = readTypeOption(await optionOf('Status'), FieldType.SingleSelect)!;
    // Sends the whole list with one option added, or replaced if its id is known. The changed one
    // goes to the end.
    const change = (changed: { id: string; name: string }) => {
      const others = options.filter(({ id }) => id !== changed.id);
      const typeOptionData = writeTypeOption(FieldType.SingleSelect, { options: [...others, changed] });
      return core.send('UpdateFieldTypeOption', { ...ids, typeOptionData });
    };
    // Neither a new option nor a renamed one may take a name that another has.
    for (const id of ['new', table.id('To do')]) {
      expect(await core.codeOf(change({ id, name: 'Done' }))).toBe(ErrorCode.RecordAlreadyExists);
    }
    // The two options called Done are in this list too, and pass because neither is new or
    // renamed.
    await change({ id: 'new', name: 'Later' });
    const { options: changed } = readTypeOption(await optionOf('Status'), FieldType.SingleSelect)!;
    expect(changed.map(({ name }) => name)).toEqual(['To do', 'In progress', 'Done', 'Done', 'Later']);
  });

  it('knows better which times a field shows than the screen', async () => {
    // The option names the other kind of time on purpose. The type of the field wins over it.
    const typeOptionData = writeTypeOption(FieldType.CreatedTime, { fieldType: FieldType.LastEditedTime });
    await table.core.send('CreateField', { viewId, fieldType: FieldType.CreatedTime, typeOptionData });
    expect(readTypeOption(await optionOf('Created'), FieldType.CreatedTime)).toMatchObject({
      fieldType: FieldType.CreatedTime,
      includeTime: false,
    });
  });
});

it('refuses what makes no sense, and changes nothing', async () => {
  const { core } = table;
  const name = table.id('Name');
  const status = table.id('Status');
  const { RecordNotFound, FieldInvalidOperation, InvalidParams, NotSupportYet, ProtobufSerde } = ErrorCode;
  // Compared at the end with the same request, to show that no refused request left a trace.
  const before = await core.send('GetFields', { viewId });
  // The requests are sent while this list is built, so no case may rely on the outcome of another.
  // The name sent together with a width shows that a request is refused as a whole, even if part
  // of it could be done.
  const cases: [ErrorCode, Promise<unknown>][] = [
    [FieldInvalidOperation, core.send('DeleteField', { viewId, fieldId: name })],
    [
      FieldInvalidOperation,
      core.send('UpdateFieldType', { viewId, fieldId: name, fieldType: FieldType.URL }),
    ],
    [FieldInvalidOperation, core.send('MoveField', { viewId, fromFieldId: name, toFieldId: status })],
    [
      FieldInvalidOperation,
      core.send('UpdateFieldSettings', { viewId, fieldId: name, visibility: FieldVisibilityPB.AlwaysHidden }),
    ],
    [InvalidParams, core.send('UpdateFieldSettings', { viewId, fieldId: status, width: -1 })],
    [InvalidParams, core.send('UpdateField', { viewId, fieldId: status, name: 'x'.repeat(10_000_000) })],
    [InvalidParams, core.send('UpdateFieldType', { viewId, fieldId: status, fieldType: 77 as FieldType })],
    [NotSupportYet, core.send('UpdateField', { viewId, fieldId: status, name: 'x', width: 3 })],
    [
      ProtobufSerde,
      core.send('UpdateFieldTypeOption', { viewId, fieldId: status, typeOptionData: new Uint8Array([255]) }),
    ],
    [RecordNotFound, core.send('DeleteField', { viewId, fieldId: '' })],
    [RecordNotFound, core.send('CreateField', { viewId: 'nothing' })],
    [RecordNotFound, core.send('CreateField', { viewId, fieldPosition: { position: Place.After } })],
  ];
  for (const [code, answer] of cases) expect(await core.codeOf(answer)).toBe(code);
  // Had the refused creation with an unknown neighbour added its field before the check, it would
  // show here.
  expect(await core.send('GetFields', { viewId })).toEqual(before);
  // A refused request posts nothing either.
  expect(core.takeNotifications()).toEqual([]);
});
