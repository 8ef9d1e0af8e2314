/*
 * Sends requests about deleting, restoring and removing pages to a core, and compares the
 * notifications it posts and the tree that is left. Cases given to `tellsAndShows` are written as
 * text: brackets hold the children of a page, and `deleted` names the pages that go into the trash
 * beforehand, in that order. The order matters, because a page deleted before its parent stays an
 * item of its own. Tests that need several requests, or look at lists and the store, build their
 * own `TestTree`.
 */
import { describe, expect, test } from 'vitest';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { tellsAndShows } from './testing/tells_and_shows.ts';
import { TestTree } from './testing/test_tree.ts';

tellsAndShows('DeleteView', {
  'takes all below a page along': {
    pages: 'A(B C(D) E)',
    // Only B stands before C among the present children of A, so `moveToTrash` counts index 1. D
    // goes along without an index, which is given just for the view that was asked for.
    request: (id) => ({ items: [id('C')] }),
    tells: ['MoveViewToTrash @C #1', 'MoveViewToTrash @D', 'UpdateChildViews @A -C', 'UpdateTrash @trash C'],
    shows: 'A(B E)',
  },
  'deletes several, one of them within another': {
    pages: 'A(B) C D',
    deleted: 'D',
    // A takes B with it, so `deleteViews` finds B already in an item and makes no second one. C is
    // told index 0, not 1, because A has left the top level by then. The list has the newest item
    // first: C, A, then D from before.
    request: (id) => ({ items: [id('A'), id('B'), id('C')] }),
    tells: [
      'MoveViewToTrash @A #0',
      'MoveViewToTrash @B',
      'MoveViewToTrash @C #0',
      'UpdateWorkspaceViews @workspace',
      'UpdateTrash @trash C A D',
    ],
    shows: '',
  },
});

tellsAndShows('RestoreTrashItem', {
  'puts a page back in its place': {
    pages: 'A B(C) D',
    deleted: 'B',
    // A page in the trash keeps its parent and place, so B returns between A and D. The message
    // for the topmost view carries its children, the one for C doesn't.
    request: (id) => ({ id: id('B') }),
    tells: [
      'RestoreView @B B(C)',
      'RestoreView @C C',
      'UpdateWorkspaceViews @workspace A B(C) D',
      'UpdateTrash @trash',
    ],
    shows: 'A B(C) D',
  },
  'restores the whole item when a page within it asks': {
    pages: 'A(B(C) D)',
    deleted: 'B',
    // C has no item of its own: its `trashItem` is that of B, so `itemWith` gives the item that
    // holds both.
    request: (id) => ({ id: id('C') }),
    tells: ['RestoreView @B B(C)', 'RestoreView @C C', 'UpdateChildViews @A +B(C)', 'UpdateTrash @trash'],
    shows: 'A(B(C) D)',
  },
  'leaves alone what was deleted before': {
    pages: 'A(B C)',
    deleted: 'B A',
    // B was deleted first. `viewsBelow` follows only views with the same `trashItem`, so the item
    // of A holds A and C but not B.
    request: (id) => ({ id: id('A') }),
    tells: [
      'RestoreView @A A(C)',
      'RestoreView @C C',
      'UpdateWorkspaceViews @workspace A(C)',
      'UpdateTrash @trash B',
    ],
    shows: 'A(C)',
  },
  'puts a page at the end of the top while its parent is in the trash': {
    pages: 'A(B) C',
    deleted: 'B A',
    // The parent A is still in the trash, so `takeFromTrash` moves B to the workspace with the
    // last place, after C.
    request: (id) => ({ id: id('B') }),
    tells: ['RestoreView @B B', 'UpdateWorkspaceViews @workspace C B', 'UpdateTrash @trash A'],
    shows: 'C B',
  },
});

tellsAndShows('RecoverAllTrashItems', {
  'puts every page back in its place': {
    pages: 'A(B) C',
    deleted: 'B C A',
    // Items come back newest first: A, C, B. A is therefore present when B looks for its parent;
    // in the opposite order B would end up at the top level. The top level is announced once after
    // all items, hence after the children of A.
    request: () => undefined,
    tells: [
      'RestoreView @A A',
      'RestoreView @C C',
      'RestoreView @B B',
      'UpdateChildViews @A +B',
      'UpdateWorkspaceViews @workspace A(B) C',
      'UpdateTrash @trash',
    ],
    shows: 'A(B) C',
  },
});

