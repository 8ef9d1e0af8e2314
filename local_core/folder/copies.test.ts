/*
 * Checks what DuplicateView does to the tree and to the contents of the copied pages. The first
 * cases compare drawn trees and the messages sent; the later tests work on a TestTree by hand,
 * since they look into blocks, table rows and ids.
 */
import { expect, test } from 'vitest';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { insert } from '../document/testing/test_document.ts';
import type { TestCore } from '../testing/test_core.ts';
import { tellsAndShows } from './testing/tells_and_shows.ts';
import { TestTree } from './testing/test_tree.ts';

// Brackets hold the pages below a page. E is deleted before the request and so turns up in neither
// A nor its copy.
tellsAndShows('DuplicateView', {
  'copies a page with all below it, right behind the original': {
    pages: 'A(B C(D E)) F',
    deleted: 'E',
    // What else the screens know of the page may be out of date.
    request: (id) => ({ id: id('A'), name: 'Old name', parentViewId: 'nothing' }),
    tells: ['UpdateWorkspaceViews @workspace A A (copy)(B C(D)) F'],
    shows: 'A(B C(D)) A (copy)(B C(D)) F',
  },
  'copies a page within another': {
    pages: 'A(B C)',
    // Below another page, only the new child is announced, where a copy at the top of the
    // workspace has the whole level sent.
    request: (id) => ({ id: id('B') }),
    tells: ['UpdateChildViews @A +B (copy)'],
    shows: 'A(B B (copy) C)',
  },
});

test("doesn't copy marks", async () => {
  const tree = await TestTree.of('A(B)');
  const items = [tree.id('A'), tree.id('B')];
  await tree.core.send('ToggleFavorite', { items });
  await tree.core.send('UpdateRecentViews', { viewIds: items, addInRecent: true });
  await tree.core.send('DuplicateView', { id: tree.id('A') });
  // A star marks a favourite. copyView sets `favorite` and `recent` to null, so the copies have no
  // star and the recent views remain the two originals.
  expect(await tree.shown()).toBe('A*(B*) A (copy)(B)');
  expect((await tree.core.send('ReadRecentViews')).items).toHaveLength(2);
});

/** Writes a block at the top of a page. */
async function write(core: TestCore, documentId: string, data: object): Promise<void> {
  const { pageId } = await core.send('OpenDocument', { documentId });
  // The fixed id 'a' is what readBlock looks for, in a copy as well as in the original.
  const block = insert('a', pageId, '', { data: JSON.stringify(data) });
  await core.send('ApplyAction', { documentId, actions: [block] });
}

async function readBlock(core: TestCore, documentId: string): Promise<unknown> {
  return JSON.parse((await core.send('OpenDocument', { documentId })).blocks.a!.data);
}

test('lets copies speak of copies, and forgets reminders', async () => {
  const tree = await TestTree.of('A(B C) D');
  const { core } = tree;
  const [a, b, c, d] = ['A', 'B', 'C', 'D'].map((name) => tree.id(name));
  const mention = (more: object) => ({ insert: '$', attributes: { mention: more } });
  // Only real references may change in a copy. The id of B inside plain text stays, and so does
  // the mention of D, which isn't copied. Of the date mention, the copy loses `reminder_id` and
  // `reminder_option` but keeps the date and the null. Members left undefined vanish in
  // JSON.stringify.
  const data = (parent_id?: string, view_id?: string, page_id?: string, reminder?: object) => ({
    view_id,
    parent_id,
    delta: [
      { insert: `page_id ${b}` },
      mention({ type: 'page', page_id }),
      mention({ type: 'page', page_id: d }),
      mention({ type: 'date', date: '2027-05-05', ...reminder, include_time: null }),
    ],
  });
  const original = data(a, b, c, { reminder_id: 'r', reminder_option: 'atTimeOfEvent' });
  await write(core, a!, original);
  await core.send('DuplicateView', { id: a });

  // The copy stands right behind A, so it is at index 1 and D has moved on to 2.
  const { id, childViews } = (await core.send('ReadCurrentWorkspace')).views[1]!;
  expect(await readBlock(core, id)).toEqual(data(id, childViews[0]!.id, childViews[1]!.id));
  // Writing in the copy must leave the original's block as it was, so the two can't share
  // contents.
  await write(core, id, { delta: [{ insert: 'Changed' }] });
  expect(await readBlock(core, a!)).toEqual(original);
});

test('copies tables with the pages of their rows, and what lies below these', async () => {
  const tree = await TestTree.of('A(B)');
  const { core } = tree;
  const table = await core.send('CreateView', {
    parentViewId: tree.id('A'),
    name: 'Table',
    layout: ViewLayoutPB.Grid,
  });
  const rowsOf = async (value: string) => (await core.send('GetDatabase', { value })).rows;
  const rowPage = (await rowsOf(table.id))[1]!.documentId;
  await core.send('CreateOrphanView', { viewId: rowPage });
  const inner = await core.send('CreateView', { parentViewId: rowPage, name: 'Inner' });
  // This page is reached only through its row, and it speaks of a page elsewhere in the copied
  // tree and of one below itself. Both ids can be replaced only if copyView has found all views
  // before it copies the documents.
  await write(core, rowPage, { page_id: tree.id('B'), view_id: inner.id });

  await core.send('DuplicateView', { id: tree.id('A') });
  // B was there before the table was created, so its copy comes first.
  const [copyOfB, copyOfTable] = (await core.send('ReadCurrentWorkspace')).views[1]!.childViews;
  const [first, second, third] = await rowsOf(copyOfTable!.id);
  const [copyOfInner] = (await core.send('GetView', { value: second!.documentId })).childViews;
  expect(copyOfInner).toMatchObject({ name: 'Inner', parentViewId: second!.documentId });
  expect(copyOfInner!.id).not.toBe(inner.id);
  expect(await readBlock(core, second!.documentId)).toEqual({
    page_id: copyOfB!.id,
    view_id: copyOfInner!.id,
  });
  // Three rows in each table, each with a row id and a document id, make 2 * 3 * 2 = 12 different
  // ids if none is shared.
  const ids = [...(await rowsOf(table.id)), first!, second!, third!].flatMap(({ id, documentId }) => [
    id,
    documentId,
  ]);
  expect(new Set(ids).size).toBe(12);
});
