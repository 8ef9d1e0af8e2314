/*
 * Sends whole requests to a test core to check where a table lives as texts show it, lose it, are
 * deleted or come back. Each test starts from the tree A(Table) B, with a block in A that shows
 * the table. Results are read from the tree in one line, the notifications posted, and the data
 * stored in the block.
 */
import { beforeEach, expect, test } from 'vitest';
import { BlockActionTypePB } from '~proto/document_pb.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { insert } from '../document/testing/test_document.ts';
import { TestTree } from './testing/test_tree.ts';

let tree: TestTree;
let table: string;

/** Two pages, the first with a table in its text. */
beforeEach(async () => {
  tree = await TestTree.of('A B');
  const { id } = await tree.core.send('CreateView', {
    parentViewId: tree.id('A'),
    name: 'Table',
    layout: ViewLayoutPB.Grid,
  });
  table = id;
  await show('A', table);
});

/**
 * Only builds the request, so that a test can also send it through told. The parent_id 'old' names
 * no view, so finding the real parent in shownBy proves that the block's data was rewritten.
 */
async function steps(name: string, viewId: string) {
  const documentId = tree.id(name);
  const { pageId } = await tree.core.send('OpenDocument', { documentId });
  const data = JSON.stringify({ view_id: viewId, parent_id: 'old' });
  return { documentId, actions: [insert('block', pageId, '', { ty: 'grid', data })] };
}
const show = async (name: string, viewId: string) => tree.core.send('ApplyAction', await steps(name, viewId));

/**
 * With withTable the table goes to the trash once no text shows it. Without it the table stays
 * below its page.
 */
const remove = (name: string, withTable?: true) => ({
  documentId: tree.id(name),
  actions: [{ action: BlockActionTypePB.Delete, payload: { block: { id: 'block' }, withTable } }],
});
const takeAway = (name: string) => tree.core.send('ApplyAction', remove(name));

async function shownBy(name: string): Promise<object> {
  const { blocks } = await tree.core.send('OpenDocument', { documentId: tree.id(name) });
  return JSON.parse(blocks.block!.data);
}

test('a table that another text shows comes as a copy, and goes when that is taken back', async () => {
  const { items } = await show('B', table);
  const [copy] = items;
  expect(items).toMatchObject([{ blockId: 'block', parentId: tree.id('B'), isCopy: true }]);
  expect(copy!.viewId).not.toBe(table);
  expect(await shownBy('B')).toEqual({ view_id: copy!.viewId, parent_id: tree.id('B') });
  expect(await tree.shown()).toBe('A(Table) B(Table)');

  expect(await tree.told('ApplyAction', remove('B', true))).toEqual([
    'MoveViewToTrash @Table #0',
    'UpdateChildViews @B -Table',
    'UpdateTrash @trash Table',
    'ReceiveUpdate @B',
  ]);
  // The copy is in the trash and no other block shows it, so naming it brings that same view back
  // instead of making a second copy.
  expect(await tree.told('ApplyAction', await steps('B', copy!.viewId))).toEqual([
    'RestoreView @Table Table',
    'UpdateChildViews @B +Table',
    'UpdateTrash @trash',
    'ReceiveUpdate @B',
  ]);
});

test('a table that no text shows any more moves to the next one', async () => {
  await takeAway('A');
  expect(await tree.shown()).toBe('A(Table) B');
  // With A's block gone no other text shows the table, so B gets the table itself: the old parent
  // is told first, then the new one, then the view.
  expect(await tree.told('ApplyAction', await steps('B', table))).toEqual([
    'UpdateChildViews @A -Table',
    'UpdateChildViews @B +Table',
    'UpdateView @Table Table',
    'ReceiveUpdate @B',
  ]);
  expect(await shownBy('B')).toEqual({ view_id: table, parent_id: tree.id('B') });
});