tellsAndShows('PermanentlyDeleteTrashItem', {
  'deletes an item with all that it holds': {
    pages: 'A(B) C D',
    deleted: 'A C',
    // Deleting A removes B too, so `remove` no longer finds B and skips it. Both ids are looked up
    // before anything is deleted, or B would be refused.
    request: (id) => ({ items: [{ id: id('A') }, { id: id('B') }] }),
    tells: ['DeleteView @A A', 'DeleteView @B B', 'UpdateTrash @trash C'],
    shows: 'D',
  },
});

tellsAndShows('PermanentlyDeleteAllTrashItem', {
  'empties the trash': {
    pages: 'A(B(C)) D E',
    deleted: 'B A D',
    // B was deleted before A and is an item of its own with C. The newest goes first: D, then A
    // alone, then B with C.
    request: () => undefined,
    tells: ['DeleteView @D D', 'DeleteView @A A', 'DeleteView @B B', 'DeleteView @C C', 'UpdateTrash @trash'],
    shows: 'E',
  },
});

test('deletes a part of an item for good, and keeps the rest', async () => {
  // B lies within the item of A. `viewInTrash` takes any such page, not just the topmost of an
  // item, so B and C can go while A and D stay restorable.
  const tree = await TestTree.of('A(B(C) D)', 'A');
  expect(await tree.told('PermanentlyDeleteTrashItem', { items: [{ id: tree.id('B') }] })).toEqual([
    'DeleteView @B B',
    'DeleteView @C C',
    'UpdateTrash @trash A',
  ]);
  await tree.core.send('RecoverAllTrashItems');
  expect(await tree.shown()).toBe('A(D)');
});

test('keeps what was deleted before a parent that is gone for good', async () => {
  // C went first and is its own item, so deleting A for good removes A and B but not C. Its parent
  // B is then gone, and C returns to the end of the top level, after D.
  const tree = await TestTree.of('A(B(C)) D', 'C A');
  await tree.core.send('PermanentlyDeleteTrashItem', { items: [{ id: tree.id('A') }] });
  expect(await tree.told('RestoreTrashItem', { id: tree.id('C') })).toEqual([
    'RestoreView @C C',
    'UpdateWorkspaceViews @workspace D C',
    'UpdateTrash @trash',
  ]);
});

test('takes deleted pages off every list; a favourite returns to the end of its own', async () => {
  const tree = await TestTree.of('A(B) C');
  const { core } = tree;
  const ids = ['B', 'C', 'A'].map((name) => tree.id(name));
  // B becomes a favourite before C. The order is reversed at the end, when B returns from the
  // trash.
  await core.send('ToggleFavorite', { items: ids.slice(0, 2) });
  await core.send('UpdateRecentViews', { viewIds: ids, addInRecent: true });
  await core.send('SetLatestView', { value: tree.id('B') });

  expect(await tree.told('DeleteView', { items: [tree.id('A')] })).toEqual([
    'MoveViewToTrash @A #0',
    'MoveViewToTrash @B',
    'UpdateWorkspaceViews @workspace C*',
    'UnfavoriteView @favorite B',
    'UpdateRecentViews @recent_views C',
    'UpdateTrash @trash A',
  ]);
  expect((await core.send('ReadFavorites')).items.map(({ name }) => name)).toEqual(['C']);

  // `putInTrash` clears `recent` and the latest view but leaves `favorite`, which is how
  // `takeBack` knows that B has to join the favourites again.
  expect(await tree.told('RestoreTrashItem', { id: tree.id('A') })).toEqual([
    'RestoreView @A A(B*)',
    'RestoreView @B B*',
    'UpdateWorkspaceViews @workspace A(B*) C*',
    'FavoriteView @favorite B*',
    'UpdateTrash @trash',
  ]);
  expect((await core.send('ReadFavorites')).items.map(({ name }) => name)).toEqual(['C', 'B']);
  // Restoring brings back neither the recent views nor the latest view, which was B.
  expect((await core.send('ReadRecentViews')).items.map(({ name }) => name)).toEqual(['C']);
  expect((await core.send('GetCurrentWorkspaceSetting')).latestView).toBeUndefined();
});

test('lists the trash with its times, and keeps it over a restart', async () => {
  // C is deleted before its parent B and so gets its own entry in the list.
  const tree = await TestTree.of('A B(C)', 'A C B');
  const core = await tree.core.reopen();
  const { items } = await core.send('ListTrashItems');
  expect(items.map(({ name }) => name)).toEqual(['B', 'C', 'A']);
  for (const { createTime, modifiedTime } of items) {
    expect(modifiedTime).toBeGreaterThanOrEqual(createTime);
    // The stored times are in seconds, `Date.now()` in milliseconds. `modifiedTime` is the time of
    // deletion.
    expect(Math.abs(Number(modifiedTime) - Date.now() / 1000)).toBeLessThan(60);
  }
});

