/*
 * Checks what the rest of the program does with whole databases: making, copying and deleting
 * them, adding further views and changing layouts. The functions are called directly on the
 * context of a test table, and the outcome is then read back through ordinary requests. Since
 * opening a view can itself add a field or change what is told, the order of the calls inside a
 * test matters.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { DatabaseLayoutPB } from '~proto/database_pb.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { FieldType, FieldVisibilityPB } from '~proto/field_pb.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import {
  changeLayout,
  copyDatabaseViews,
  createDatabase,
  createFurtherView,
  deleteDatabaseViews,
  rowPagesCopiedWith,
  rowPagesGoneWith,
} from './database_contents.ts';
import { TestTable } from './testing/test_table.ts';

let table: TestTable;

beforeEach(async () => {
  table = await TestTable.open();
});

const open = (value: string) => table.core.send('GetDatabase', { value });

// The columns are the layout of the view, the number of rows it starts with and the layout the
// database reports. Only a grid starts with rows; all three start with the same fields.
it.each<[ViewLayoutPB.Grid | ViewLayoutPB.Board | ViewLayoutPB.Calendar, number, DatabaseLayoutPB]>([
  [ViewLayoutPB.Grid, 3, DatabaseLayoutPB.Grid],
  [ViewLayoutPB.Board, 0, DatabaseLayoutPB.Board],
  [ViewLayoutPB.Calendar, 0, DatabaseLayoutPB.Calendar],
])('makes a database for layout %i', async (layout, rows, layoutType) => {
  createDatabase(table.context, 'view', layout);
  const database = await open('view');
  expect(database).toMatchObject({ layoutType, isLinked: false });
  expect(database.rows).toHaveLength(rows);
  expect(await table.fields('view')).toBe('Name Status Date');
  const setting = await table.core.send('GetDatabaseSetting', { value: 'view' });
  expect(setting.layoutSetting?.layoutType).toBe(layoutType);
  // Lists without entries must still be present in the answer, since a missing one would arrive as
  // undefined.
  expect([setting.filters, setting.sorts, setting.groupSettings, setting.fieldSettings]).not.toContain(
    undefined,
  );
  expect(setting.groupSettings!.items).toHaveLength(layout === ViewLayoutPB.Board ? 1 : 0);
  expect(setting.fieldSettings!.items).toHaveLength(3);
});

it('makes a further view that looks like the first, and gets the field that it needs when it opens', async () => {
  const viewId = 'grid';
  // Without the Date field the table has nothing to place events by, so the calendar made below
  // needs a new one.
  await table.core.send('DeleteField', { viewId, fieldId: table.id('Date') });
  await table.core.send('MoveRow', { viewId, fromRowId: table.id('A'), toRowId: table.id('C') });
  const hidden = { visibility: FieldVisibilityPB.AlwaysHidden, width: 90 };
  await table.core.send('UpdateFieldSettings', { viewId, fieldId: table.id('Status'), ...hidden });
  // Clears what the preparation caused, so that the check below sees only what `createFurtherView`
  // posts.
  table.core.takeNotifications();

  const { value } = await table.core.send('GetDatabaseId', { value: viewId });
  const { context } = table;
  createFurtherView(context, 'calendar', ViewLayoutPB.Calendar, value);
  expect(context.notifications).toEqual([]);
  expect(await table.fields()).toBe('Name Status');
  // This read opens the calendar, and that adds the Date field. The same check of the fields
  // therefore stands before and after it, with different results.
  expect(await table.rows('calendar')).toBe('B C A');
  expect(await table.fields()).toBe('Name Status Date');
  expect(await table.core.send('GetDatabaseId', { value: 'calendar' })).toMatchObject({ value });
  expect((await open('calendar')).isLinked).toBe(true);
  const { items } = await table.core.send('GetAllFieldSettings', { value: 'calendar' });
  expect(items[1]).toMatchObject(hidden);
  // The refusal is thrown at once and not given as a rejected promise, because the function is
  // called directly.
  expect(() => createFurtherView(context, 'x', ViewLayoutPB.Grid, 'unknown')).toThrow();
});

it('shows a view in another layout', async () => {
  const { context } = table;
  changeLayout(context, 'grid', ViewLayoutPB.Board);
  expect(context.notifications).toEqual([]);
  // No row has a status yet, so all three stand in the group for rows without one.
  expect(await table.groups('grid')).toEqual(['Ungrouped A B C', 'To do', 'In progress', 'Done']);
});

describe('copying', () => {
  beforeEach(async () => {
    await table.addView('board', ViewLayoutPB.Board);
    await table.addView('calendar', ViewLayoutPB.Calendar);
    const viewId = 'board';
    const ids = { viewId, fieldId: table.id('Status'), rowId: table.id('B') };
    const insertOptionIds = [table.id('Done')];
    // Row B gets a status and a date, and the board a hidden group and a changed order. A copy
    // that fell back to the defaults would differ in each of these.
    await table.core.send('UpdateSelectOptionCell', { cellIdentifier: ids, insertOptionIds });
    await table.core.send('UpdateGroup', { viewId, groupId: table.id('To do'), visible: false });
    const move = { fromGroupId: table.id('Done'), toGroupId: table.id('To do') };
    await table.core.send('MoveGroup', { viewId, ...move });
    const cellId = { ...ids, fieldId: table.id('Date') };
    await table.core.send('UpdateDateCell', { cellId, date: 1_800_000_000n, reminderId: 'reminder' });
  });

  it('copies a database with its first view, under new ids', async () => {
    // Only the first view of a database brings the pages of its rows, so "board" adds none to
    // those of "grid".
    const pages = rowPagesCopiedWith(table.context.store, ['grid', 'board']);
    // The board stands before the grid on purpose of order: the views are copied by age, so the
    // database is there before the board's copy needs it. The last entry belongs to no database
    // view and is skipped.
    const copies = new Map([
      ['board', 'board 2'],
      ['grid', 'grid 2'],
      [pages[0]!, 'page 2'],
      ['no database', 'x'],
    ]);
    copyDatabaseViews(table.context, copies);

    const [original, copy] = [await open('grid'), await open('grid 2')];
    expect([copy.isLinked, (await open('board 2')).isLinked]).toEqual([false, true]);
    // A row's page takes the id given in the map, and rows whose page is not listed get a new one.
    expect(copy.rows.map(({ documentId }) => documentId)).toContain('page 2');
    const idsOf = ({ id, rows, fields }: typeof original) => [
      id,
      ...rows.flatMap((row) => [row.id, row.documentId]),
      ...fields.map(({ fieldId }) => fieldId),
    ];
    // Each database has 1 id of its own, 2 for each of 3 rows and 1 for each of 3 fields, which
    // makes 10. Twice that is 20 only if the copy shares none of them.
    expect(new Set([...idsOf(original), ...idsOf(copy)]).size).toBe(20);

    const { items: groups } = await table.core.send('GetGroups', { value: 'board 2' });
    expect(groups.map(({ groupName, rows, isVisible }) => [groupName, rows.length, isVisible])).toEqual([
      ['Ungrouped', 2, true],
      ['Done', 1, true],
      ['To do', 0, false],
      ['In progress', 0, true],
    ]);
    // The groups follow the options of the copied field, which have ids of their own.
    expect(groups[1]!.groupId).not.toBe(table.id('Done'));
    const { fieldId } = copy.fields[2]!;
    const cell = await table.core.send('GetCell', { viewId: 'grid 2', fieldId, rowId: copy.rows[1]!.id });
    // The timestamp is in seconds and falls on Jan 15, 2027. The lookahead makes sure that no
    // reminder follows the date in the copy, and the `s` flag lets it look past line breaks.
    expect(new TextDecoder().decode(cell.data)).toMatch(/Jan 15, 2027(?!.*reminder)/s);
  });

  it('copies a further view as a further view of the same database', async () => {
    // The grid, which is the first view, is not among the copies, so the database itself stays
    // single and both copies show the original's rows and fields.
    copyDatabaseViews(
      table.context,
      new Map([
        ['board', 'board 2'],
        ['calendar', 'calendar 2'],
      ]),
    );
    expect(await table.core.send('GetDatabaseId', { value: 'board 2' })).toEqual(
      await table.core.send('GetDatabaseId', { value: 'grid' }),
    );
    // The parentheses mark the hidden group.
    expect(await table.groups('board 2')).toEqual(['Ungrouped A C', 'Done B', '(To do)', 'In progress']);
    const { calendar } = await table.core.send('GetLayoutSetting', {
      viewId: 'calendar 2',
      layout: DatabaseLayoutPB.Calendar,
    });
    expect(calendar!.fieldId).toBe(table.id('Date'));
  });
});

it('deletes a database with its last view', async () => {
  await table.addView('board', ViewLayoutPB.Board);
  const { rows } = await open('grid');
  const { store } = table.context;
  const pagesGoneWith = (views: string[]) => rowPagesGoneWith(store, ['grid', 'other page'], views);
  // The first list names the views being deleted, the second every view that counts as gone. While
  // the board is not in the second, the database stays and no page goes.
  expect(pagesGoneWith(['grid', 'other page'])).toEqual([]);
  expect(pagesGoneWith(['grid', 'board'])).toEqual(rows.map(({ documentId }) => documentId));
  deleteDatabaseViews(table.context, ['grid', 'other page']);
  // The board is now the oldest view left, so it no longer counts as linked.
  expect((await open('board')).isLinked).toBe(false);
  expect(await table.core.codeOf(open('grid'))).toBe(ErrorCode.RecordNotFound);
  deleteDatabaseViews(table.context, ['board']);
  // The function itself deletes only from `database_views`, `databases` and `deleted_rows`; the
  // records in the other tables have to disappear along with those.
  for (const name of [
    'databases',
    'database_views',
    'fields',
    'view_fields',
    'type_options',
    'rows',
    'row_order',
    'cells',
  ]) {
    expect([name, store.value(`SELECT count(*) FROM ${name}`)]).toEqual([name, 0]);
  }
});

it('keeps everything over a restart, and forgets which pages were open', async () => {
  await table.addField('Price', FieldType.Number);
  await table.type('B', 'Price', '5');
  table.core = await table.core.reopen();
  // With the grid open, changing a field also tells of the grid's list of fields. After the
  // restart no view is open, so only the field itself is told of.
  expect(
    await table.told('UpdateField', { viewId: 'grid', fieldId: table.id('Price'), name: 'Cost' }),
  ).toEqual(['Field @Cost']);
  expect([await table.shown('B', 'Cost'), await table.rows()]).toEqual(['5', 'A B C']);
});
