/*
 * Drives a whole test core by requests and checks which field arranges a board and a calendar
 * while fields are deleted, added or given other types. `start` builds one database with three
 * views and returns helpers that send further requests to that core. Fields are read through the
 * grid, and `open` sends the request that may make a missing field, so a test decides when this
 * happens. The last test tries random series of type changes and compares the end with the
 * beginning.
 */
import { expect, it } from 'vitest';
import { fc } from '~/base/testing/chance.ts';
import { FieldType } from '~proto/field_pb.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { TestCore } from '../../testing/test_core.ts';

/** A grid in the page tree with a board and a calendar below it, all three never opened. */
async function start() {
  const core = await TestCore.withGuest();
  const { id: parentViewId } = await core.send('ReadCurrentWorkspace');
  const { id: grid } = await core.send('CreateView', { parentViewId, layout: ViewLayoutPB.Grid });
  const { value: database_id } = await core.send('GetDatabaseId', { value: grid });
  // The `database_id` in `meta` ties the new view to the grid's database. So a field deleted
  // through the grid is gone for the board and the calendar too.
  const addView = async (layout: ViewLayoutPB) =>
    (await core.send('CreateView', { parentViewId: grid, layout, meta: { database_id } })).id;
  const board = await addView(ViewLayoutPB.Board);
  const calendar = await addView(ViewLayoutPB.Calendar);
  // Asks by way of the grid: GetFields opens neither the board nor the calendar, so looking at the
  // fields can't bring a missing one back.
  const fields = async () => (await core.send('GetFields', { viewId: grid })).items;
  const names = async () => (await fields()).map(({ name }) => name).join(' ');
  const idOf = async (name: string) => (await fields()).find((field) => field.name === name)!.id;
  const deleteField = async (name: string) =>
    core.send('DeleteField', { viewId: grid, fieldId: await idOf(name) });
  const groups = async () =>
    (await core.send('GetGroups', { value: board })).items.map(({ groupName }) => groupName);
  const open = (value: string) => core.send('GetDatabase', { value });
  return { core, grid, board, calendar, names, idOf, deleteField, groups, open };
}

it('makes a field for a board or calendar only when somebody opens it', async () => {
  const { board, calendar, names, deleteField, groups, open } = await start();
  await deleteField('Status');
  await deleteField('Date');
  // Both views have lost their field, and nothing has replaced it: completeLayouts picks among
  // existing fields but makes none.
  expect(await names()).toBe('Name');
  await open(board);
  expect([await names(), await groups()]).toEqual([
    'Name Status',
    ['Ungrouped', 'To do', 'In progress', 'Done'],
  ]);
  // No date field is left, so this makes Date. The board opened after it still has its Status, and
  // a second one in the list below would show that opening isn't repeatable.
  await open(calendar);
  await open(board);
  expect(await names()).toBe('Name Status Date');
});

it('leaves a board in the trash alone until it is back', async () => {
  const { core, grid, board, names, deleteField, groups, open } = await start();
  await open(board);
  await core.send('DeleteView', { items: [board] });
  await deleteField('Status');
  // Its page may still be open.
  await open(board);
  // addMissingField leaves early for a view in the trash, so there is neither a new Status nor a
  // group.
  expect([await names(), await groups()]).toEqual(['Name Date', []]);

  // The first field since may have got the key of the deleted one.
  await core.send('CreateField', { viewId: grid, fieldType: FieldType.RichText, fieldName: 'Text' });
  // A checkbox can group a board, a text can't. So the board has to pass over Text and take Tick
  // once it is back.
  await core.send('CreateField', { viewId: grid, fieldType: FieldType.Checkbox, fieldName: 'Tick' });
  // Empties the list, so that the regrouping looked for below comes from the restoring.
  core.takeNotifications();
  await core.send('RestoreTrashItem', { id: board });
  // These are the groups of Tick. As an existing field fits, no Status is made, which the names
  // below confirm.
  expect(await groups()).toEqual(['Yes', 'No']);
  expect(core.takeNotificationNames()).toContain(`DidGroupByField @${board}`);
  expect(await names()).toBe('Name Date Text Tick');
});

it('names the boards and calendars that a field arranges, but for those in the trash', async () => {
  const { core, grid, board, calendar, idOf } = await start();
  const arrangedBy = async (name: string) =>
    (await core.send('GetArrangedViews', { viewId: grid, fieldId: await idOf(name) })).items;
  expect([await arrangedBy('Name'), await arrangedBy('Status'), await arrangedBy('Date')]).toEqual([
    [],
    [board],
    [calendar],
  ]);
  await core.send('DeleteView', { items: [board] });
  expect(await arrangedBy('Status')).toEqual([]);
});

it('are arranged as before once all fields have their old types again, whichever changed and came back first', async () => {
  const { core, grid, board, calendar, names, idOf, open } = await start();
  // With these, a board or calendar whose field becomes a text can move on to another fitting
  // field, and needs a new one only when these have changed as well.
  const further = {
    Supplier: FieldType.SingleSelect,
    Paid: FieldType.Checkbox,
    Delivery: FieldType.DateTime,
  };
  for (const [fieldName, fieldType] of Object.entries(further))
    await core.send('CreateField', { viewId: grid, fieldName, fieldType });
  const types = { Status: FieldType.SingleSelect, Date: FieldType.DateTime, ...further };
  // The ids are taken before any type changes. The order is that of `types`, so `fields[1]` is
  // Date.
  const fields = await Promise.all(
    Object.entries(types).map(async ([name, fieldType]) => ({ fieldId: await idOf(name), fieldType })),
  );
  const { items: groups } = await core.send('GetGroups', { value: board });
  // Hiding a group makes the board differ from one grouped afresh. The comparison at the end thus
  // fails if Status comes back without its remembered groups.
  await core.send('UpdateGroup', { viewId: board, groupId: groups[2]!.groupId, visible: false });
  const arranged = async () => ({
    fields: await names(),
    groups: (await core.send('GetGroups', { value: board })).items,
    byDate: await core.send('GetArrangedViews', { viewId: grid, fieldId: fields[1]!.fieldId }),
  });
  const before = await arranged();
  expect(before.byDate.items).toEqual([calendar]);

  const turnInto = (fieldId: string, fieldType: FieldType) =>
    core.send('UpdateFieldType', { viewId: grid, fieldId, fieldType });
  const change = fc.record({ field: fc.constantFrom(...fields), isBack: fc.boolean(), opens: fc.boolean() });
  // As the subarray must be as long as `fields`, `back` holds all five fields in a random order.
  await fc.assert(
    fc.asyncProperty(
      fc.array(change, { maxLength: 12 }),
      fc.shuffledSubarray(fields, { minLength: fields.length }),
      async (changes, back) => {
        for (const { field, isBack, opens } of changes) {
          await turnInto(field.fieldId, isBack ? field.fieldType : FieldType.RichText);
          if (opens) for (const view of [board, calendar]) await open(view);
        }
        // Each field gets its first type again, even if it has it already. All runs share one
        // core, so this also brings the next run back to the state in `before`.
        for (const { fieldId, fieldType } of back) await turnInto(fieldId, fieldType);
        expect(await arranged()).toEqual(before);
      },
    ),
    { numRuns: 50 },
  );
});