describe('a page in the trash', () => {
  test('still opens', async () => {
    const tree = await TestTree.of('A', 'A');
    await tree.core.send('OpenDocument', { documentId: tree.id('A') });
  });

  test('is refused everywhere else, and nothing changes', async () => {
    const tree = await TestTree.of('A(B) C', 'A');
    const { core } = tree;
    const id = tree.id('B');
    // B is in the trash only because A was deleted. The last two requests name the present page C
    // first: `deleteViews` looks up all ids before it moves one, so C must stay where it is.
    const refused = [
      core.send('GetView', { value: id }),
      core.send('CreateView', { parentViewId: id }),
      core.send('UpdateView', { viewId: id, name: 'x' }),
      core.send('UpdateViewIcon', { viewId: id }),
      core.send('DuplicateView', { id }),
      core.send('MoveNestedView', { viewId: id, newParentId: tree.workspaceId }),
      core.send('MoveNestedView', { viewId: tree.id('C'), newParentId: id }),
      core.send('DeleteView', { items: [tree.id('C'), id] }),
      core.send('ToggleFavorite', { items: [tree.id('C'), id] }),
    ];
    for (const answer of refused)
      await expect(answer).rejects.toThrow('RecordNotFound: This page is in the trash.');
    expect(core.takeNotifications()).toEqual([]);
    expect(await tree.shown()).toBe('C');
  });
});

test('takes the contents of deleted pages with them, and the pages of table rows', async () => {
  const tree = await TestTree.of('A');
  const { core } = tree;
  const parentViewId = tree.id('A');
  const first = await core.send('CreateView', { parentViewId, name: 'Table', layout: ViewLayoutPB.Grid });
  const { value: database_id } = await core.send('GetDatabaseId', { value: first.id });
  // A second view of the same database, so that the table outlives the deletion of its first view.
  const further = await core.send('CreateView', {
    parentViewId,
    name: 'Board',
    layout: ViewLayoutPB.Board,
    meta: { database_id },
  });
  const { rows } = await core.send('GetDatabase', { value: first.id });
  const viewId = rows[0]!.documentId;
  // Makes the page of a row. It has no parent and so no place in the tree, but can have pages
  // below it.
  await core.send('CreateOrphanView', { viewId });
  const inner = await core.send('CreateView', { parentViewId: viewId, name: 'Below the row' });
  // The page has to go into the trash first, since `PermanentlyDeleteTrashItem` refuses a page
  // that isn't there.
  const deleteForGood = async (id: string) => {
    await core.send('DeleteView', { items: [id] });
    await core.send('PermanentlyDeleteTrashItem', { items: [{ id }] });
  };

  await deleteForGood(first.id);
  expect((await core.send('GetDatabase', { value: further.id })).rows).toHaveLength(rows.length);
  await core.send('OpenDocument', { documentId: inner.id });
  // Succeeds only while the page is present, and gives the last deletion a favourite to take away.
  await core.send('ToggleFavorite', { items: [inner.id] });

  // No view of the database is left now, so its rows go, with their pages and what lies below
  // those.
  await deleteForGood(further.id);
  const told = core.takeNotificationNames();
  expect(told).toContain('DidUnfavoriteView @favorite');
  expect(told).toContain(`DidDeleteView @${viewId}`);
  const { RecordNotFound } = ErrorCode;
  expect(await core.codeOf(core.send('GetDatabase', { value: further.id }))).toBe(RecordNotFound);
  for (const documentId of [viewId, inner.id]) {
    expect(await core.codeOf(core.send('OpenDocument', { documentId }))).toBe(RecordNotFound);
  }
  // Counts in the store itself, where leftovers would show that no request reports. Only page A
  // may remain.
  expect(core.core.store!.value<number>('SELECT count(*) FROM views')).toBe(1);
  expect(core.core.store!.value<number>('SELECT count(DISTINCT document_id) FROM blocks')).toBe(1);
});

test('refuses to restore or delete for good what is not in the trash', async () => {
  const tree = await TestTree.of('A B', 'B');
  const [present, deleted] = [tree.id('A'), tree.id('B')];
  const { core } = tree;
  for (const id of [present, 'nothing', '']) {
    expect(await core.codeOf(core.send('RestoreTrashItem', { id }))).toBe(ErrorCode.RecordNotFound);
    // The valid id comes first on purpose: all ids are checked before the first deletion, so B
    // must survive the refusal.
    const removal = core.send('PermanentlyDeleteTrashItem', { items: [{ id: deleted }, { id }] });
    expect(await core.codeOf(removal)).toBe(ErrorCode.RecordNotFound);
  }
  expect((await core.send('ListTrashItems')).items).toHaveLength(1);
});
