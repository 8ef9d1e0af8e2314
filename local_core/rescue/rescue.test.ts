/*
 * Breaks a working store with SQL, lets `carryOver` mend it, and checks mostly through ordinary
 * requests what can still be read. `carriedOverAfter` fills a common table, does the damage and
 * hands the table back already rescued, so its SQL has to fit the names and row order set up
 * there. Tests that need other contents open their own core and call `carryOver` themselves. What
 * they expect follows from what the damage leaves over: cells, orders and type options name their
 * field or row by key, and from these the lost thing is made again.
 */
import { expect, it } from 'vitest';
import { CoreStart } from '~/bridge/protocol/native_core.ts';
import { readTypeOption } from '~/bridge/protocol/type_options.ts';
import { FieldType } from '~proto/field_pb.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { TestTable } from '../database/testing/test_table.ts';
import { TestDocument } from '../document/testing/test_document.ts';
import { TestCore } from '../testing/test_core.ts';

/** A table with notes, a chosen option and a row's page, carried over after the damage that the SQL does. */
async function carriedOverAfter(damage: string): Promise<TestTable> {
  const table = await TestTable.open();
  const { core } = table;
  await table.addView('board', ViewLayoutPB.Board);
  await table.addField('Notes', FieldType.RichText);
  await table.type('A', 'Notes', 'first');
  await table.type('C', 'Notes', 'last');
  const ids = { viewId: 'grid', rowId: table.id('B') };
  const cellIdentifier = { ...ids, fieldId: table.id('Status') };
  const { options } = await core.send('GetSelectOptionCellData', cellIdentifier);
  // The third option is "Done". B is the only row with a choice, so a sound board shows "Ungrouped
  // A C" and "Done B".
  await core.send('UpdateSelectOptionCell', { cellIdentifier, insertOptionIds: [options[2]!.id] });
  const { documentId } = await core.send('GetRowMeta', ids);
  // The page gets the very id that B's record names. That link alone marks it as a row's page: it
  // has no parent, and `mendFolder` would otherwise hang it up at the top level.
  await core.send('CreateOrphanView', { viewId: documentId, name: 'Page of B' });

  // With foreign keys enforced, a deletion would be refused or would change the dependent rows
  // too. The damage has to leave references behind that lead nowhere.
  core.core.store!.script(`PRAGMA foreign_keys = off; ${damage}`);
  const folder = JSON.stringify({ custom_app_path: '/data' });
  expect(await core.core.carryOver(folder)).toBe(CoreStart.Ready);
  return table;
}

it('gives lost fields back in their places, with their options and cells', async () => {
  // Cells, type options and column places of both fields stay. The type comes back from the only
  // type option, or is text without one, but the names are gone: "Status" returns as "Select" and
  // "Notes" as "Text", each in its old place.
  const table = await carriedOverAfter("DELETE FROM fields WHERE name IN ('Status', 'Notes')");
  expect(await table.fields()).toBe('Name Select Date Text');
  expect([await table.shown('B', 'Select'), await table.shown('C', 'Text')]).toEqual(['Done', 'last']);
});

it('gives lost rows back in their places, with their cells, and their pages to the top level', async () => {
  // Only the row with the third key stays. The others are made again under their old keys because
  // cells still name them, but with new records. B's new record names another page, so the old one
  // belongs to no row and moves to the top level.
  const table = await carriedOverAfter('DELETE FROM rows WHERE key <> (SELECT min(key) FROM rows) + 2');
  expect(await table.rows()).toBe('A B C');
  expect([await table.shown('A', 'Notes'), await table.shown('C', 'Notes')]).toEqual(['first', 'last']);
  const { views } = await table.core.send('ReadCurrentWorkspace');
  expect(views.map(({ name }) => name)).toContain('Page of B');
});

