/*
 * Tests what a deleted row gets back when it is restored, and when that is no longer possible. The
 * first group works in one small table with the rows A, B and C, and follows places, times and
 * cells through changes made while a row was gone. The second group follows the row's own page
 * with all that lies below it, through the trash, a restart and a full device. The last test fills
 * the core's memory with deleted rows.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { BlockActionTypePB } from '~proto/document_pb.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { FieldType, OrderObjectPositionTypePB } from '~proto/field_pb.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { Device } from '../../testing/device.ts';
import { TestCore } from '../../testing/test_core.ts';
import { TestTable } from '../testing/test_table.ts';

const viewId = 'grid';
const { RecordNotFound } = ErrorCode;

describe('in its table, a row that comes back', () => {
  let table: TestTable;
  beforeEach(async () => {
    table = await TestTable.open();
  });
  const remove = (name: string) => table.core.send('DeleteRow', { viewId, rowId: table.id(name) });
  const restore = (rowId: string) => table.core.send('RestoreRow', { viewId, rowId });

  it('has its old place, in whatever order they come', async () => {
    const { core } = table;
    // So many go between A and B that all rows get other places on the way.
    const rowPosition = { position: OrderObjectPositionTypePB.After, objectId: table.id('A') };
    await remove('C');
    for (let i = 0; i < 100; i++) await core.send('CreateRow', { viewId, rowPosition });
    await restore(table.id('C'));
    const order = async () => (await core.send('GetDatabase', { value: viewId })).rows.map(({ id }) => id);
    // These are 103 rows: A, the hundred new ones, B and C.
    const before = await order();
    expect(before.slice(-2)).toEqual([table.id('B'), table.id('C')]);
    // Two of every three rows go, 68 in all, among them B at index 101. C at index 102 stays.
    for (const rowId of before.filter((_, index) => index % 3 > 0)) {
      await core.send('DeleteRow', { viewId, rowId });
    }
    const left = await order();
    // These rows crowd the gap behind A once more and are deleted for good, so the old places must
    // hold although others have been given in between.
    for (let i = 0; i < 50; i++) await core.send('CreateRow', { viewId, rowPosition });
    const since = (await order()).filter((id) => !left.includes(id));
    for (const rowId of since) await core.send('DeleteRow', { viewId, rowId });
    const deleted = before.filter((id) => !left.includes(id));
    // Every second deleted row comes back first, from the last to the first, and then the rest.
    // Rows thus return both before and after neighbours that are still missing.
    for (const half of [0, 1]) {
      for (const id of deleted.filter((_, index) => index % 2 === half).reverse()) await restore(id);
    }
    expect(await order()).toEqual(before);
  });

  it('stands before the row that has taken its place, and last in a view that is new', async () => {
    await remove('C');
    await table.core.send('CreateRow', { viewId });
    await remove('A');
    await table.addView('later', ViewLayoutPB.Grid);
    for (const row of ['A', 'C']) await restore(table.id(row));
    // In the grid C comes before the new row, which was added at the end while C was gone. The
    // later view never had A or C, so they follow in the order of their return.
    expect([await table.rows(), await table.rows('later')]).toEqual(['A B C new', 'B new A C']);
  });

  it.each(['A', 'B'])(
    'has its old place beside a row that was moved away and back, when it is %s',
    async (name) => {
      const other = name === 'A' ? 'B' : 'A';
      await remove(name);
      const move = (from: string, to: string) =>
        table.core.send('MoveRow', { viewId, fromRowId: table.id(from), toRowId: table.id(to) });
      // Moving the row to C puts it behind C, and moving it there again puts it before C. After
      // each round the order is that of the deletion again, though the row has been moved since.
      for (let times = 0; times < 2; times++) {
        await move(other, 'C');
        expect(await table.rows()).toBe(`C ${other}`);
        await move(other, 'C');
      }
      await restore(table.id(name));
      expect(await table.rows()).toBe('A B C');
    },
  );

  it('has its times, and what its cells held under former types', async () => {
    const { core } = table;
    const fieldId = await table.addField('Sum', FieldType.RichText);
    const become = (fieldType: FieldType) => core.send('UpdateFieldType', { viewId, fieldId, fieldType });
    await table.addField('Created', FieldType.CreatedTime);
    const created = await table.shown('B', 'Created');
    await table.type('B', 'Sum', '250 or so');
    // Only the date is faked, so timers that the core may wait for still run. In the year 2087 a
    // row that got a new creation time would show it at once.
    vi.useFakeTimers({ toFake: ['Date'], now: new Date('2087-05-04T12:00') });
    try {
      await remove('B');
      await become(FieldType.Number);
      await restore(table.id('B'));
      // The column holds numbers by now, and the cell shows nothing for this text.
      expect([await table.shown('B', 'Created'), await table.shown('B', 'Sum')]).toEqual([created, '']);
      // Goes through a second deletion under the new type, to see that the text of the former type
      // is taken along again.
      await remove('B');
      await restore(table.id('B'));
      await become(FieldType.RichText);
      expect(await table.shown('B', 'Sum')).toBe('250 or so');
      await remove('B');
      const times = { viewId, fieldId: table.id('Created') };
      // The column of times becomes text while B is away, so B has to bring its time back as the
      // text that the others got.
      await core.send('UpdateFieldType', { ...times, fieldType: FieldType.RichText });
      await restore(table.id('B'));
      expect(await table.shown('B', 'Created')).toBe(created);
    } finally {
      vi.useRealTimers();
    }
  });

  it('has its text among the options of a column that is there to choose from by now', async () => {
    const { core } = table;
    const fieldId = await table.addField('Place', FieldType.RichText);
    await table.type('A', 'Place', 'Tent');
    await table.type('B', 'Place', 'Hall');
    await remove('B');
    await core.send('UpdateFieldType', { viewId, fieldId, fieldType: FieldType.SingleSelect });
    await table.addView('board', ViewLayoutPB.Board);
    // Without Status the board groups by Place, the column that can be chosen from now.
    await core.send('DeleteField', { viewId, fieldId: table.id('Status') });
    expect(await table.groups('board')).toEqual(['Ungrouped C', 'Tent A']);
    // The changed field is told before the row that uses its new option, and the new group comes
    // last. B returns to index 1 in the grid, but to the end of the board, which was made after
    // the deletion.
    expect(await table.told('RestoreRow', { viewId, rowId: table.id('B') })).toEqual([
      'Fields @grid ~Place',
      'Fields @board ~Place',
      'Field @Place',
      'ViewRows @grid +B#1',
      'ViewRows @board +B#2',
      'NumOfGroups @board +Hall[B]#2',
    ]);
    expect(await table.groups('board')).toEqual(['Ungrouped C', 'Tent A', 'Hall B']);
  });

  it('is read as the others in a column that holds days by now', async () => {
    const { core } = table;
    const fieldId = await table.addField('Day', FieldType.RichText);
    // 13 can't be a month, so this column has the day first. B's text could be read either way by
    // itself and must follow the column: the 3rd of April, not the 4th of March.
    await table.type('A', 'Day', '13/4/2027');
    await table.type('B', 'Day', '3/4/2027');
    await remove('B');
    await core.send('UpdateFieldType', { viewId, fieldId, fieldType: FieldType.DateTime });
    await restore(table.id('B'));
    expect(await table.shown('B', 'Day')).toBe('Apr 3, 2027');
  });
});

describe('the notes of a deleted row', () => {
  let core: TestCore;
  let workspaceId: string;
  let ids: { viewId: string; rowId: string };
  let documentId: string;
  let below: string;

  // Builds a chain of pages: the row's notes, a page below, a table in it, the notes of that
  // table's first row, and a page below those. What happens to the outer row has to reach the
  // deepest page. A test can pass a core of its own, which then replaces the one from beforeEach.
  const begin = async (started = TestCore.start()) => {
    core = await started;
    await core.send('SignUp', { email: 'guest@nuvex.io', name: 'Me', password: 'secret' });
    workspaceId = (await core.send('ReadCurrentWorkspace')).id;
    const table = { parentViewId: workspaceId, name: 'Table', layout: ViewLayoutPB.Grid };
    const { id } = await core.send('CreateView', table);
    const row = (await core.send('GetDatabase', { value: id })).rows[0]!;
    ids = { viewId: id, rowId: row.id };
    ({ documentId } = row);
    await core.send('CreateOrphanView', { viewId: documentId, name: 'Notes' });
    below = (await core.send('CreateView', { parentViewId: documentId, name: 'Below' })).id;
    const inner = await core.send('CreateView', { ...table, parentViewId: below, name: 'Inner' });
    const [innerRow] = (await core.send('GetDatabase', { value: inner.id })).rows;
    await core.send('CreateOrphanView', { viewId: innerRow!.documentId, name: 'Inner notes' });
    const deepest = await core.send('CreateView', { parentViewId: innerRow!.documentId, name: 'Deepest' });
    // Puts the deepest page among the recent ones, so that a reference to it exists from outside
    // the chain.
    await core.send('UpdateRecentViews', { viewIds: [deepest.id], addInRecent: true });
  };
  beforeEach(() => begin());
  // Any failure to open the page counts as its absence.
  const isThere = () =>
    core.send('OpenDocument', { documentId }).then(
      () => true,
      () => false,
    );

  it('are in the trash, which neither shows nor touches them', async () => {
    await core.send('DeleteRow', ids);
    expect(await core.send('ListTrashItems')).toMatchObject({ items: [] });
    // The requests for all items succeed but pass over the notes, while those that name the page
    // are refused.
    await core.send('RecoverAllTrashItems');
    await core.send('PermanentlyDeleteAllTrashItem');
    for (const answer of [
      core.send('RestoreTrashItem', { id: documentId }),
      core.send('PermanentlyDeleteTrashItem', { items: [{ id: documentId }] }),
    ]) {
      await expect(answer).rejects.toThrow('This page belongs to the row of a table.');
    }
    await core.send('RestoreRow', ids);
    expect((await core.send('GetView', { value: documentId })).childViews).toMatchObject([{ id: below }]);
  });

  it('let go of a page below them that somebody restores', async () => {
    await core.send('DeleteRow', ids);
    await core.send('RestoreTrashItem', { id: below });
    // The restored page moves to the end of the workspace, as its parent is still deleted.
    expect((await core.send('ReadCurrentWorkspace')).views.at(-1)).toMatchObject({ id: below });
    await core.send('RestoreRow', ids);
    // The row comes back with its notes, but does not take back the page that has found another
    // place.
    expect(await core.send('GetView', { value: documentId })).toMatchObject({ childViews: [] });
  });

  it.each([
    ['the core was killed', async () => {}],
    ['somebody logs out', () => core.send('SignOut')],
  ])('are gone for good at the next start after %s', async (_, end) => {
    // Both endings are functions, so they use the core that beforeEach has just started.
    await core.send('DeleteRow', ids);
    await end();
    core = await core.reopen();
    await core.send('OpenAnonUser');
    // The pages may be deleted some time after the start, so the test asks until they are gone.
    await expect.poll(isThere).toBe(false);
    expect(await core.codeOf(core.send('RestoreRow', ids))).toBe(RecordNotFound);
    // Looks for the whole chain by name, since a page left without its parent would not be noticed
    // otherwise.
    const left = "SELECT name FROM views WHERE name IN ('Notes', 'Below', 'Inner', 'Inner notes', 'Deepest')";
    expect(core.core.store!.column(left)).toEqual([]);
  });

  it('go with their table', async () => {
    await core.send('DeleteRow', ids);
    await core.send('DeleteView', { items: [ids.viewId] });
    // The table itself is only in the trash so far, and its deleted row keeps its notes. Emptying
    // the trash then takes both.
    expect(await isThere()).toBe(true);
    await core.send('PermanentlyDeleteAllTrashItem');
    expect(await isThere()).toBe(false);
    expect(core.core.store!.column('SELECT view_id FROM trash_items')).toEqual([]);
  });

  it('make room on a full device', async () => {
    const device = new Device();
    await begin(TestCore.start(undefined, device));
    const write = async (parentViewId: string) => {
      const { id } = await core.send('CreateView', { parentViewId, name: 'Long' });
      const { pageId: parentId } = await core.send('OpenDocument', { documentId: id });
      // Each page holds 200,000 characters, so the ten below the notes free far more than one more
      // page needs.
      const data = JSON.stringify({ delta: [{ insert: 'Milk '.repeat(40_000) }] });
      const payload = { block: { id: 'text', ty: 'paragraph', data, childrenId: 'c' }, parentId };
      const actions = [{ action: BlockActionTypePB.Insert, payload }];
      await core.send('ApplyAction', { documentId: id, actions });
    };
    for (let i = 0; i < 10; i++) await write(documentId);
    // From here on the device gives no more room than is used. Pages are written until one fails,
    // so that the next can succeed only if something is given up.
    device.room = device.used;
    while (
      await write(workspaceId).then(
        () => true,
        () => false,
      )
    );
    // Deleting the row still works on the full device and leaves the notes there. Only the next
    // write that needs the room removes them, and with them the chance to restore the row.
    await core.send('DeleteRow', ids);
    expect(await isThere()).toBe(true);
    await write(workspaceId);
    expect(await isThere()).toBe(false);
    expect(await core.codeOf(core.send('RestoreRow', ids))).toBe(RecordNotFound);
  });
});

it('a core keeps as many deleted rows as fit into its memory, the newest ones', async () => {
  const table = await TestTable.open();
  const { core } = table;
  const fieldId = table.id('Name');
  // Makes 999,995 characters, just below the million that a cell's text may have. Fifty such rows
  // come to about 50 million.
  const data = { cellDataByFieldId: { [fieldId]: 'long '.repeat(199_999) } };
  const rows: string[] = [];
  for (let i = 0; i < 50; i++) rows.push((await core.send('CreateRow', { viewId, data })).id);
  // Deletes in the order of creation, so the first row is the oldest deleted one and has to give
  // way first.
  for (const rowId of rows) await core.send('DeleteRow', { viewId, rowId });
  expect(await core.codeOf(core.send('RestoreRow', { viewId, rowId: rows[0]! }))).toBe(RecordNotFound);
  // A refused request would throw and fail the test, so the last twenty must all still be there.
  for (const rowId of rows.slice(-20)) await core.send('RestoreRow', { viewId, rowId });
});
