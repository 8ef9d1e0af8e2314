/*
 * Drives a real core through row requests and checks both what it posts and how the rows stand
 * afterwards. Each test gets a fresh table with the rows A, B and C in three views: two open ones
 * that are told of changes, and one whose page isn't opened. Posted notifications are compared as
 * short lines, orders as names joined by blanks. Reading a view's rows sends GetDatabase, which
 * also opens its page, so the closed view is read after the notifications were collected.
 */
import { beforeEach, expect, it } from 'vitest';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { FieldType, OrderObjectPositionTypePB as Place } from '~proto/field_pb.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import type { RowMetaPB } from '~proto/row_pb.ts';
import { TestTable } from '../testing/test_table.ts';

let table: TestTable;
const viewId = 'grid';

// Opened anew for each test, since the tests add, move and delete rows and count on starting from
// A B C.
beforeEach(async () => {
  table = await TestTable.open();
  await table.addView('other', ViewLayoutPB.Grid);
  await table.addView('closed', ViewLayoutPB.Grid, { isOpen: false });
});

// The last column is the order expected in the grid, and the index in the notification is derived
// from it: 'A new B C' gives +new#1. A row without a title goes by the name new.
it.each<[string, { position: Place; row?: string } | undefined, string]>([
  ['at the end', undefined, 'A B C new'],
  ['at the start', { position: Place.Start }, 'new A B C'],
  ['before another', { position: Place.Before, row: 'B' }, 'A new B C'],
  ['after another', { position: Place.After, row: 'B' }, 'A B new C'],
])('puts a new row %s, and at the end of other views', async (_, place, order) => {
  const rowPosition = place && { position: place.position, objectId: place.row && table.id(place.row) };
  // The exclamation mark stands for isNew. The position counts for the grid alone: the other view
  // gets the row behind its three, at index 3. The closed view has no line here but does have the
  // row, as the last check shows.
  expect(await table.told('CreateRow', { viewId, rowPosition })).toEqual([
    `ViewRows @grid +new#${order.split(' ').indexOf('new')}!`,
    'ViewRows @other +new#3!',
  ]);
  expect(await table.rows()).toBe(order);
  expect(await table.rows('closed')).toBe('A B C new');
});

it('fills a new row with what its sender knows', async () => {
  const checkbox = await table.addField('Tick', FieldType.Checkbox);
  const fieldId = table.id('Date');
  // Values go in as texts by field id, a date as seconds since 1970: 1800000000 is January 15,
  // 2027, 08:00 UTC.
  const data = { [table.id('Name')]: 'D', [fieldId]: '1800000000', [checkbox]: 'Yes' };
  const row = await table.core.send('CreateRow', { viewId, data: { cellDataByFieldId: data } });
  expect(row).toMatchObject({ isDocumentEmpty: true });
  expect(row.documentId).toHaveLength(12);
  // The answer to CreateRow must be the same meta that a later request reads back.
  expect(await table.core.send('GetRowMeta', { viewId, rowId: row.id })).toEqual(row);
  expect([await table.shown('D', 'Tick'), await table.shown('D', 'Date')]).toEqual(['Yes', 'Jan 15, 2027']);

  const withData = (cellDataByFieldId: Record<string, string>) =>
    table.core.codeOf(table.core.send('CreateRow', { viewId, data: { cellDataByFieldId } }));
  // Each of these is refused for a reason of its own: a select field given a plain text, a text
  // that isn't a time, and a field id that doesn't exist.
  expect(await withData({ [table.id('Status')]: 'Done' })).toBe(ErrorCode.FieldInvalidOperation);
  expect(await withData({ [fieldId]: 'soon' })).toBe(ErrorCode.InvalidDateTimeFormat);
  expect(await withData({ unknown: 'x' })).toBe(ErrorCode.RecordNotFound);
  // D came from the first request. A refused one must leave no row behind, not even an empty one.
  expect(await table.rows()).toBe('A B C D');
});