it('brings no page of a deleted row to the top, unless the row is there', async () => {
  // Imitates the deletion of a row as far as its page goes: the page lies in the trash and has no
  // parent. The row itself stays unless further damage removes it.
  const deleteRow = `INSERT INTO trash_items (view_id, delete_time) SELECT id, 0 FROM views WHERE name = 'Page of B';
     UPDATE views SET trash_item = (SELECT max(number) FROM trash_items) WHERE name = 'Page of B'`;
  const pageOfB = async (damage: string) => {
    const { core } = await carriedOverAfter(damage);
    const { views } = await core.send('ReadCurrentWorkspace');
    expect(views.map(({ name }) => name)).not.toContain('Page of B');
    // The start after the rescue deletes it for good.
    await core.send('ListTrashItems');
    // Asks the store, as the workspace lists the page in neither case: either it is gone, or it
    // belongs to a row again.
    return core.core.store!.column("SELECT name FROM views WHERE name = 'Page of B'");
  };
  const withoutB = 'DELETE FROM rows WHERE id = (SELECT id FROM rows ORDER BY key LIMIT 1 OFFSET 1)';
  // B's cells have to go as well, or `remakeRows` would make the row again from them.
  expect(
    await pageOfB(`${deleteRow}; ${withoutB}; DELETE FROM cells WHERE row NOT IN (SELECT key FROM rows)`),
  ).toEqual([]);
  // Here the row is still in its table, so `mendTrash` takes its page out of the trash and the
  // page outlives the next start.
  expect(await pageOfB(deleteRow)).toEqual(['Page of B']);
});

// Each case takes away something that can be worked out from the rest, so all of them expect the
// same table. In the last one C gets the key 0, the lowest of all, and loses its place. It still
// comes last, since `fillViews` puts missing rows behind the highest place that is left.
it.each([
  ['itself', 'DELETE FROM databases'],
  ['the orders of its rows and columns', 'DELETE FROM row_order; DELETE FROM view_fields'],
  ['its primary field’s mark', 'UPDATE fields SET is_primary = 0'],
  ['what its rows say of their pages', 'UPDATE rows SET meta = zeroblob(length(meta))'],
  [
    'the number of its last row',
    `DELETE FROM row_order WHERE row = (SELECT max(key) FROM rows);
     UPDATE cells SET row = 0 WHERE row = (SELECT max(key) FROM rows);
     UPDATE rows SET key = 0 WHERE key = (SELECT max(key) FROM rows)`,
  ],
])('makes a table whole that has lost %s', async (_, damage) => {
  const table = await carriedOverAfter(damage);
  expect([await table.rows(), await table.fields()]).toEqual(['A B C', 'Name Status Date Notes']);
  const { items } = await table.core.send('GetFields', { viewId: 'grid' });
  // "Notes" holds text too and could be primary; `mendPrimaryField` takes the text field with the
  // lowest key, and marks just one.
  expect(items.filter(({ isPrimary }) => isPrimary).map(({ name }) => name)).toEqual(['Name']);
  expect(await table.groups('board')).toEqual(['Ungrouped A C', 'To do', 'In progress', 'Done B']);
  expect(await table.told('CreateRow', { viewId: 'grid' })).toContain('ViewRows @grid +new#3!');
});

it('groups a board by another field when nothing is left of its own', async () => {
  // Picks whatever names a missing field, so it works only after "Status" itself is deleted. With
  // its cells and columns gone, `remakeFields` finds no trace of it.
  const ofLost = 'WHERE field NOT IN (SELECT key FROM fields)';
  const table = await carriedOverAfter(
    `DELETE FROM fields WHERE name = 'Status'; DELETE FROM cells ${ofLost}; DELETE FROM view_fields ${ofLost}`,
  );
  // The damage was done with the checks off, so this looks for references that the rescue left
  // hanging.
  expect(table.core.core.store!.rows('PRAGMA foreign_key_check')).toEqual([]);
  await table.core.send('GetDatabase', { value: 'board' });
  expect(await table.groups('board')).toEqual(['Ungrouped A B C', 'To do', 'In progress', 'Done']);
});