test('nobody gets a table that the person who had the device before has copied', async () => {
  const { core } = tree;
  await core.send('SignOut');
  await core.send('SignUp', { email: 'next@nuvex.io', name: 'Next', password: 'secret' });
  const { views } = await core.send('ReadCurrentWorkspace');
  // The table's workspace isn't the text's, so giveTable answers with empty ids.
  const none = [{ blockId: 'block', viewId: '', parentId: '' }];
  const documentId = views[0]!.id;
  const { pageId } = await core.send('OpenDocument', { documentId });
  const data = JSON.stringify({ view_id: table, parent_id: tree.id('A') });
  const actions = [insert('block', pageId, '', { ty: 'grid', data })];
  expect((await core.send('ApplyAction', { documentId, actions })).items).toMatchObject(none);
});

test("a table can't go into the notes of its own rows, nor can a page that holds it", async () => {
  const { core } = tree;
  const { rows } = await core.send('GetDatabase', { value: table });
  const newParentId = rows[1]!.documentId;
  await core.send('CreateOrphanView', { viewId: newParentId });
  // The page of a row lies in its table, and the table in A, so either move would close a circle
  // and cut the branch off from the workspace.
  for (const viewId of [table, tree.id('A')]) {
    expect(await core.codeOf(core.send('MoveNestedView', { viewId, newParentId }))).toBe(
      ErrorCode.InvalidParams,
    );
  }
  await core.send('MoveNestedView', { viewId: tree.id('B'), newParentId });
  await core.send('MoveNestedView', { viewId: tree.id('B'), newParentId: tree.workspaceId });
  expect(await tree.shown()).toBe('B A(Table)');
});

test('a page comes back from the trash with the table that it shows, wherever that lay', async () => {
  await tree.core.send('MoveNestedView', { viewId: table, newParentId: tree.id('B') });
  // The table lies in B, but only A shows it. Deleting A leaves it there; B then takes it along,
  // since a text in the trash keeps a table only when the deletion is for good.
  for (const name of ['A', 'B']) await tree.delete(name);
  expect(await tree.shown()).toBe('');
  await tree.core.send('RestoreTrashItem', { id: tree.id('A') });
  expect(await tree.shown()).toBe('A(Table)');
  // Removes B, the table's former parent, for good. The table now lies in A, so its rows must
  // survive.
  await tree.core.send('PermanentlyDeleteAllTrashItem');
  expect((await tree.core.send('GetDatabase', { value: table })).rows).toHaveLength(3);
});

test('a table outlives its old page also where the new one lies too deep to have pages', async () => {
  let deepest = tree.id('B');
  // Adds 88 pages, each in the one before. They share a name and tree.id picks the newest, so
  // 'Deep' means the lowest one, where homeIn falls back to the workspace.
  for (let level = 2; level < 90; level++) deepest = await tree.create('Deep', deepest);
  await takeAway('A');
  await show('Deep', table);
  await tree.delete('A');
  expect(await tree.shown()).toMatch(/^B\(Deep.*\) Table$/);
});

test('the next start takes a table out of the trash that an earlier version left there', async () => {
  const { viewId } = (await show('B', table)).items[0]!;
  // B shows a copy of its own, so no other text keeps the original, which goes to the trash with
  // A.
  await tree.delete('A');
  // Both texts showed the same table then.
  const store = tree.core.core.store!;
  // B's block now names the original and the copy is dropped, which leaves a shown table in the
  // trash.
  store.run('UPDATE blocks SET data = replace(data, ?, ?)', viewId, table);
  store.run('DELETE FROM views WHERE id = ?', viewId);
  expect(await tree.shown()).toBe('B');
  tree.core = await tree.core.reopen();
  await tree.core.send('GetUserProfile');
  expect(await tree.shown()).toBe('B(Table)');
  // Deletes A for good; the rows remain only if the table really left A's item in the trash.
  await tree.core.send('PermanentlyDeleteAllTrashItem');
  expect((await tree.core.send('GetDatabase', { value: table })).rows).toHaveLength(3);
});