it('moves a row to the place of another, in one view', async () => {
  const move = async (from: string, to: string) => {
    const told = await table.told('MoveRow', { viewId, fromRowId: table.id(from), toRowId: table.id(to) });
    return [...told, await table.rows()];
  };
  // The row takes the index of its target, so it lands behind it on the way down and in front of
  // it on the way up. From A B C, A goes to index 2 and the others move up: B C A.
  expect(await move('A', 'C')).toEqual(['DidReorderSingleRow @grid A 0→2', 'B C A']);
  expect(await move('A', 'B')).toEqual(['DidReorderSingleRow @grid A 2→0', 'A B C']);
  // A move onto itself changes nothing, yet it is still posted, with equal indexes.
  expect(await move('B', 'B')).toEqual(['DidReorderSingleRow @grid B 1→1', 'A B C']);
  expect(await table.rows('other')).toBe('A B C');
});

it('finds room between the same two rows for as many as come', async () => {
  const position = { position: Place.After, objectId: table.id('A') };
  // Each row goes straight behind A, so the gap there shrinks every time. Places are
  // floating-point numbers: if each took the middle, the gap between 1 and 2 would be used up
  // after 52 rows. 120 rows go well beyond that.
  for (let i = 0; i < 120; i++) await table.core.send('CreateRow', { viewId, rowPosition: position });
  const order = (await table.rows()).split(' ');
  // 3 rows and 120 new ones make 123, with A still in front and B and C still at the end.
  expect([order.length, order[0], ...order.slice(-2)]).toEqual([123, 'A', 'B', 'C']);
});

it('copies a row with its cells but without its reminder', async () => {
  const cellId = { viewId, fieldId: table.id('Date'), rowId: table.id('A') };
  await table.core.send('UpdateDateCell', { cellId, date: 1_800_000_000n, reminderId: 'reminder' });
  await table.core.send('UpdateRowMeta', { viewId, id: table.id('A'), iconUrl: '🐈' });
  // Read before the copy exists: afterwards the name A leads to the newest row that has it, which
  // is the copy.
  const original = await table.core.send('GetRowMeta', { viewId, rowId: table.id('A') });
  // The copy stands right behind its original, at index 1, and is called A because its title was
  // copied too.
  expect(await table.told('DuplicateRow', { viewId, rowId: original.id })).toEqual([
    'ViewRows @grid +A#1!',
    'ViewRows @other +A#1!',
  ]);
  expect(await table.rows('closed')).toBe('A A B C');
  const copy = await table.core.send('GetRowMeta', { viewId, rowId: table.id('A') });
  expect(copy).toMatchObject({ icon: '🐈', isDocumentEmpty: true });
  // Four different ids: the copy shares neither its row id nor its document with the original.
  expect(new Set([copy.id, copy.documentId, original.id, original.documentId]).size).toBe(4);
  expect(await table.shown('A', 'Date')).toBe('Jan 15, 2027');
  // The text of a date cell leaves the reminder out, so its id is looked for in the encoded bytes.
  const { data } = await table.core.send('GetCell', { ...cellId, rowId: copy.id });
  expect(new TextDecoder().decode(data)).not.toContain('reminder');
});

it('brings a deleted row back as it was, with its notes, and as often as anybody asks', async () => {
  const { core } = table;
  await table.addView('board', ViewLayoutPB.Board);
  const rowId = table.id('B');
  await table.type('B', 'Date', 'May 5, 2027');
  await core.send('UpdateRowMeta', { viewId, id: rowId, iconUrl: '🐈', isDocumentEmpty: false });
  // B now stands first in this view and second in the grid, so a restore has to bring back a place
  // for each view: #0 here, #1 there.
  await core.send('MoveRow', { viewId: 'other', fromRowId: rowId, toRowId: table.id('A') });
  const before = await core.send('GetRowMeta', { viewId, rowId });
  // The page of a row is a view whose id is the row's documentId. It gets a page below it, so that
  // the restore has two levels to bring back.
  await core.send('CreateOrphanView', { viewId: before.documentId, name: 'B' });
  const below = await core.send('CreateView', { parentViewId: before.documentId, name: 'Notes' });

  // More than once, because a restored row must be fit to be deleted and restored again with
  // nothing lost.
  for (let times = 0; times < 3; times++) {
    await core.send('DeleteRow', { viewId, rowId });
    // The pages go along with the row but aren't listed in the trash.
    expect([await table.rows(), (await core.send('ListTrashItems')).items]).toEqual(['A C', []]);
    // No exclamation mark: a row that comes back isn't posted as new. The board is told twice,
    // once of its rows and once of the group.
    expect(await table.told('RestoreRow', { viewId, rowId })).toEqual([
      'ViewRows @grid +B#1',
      'ViewRows @other +B#0',
      'ViewRows @board +B#1',
      'GroupRow @Status +B#1',
      `DidRestoreView @${before.documentId}`,
      `DidRestoreView @${below.id}`,
    ]);
    expect(await core.send('GetRowMeta', { viewId, rowId })).toEqual(before);
    expect([await table.rows(), await table.rows('other')]).toEqual(['A B C', 'B A C']);
    expect([await table.shown('B', 'Name'), await table.shown('B', 'Date')]).toEqual(['B', 'May 5, 2027']);
    expect((await core.send('GetView', { value: before.documentId })).childViews).toMatchObject([below]);
  }
  // The row is there again, so nothing is left to restore and the request is refused.
  expect(await core.codeOf(core.send('RestoreRow', { viewId, rowId }))).toBe(ErrorCode.RecordNotFound);
});