// In the second case the last table's rows also stand in the order of the view before it, 100
// places further on. `dropStrangers` has to remove them, or that page would show six rows instead
// of three.
it.each([
  ['have lost each other', 'DELETE FROM database_views'],
  [
    'are mixed up',
    `INSERT INTO row_order SELECT (SELECT max(key) - 1 FROM database_views), place + 100, row FROM row_order
     WHERE view = (SELECT max(key) FROM database_views)`,
  ],
])('gives each page its own table when they %s', async (_, damage) => {
  const core = await TestCore.withGuest();
  const { id: parentViewId } = await core.send('ReadCurrentWorkspace');
  const pages = new Map<string, string>();
  // Each table carries its page's name in its first cell, so a page that got the wrong table shows
  // a wrong name. Five of them make a swapped order visible.
  for (const name of ['first', 'second', 'third', 'fourth', 'fifth']) {
    const { id: viewId } = await core.send('CreateView', { parentViewId, name, layout: ViewLayoutPB.Grid });
    const { rows, fields } = await core.send('GetDatabase', { value: viewId });
    const cell = { viewId, rowId: rows[0]!.id, fieldId: fields[0]!.fieldId };
    await core.send('UpdateCell', { ...cell, cellChangeset: name });
    pages.set(name, viewId);
  }
  core.core.store!.script(`PRAGMA foreign_keys = off; ${damage}`);
  expect(await core.core.carryOver(JSON.stringify({ custom_app_path: '/data' }))).toBe(CoreStart.Ready);
  for (const [name, viewId] of pages) {
    const { rows, fields } = await core.send('GetDatabase', { value: viewId });
    expect(rows).toHaveLength(3);
    const cell = await core.send('GetCell', { viewId, rowId: rows[0]!.id, fieldId: fields[0]!.fieldId });
    expect(new TextDecoder().decode(cell.data)).toBe(name);
  }
});

it('opens a board whose choices are unreadable', async () => {
  // An opened bracket and quote are no JSON. `mendCells` deletes such a cell, as only checklists
  // have words to save, and B moves to the ungrouped rows.
  const table = await carriedOverAfter(`UPDATE cells SET content = '["' WHERE content LIKE '[%'`);
  expect(await table.groups('board')).toEqual(['Ungrouped A B C', 'To do', 'In progress', 'Done']);
});

// The ten bytes of "n progress" give way to ten others, so the lengths in front still fit.
// `optionsIn` rejects this option, goes on byte by byte and finds "Done" behind it.
it('loses only the damaged one of a field’s options', async () => {
  // In the middle of "In progress", behind the length of its name.
  const table = await carriedOverAfter(
    `UPDATE type_options SET option = CAST(replace(hex(option), hex('n progress'), 'FF00000000FFFFFFFFFF') AS TEXT)
       WHERE type = ${FieldType.SingleSelect};
     UPDATE type_options SET option = unhex(option) WHERE typeof(option) = 'text'`,
  );
  expect(await table.shown('B', 'Status')).toBe('Done');
  const { items } = await table.core.send('GetFields', { viewId: 'grid' });
  const { options } = readTypeOption(items.find(({ name }) => name === 'Status')!, FieldType.SingleSelect)!;
  expect(options.map(({ name }) => name)).toEqual(['To do', 'Done']);
});

// Read as a number, "0012" would lose its zeros. Getting "- 0012" after two changes of type and a
// rescue shows that the text as first written was kept.
it('still knows as what a cell was written', async () => {
  const table = await TestTable.open();
  const { core } = table;
  const fieldId = await table.addField('Code', FieldType.RichText);
  await table.type('A', 'Code', '0012');
  const change = (fieldType: FieldType) =>
    core.send('UpdateFieldType', { viewId: 'grid', fieldId, fieldType });
  await change(FieldType.URL);
  await change(FieldType.Number);
  expect(await core.core.carryOver(JSON.stringify({ custom_app_path: '/data' }))).toBe(CoreStart.Ready);
  await change(FieldType.Checklist);
  expect(await table.shown('A', 'Code')).toBe('- 0012');
});

it('says so in a page of whose text nothing is left', async () => {
  const { core } = await carriedOverAfter(
    "DELETE FROM documents; DELETE FROM blocks; UPDATE views SET layout = 0 WHERE name = 'Page of B'",
  );
  const documentId = core.core.store!.value<string>("SELECT id FROM views WHERE name = 'Page of B'")!;
  const { blocks } = await core.send('OpenDocument', { documentId });
  // The page's own block has no delta and the empty paragraph has one without parts, so both give
  // undefined here.
  const texts = Object.values(blocks).map(({ data }) => JSON.parse(data).delta?.[0]?.insert);
  expect(texts).toContain("The text of this page couldn't be rescued.");
});

it('keeps the cover of a page of whose text nothing is left', async () => {
  const cover = '{"cover_selection":"0xfffff2cd"}';
  const { core } = await carriedOverAfter(
    `UPDATE views SET layout = 0 WHERE name = 'Page of B';
     DROP INDEX children_of_block; DELETE FROM blocks WHERE parent_id IS NOT NULL;
     UPDATE blocks SET data = '${cover}'`,
  );
  const documentId = core.core.store!.value<string>("SELECT id FROM views WHERE name = 'Page of B'")!;
  const { blocks, pageId } = await core.send('OpenDocument', { documentId });
  // The page is written anew twice, by `mendDocuments` and then by `tellOfLostTexts`, and
  // `writeAnew` has to carry the data over each time.
  expect(blocks[pageId]?.data).toBe(cover);
  // The page's own block, the paragraph with the message and an empty one after it.
  expect(Object.keys(blocks)).toHaveLength(3);
});

it('leaves a page empty whose only block somebody had deleted', async () => {
  const { core, id: documentId } = await TestDocument.open();
  expect(await core.core.carryOver(JSON.stringify({ custom_app_path: '/data' }))).toBe(CoreStart.Ready);
  const { blocks } = await core.send('OpenDocument', { documentId });
  const texts = Object.values(blocks).map(({ data }) => data);
  // An empty paragraph and the page's block, but no message, since this document had nothing to
  // lose. Sorting makes the order certain: a quote comes before a closing brace.
  expect(texts.sort()).toEqual(['{"delta":[]}', '{}']);
});

it('keeps the names of tasks whose checklist is damaged', async () => {
  // Breaks off inside the second name, so the whole is no JSON, and the first name has escaped
  // quotes that must come out as plain ones.
  const tasks = '[{"id":"a","name":"wash \\"it\\""},{"id":"b","name":"dry';
  const table = await carriedOverAfter(
    `UPDATE cells SET content = '${tasks}' WHERE content = 'first';
     UPDATE fields SET type = ${FieldType.Checklist} WHERE name = 'Notes'`,
  );
  expect(await table.shown('A', 'Notes')).toBe('- wash "it", - dry');
  // "last" holds no task name at all, so its cell is deleted.
  expect(await table.shown('C', 'Notes')).toBe('');
});

it('keeps the settings of other features, and drops an appearance that is none', async () => {
  // Both settings get the same byte, which is no whole message. Only the appearance is read and
  // dropped; the other is left alone.
  const damage = "INSERT INTO settings VALUES ('sealed', x'ff'); UPDATE settings SET record = x'ff'";
  const { core } = await carriedOverAfter(damage);
  expect(core.core.store!.column('SELECT name FROM settings')).toEqual(['sealed']);
});

it('adds rows to a table in which one stood at no place', async () => {
  // 9e999 is too large for a double and becomes infinity. One more than that is still infinity, so
  // no new row could be placed behind it.
  const table = await carriedOverAfter(
    'UPDATE row_order SET place = 9e999 WHERE row = (SELECT max(row) FROM row_order)',
  );
  await table.core.send('CreateRow', { viewId: 'grid' });
  expect((await table.core.send('GetDatabase', { value: 'grid' })).rows).toHaveLength(4);
});