it('copies and deletes the page of a row with it, and what lies below', async () => {
  const { core } = table;
  const { id: rowId, documentId } = await core.send('GetRowMeta', { viewId, rowId: table.id('A') });
  await core.send('CreateOrphanView', { viewId: documentId, name: 'A' });
  const below = await core.send('CreateView', { parentViewId: documentId, name: 'Notes' });

  await core.send('DuplicateRow', { viewId, rowId });
  const copy = await core.send('GetRowMeta', { viewId, rowId: table.id('A') });
  // The copy has a page of its own, with a copy of the one below.
  expect((await core.send('GetView', { value: copy.documentId })).childViews).toHaveLength(1);

  // Drops what the steps so far have posted, so that the names below come from the deletion.
  core.takeNotifications();
  await core.send('DeleteRow', { viewId, rowId });
  const told = core.takeNotificationNames();
  for (const value of [documentId, below.id]) {
    expect(told).toContain(`DidMoveViewToTrash @${value}`);
    expect(await core.codeOf(core.send('GetView', { value }))).toBe(ErrorCode.RecordNotFound);
  }
  // Deleting the original must not take the document of the copy with it.
  expect(await core.send('GetDocumentData', { documentId: copy.documentId })).toBeDefined();
});

it('deletes a row from every view', async () => {
  const rowId = table.id('B');
  expect(await table.told('DeleteRow', { viewId, rowId })).toEqual([
    'ViewRows @grid -B',
    'ViewRows @other -B',
  ]);
  expect([await table.rows(), await table.rows('closed')]).toEqual(['A C', 'A C']);
  expect(await table.core.codeOf(table.core.send('GetRowMeta', { viewId, rowId }))).toBe(
    ErrorCode.RecordNotFound,
  );
  // Three titles were typed in, and those of A and C remain. The row column of cells has no
  // foreign key, so deleting a row doesn't clear its cells by cascade.
  expect(table.context.store.value('SELECT count(*) FROM cells')).toBe(2);
});

it('changes icon and cover, and tells the list of rows before the row', async () => {
  const change = async (members: { iconUrl?: string; coverUrl?: string; isDocumentEmpty?: boolean }) => {
    expect(await table.told('UpdateRowMeta', { viewId, id: table.id('A'), ...members })).toEqual([
      'ViewRows @grid ~A(meta)',
      'ViewRows @other ~A(meta)',
      'RowMeta @A',
    ]);
    // Read from the list of rows, so that the change is shown to have reached the meta kept there.
    const { rows } = await table.core.send('GetDatabase', { value: viewId });
    const { icon, cover, isDocumentEmpty }: RowMetaPB = rows[0]!;
    return { icon, cover, isDocumentEmpty };
  };
  // Makes the encoded meta longer than 127 bytes, so that the length in front of it no longer fits
  // into one byte.
  const long = `https://pictures.example/${'x'.repeat(300)}`;
  expect(await change({ iconUrl: '🐈', coverUrl: long })).toEqual({
    icon: '🐈',
    cover: long,
    isDocumentEmpty: true,
  });
  // An empty icon removes it, while the cover, which isn't sent, stays as it was.
  expect(await change({ iconUrl: '', isDocumentEmpty: false })).toEqual({
    cover: long,
    isDocumentEmpty: false,
  });
});
