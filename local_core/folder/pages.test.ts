/*
 * Checks how pages are made, changed, moved, read and refused, through requests to the core. The
 * cases given to `tellsAndShows` start from a tree written as a string, send one request, and
 * compare both the notifications and the tree that results. The longer tests below them send
 * several requests in a row, where each step relies on the state that the earlier ones left.
 */
import { describe, expect, test } from 'vitest';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { ViewIconTypePB, ViewLayoutPB } from '~proto/folder_pb.ts';
import { type Ids, tellsAndShows } from './testing/tells_and_shows.ts';
import { TestTree } from './testing/test_tree.ts';

const workspace = (id: Ids) => id('workspace');

// A change at the top tells the whole new list of the workspace's pages, while a change within a
// page tells just the child concerned: `+` for a new one, `~` for a changed one, `-` for one that
// left.
tellsAndShows('CreateView', {
  'puts a page last': {
    pages: 'A B',
    request: (id) => ({ parentViewId: workspace(id), name: 'C' }),
    tells: ['UpdateWorkspaceViews @workspace A B C'],
    shows: 'A B C',
  },
  'puts a page at an index': {
    pages: 'A(B C)',
    // The index counts the present children: 1 looks up the first of them, B, and puts D right
    // behind it.
    request: (id) => ({ parentViewId: id('A'), name: 'D', index: 1 }),
    tells: ['UpdateChildViews @A +D'],
    shows: 'A(B D C)',
  },
  'puts a page first': {
    pages: 'A B',
    request: (id) => ({ parentViewId: workspace(id), name: 'C', index: 0 }),
    tells: ['UpdateWorkspaceViews @workspace C A B'],
    shows: 'C A B',
  },
  'takes an index that is too large for the end': {
    pages: 'A B',
    // There is no ninth page to lie behind, so the new one goes to the end instead of being
    // refused.
    request: (id) => ({ parentViewId: workspace(id), name: 'C', index: 9 }),
    tells: ['UpdateWorkspaceViews @workspace A B C'],
    shows: 'A B C',
  },
});

tellsAndShows('UpdateView', {
  'renames a page at the top': {
    pages: 'A(B) C',
    request: (id) => ({ viewId: id('A'), name: 'D' }),
    tells: ['UpdateView @D D', 'UpdateWorkspaceViews @workspace D C'],
    shows: 'D(B) C',
  },
  'renames a page within another, also to nothing': {
    pages: 'A(B(C))',
    // An empty name is still a given name, because `UpdateView` leaves the name alone just when it
    // is undefined.
    request: (id) => ({ viewId: id('B'), name: '' }),
    tells: ['UpdateView @', 'UpdateChildViews @A ~'],
    shows: 'A((C))',
  },
});

tellsAndShows('UpdateViewIcon', {
  'tells the page and its parent': {
    pages: 'A(B)',
    request: (id) => ({ viewId: id('B'), icon: { ty: ViewIconTypePB.Emoji, value: '🌱' } }),
    tells: ['UpdateView @B B', 'UpdateChildViews @A ~B'],
    shows: 'A(B)',
  },
});

tellsAndShows('MoveNestedView', {
  'puts a page behind a sibling': {
    pages: 'A(B C D)',
    request: (id) => ({ viewId: id('B'), newParentId: id('A'), prevViewId: id('C') }),
    tells: ['UpdateChildViews @A ~B', 'UpdateView @B B'],
    shows: 'A(C B D)',
  },
  'puts a page first': {
    pages: 'A B C(D)',
    // Without `prevViewId` there is nothing to lie behind, which means the first place.
    request: (id) => ({ viewId: id('C'), newParentId: workspace(id) }),
    tells: ['UpdateWorkspaceViews @workspace C A B', 'UpdateView @C C'],
    shows: 'C(D) A B',
  },
  'moves a branch from the top into a page': {
    pages: 'A(B) C(D)',
    // A move to another parent tells the old parent, then the new one with the whole branch, then
    // the page itself.
    request: (id) => ({ viewId: id('C'), newParentId: id('A'), prevViewId: id('B') }),
    tells: ['UpdateWorkspaceViews @workspace A', 'UpdateChildViews @A +C(D)', 'UpdateView @C C'],
    shows: 'A(B C(D))',
  },
  'moves a branch to the top': {
    pages: 'A(B(C) D) E',
    request: (id) => ({ viewId: id('B'), newParentId: workspace(id), prevViewId: id('A') }),
    tells: ['UpdateChildViews @A -B', 'UpdateWorkspaceViews @workspace A B(C) E', 'UpdateView @B B'],
    shows: 'A(D) B(C) E',
  },
  'puts a page last when it was dropped on itself': {
    pages: 'A B C',
    // A page can't lie behind itself, so this `prevViewId` counts as unusable and the page goes
    // last.
    request: (id) => ({ viewId: id('A'), newParentId: workspace(id), prevViewId: id('A') }),
    tells: ['UpdateWorkspaceViews @workspace B C A', 'UpdateView @A A'],
    shows: 'B C A',
  },
  'puts a page last when it was dropped behind a stranger': {
    pages: 'A(B C) D',
    // D lies at the top and not in A, so it gives no place among A's children, and B goes last.
    request: (id) => ({ viewId: id('B'), newParentId: id('A'), prevViewId: id('D') }),
    tells: ['UpdateChildViews @A ~B', 'UpdateView @B B'],
    shows: 'A(C B) D',
  },
});

test('keeps the order through any number of moves to one place', async () => {
  const tree = await TestTree.of('A B C');
  // Every move asks for a place right behind A, so the room between A and its next sibling would
  // run out if places were never spread anew. Each move swaps B and C, and after an even number of
  // them the first order is back.
  for (let i = 0; i < 150; i++) {
    // The last character is the last page, since all names have one letter and nothing is nested
    // here.
    const last = (await tree.shown()).at(-1)!;
    const move = { newParentId: tree.workspaceId, prevViewId: tree.id('A') };
    await tree.core.send('MoveNestedView', { viewId: tree.id(last), ...move });
  }
  expect(await tree.shown()).toBe('A B C');
});

test('answers a page with everything below it, in order', async () => {
  const tree = await TestTree.of('A(B(D E) C)');
  const icon = { ty: ViewIconTypePB.Emoji, value: '🌱' };
  await tree.core.send('UpdateViewIcon', { viewId: tree.id('B'), icon });
  const { childViews, ...page } = await tree.core.send('GetView', { value: tree.id('A') });
  expect(page).toMatchObject({ name: 'A', parentViewId: tree.workspaceId, layout: ViewLayoutPB.Document });
  expect(page.icon).toBeUndefined();
  // The time is in seconds, so the clock's milliseconds are divided; a minute of difference is
  // allowed for slow runs.
  expect(Math.abs(Number(page.createTime) - Date.now() / 1000)).toBeLessThan(60);
  expect(childViews.map(({ name }) => name)).toEqual(['B', 'C']);
  expect(childViews[0]).toMatchObject({ icon, childViews: [{ name: 'D' }, { name: 'E' }] });

  // An icon with an empty value takes the icon away, even though its type is still sent.
  await tree.core.send('UpdateViewIcon', { viewId: tree.id('B'), icon: { ...icon, value: '' } });
  expect((await tree.core.send('GetView', { value: tree.id('B') })).icon).toBeUndefined();
});

test("makes a row's page once and keeps it out of every list", async () => {
  const { core, workspaceId } = await TestTree.of('A');
  const page = { viewId: 'row page', name: 'Notes', layout: ViewLayoutPB.Document };
  const made = await core.send('CreateOrphanView', page);
  expect(made).toMatchObject({ id: 'row page', name: 'Notes', parentViewId: '' });
  const { pageId } = await core.send('OpenDocument', { documentId: 'row page' });
  // The second request gets the page that is there, under its old name; 'Other' is dropped. The
  // same `pageId` below shows that the document wasn't made anew either.
  expect(await core.send('CreateOrphanView', { ...page, name: 'Other' })).toEqual(made);
  expect((await core.send('OpenDocument', { documentId: 'row page' })).pageId).toBe(pageId);
  await core.send('UpdateRecentViews', { viewIds: ['row page'], addInRecent: true });
  // The page has no parent, so it doesn't enter the recent pages even when it is asked for by its
  // id.
  expect((await core.send('ReadRecentViews')).items).toEqual([]);
  expect((await core.send('ReadWorkspaceViews', { value: workspaceId })).items).toHaveLength(1);
  expect(core.takeNotificationNames()).toEqual([]);
});

test('changes the layout of a table, but never makes a table of a text', async () => {
  const { core, workspaceId } = await TestTree.of('A');
  const { id } = await core.send('CreateView', {
    parentViewId: workspaceId,
    name: 'Table',
    layout: ViewLayoutPB.Grid,
  });
  const changed = await core.send('UpdateView', { viewId: id, layout: ViewLayoutPB.Board });
  expect(changed.layout).toBe(ViewLayoutPB.Board);
  // The table began as a grid, so this shows that the change of layout also leaves it with the
  // groups that a board needs.
  expect((await core.send('GetGroups', { value: id })).items.length).toBeGreaterThan(0);
  const text = core.send('UpdateView', { viewId: id, layout: ViewLayoutPB.Document });
  expect(await core.codeOf(text)).toBe(ErrorCode.InvalidParams);
});

describe('refuses', () => {
  const { RecordNotFound, InvalidParams, NotSupportYet } = ErrorCode;
  const grid = ViewLayoutPB.Grid;
  // Each row holds the title, the expected code and the request. A field that is left out of a
  // request arrives as its default, so 'no page at all' asks for an empty id. The empty
  // description is refused as well, since being present is what counts.
  test.each<[string, ErrorCode, (tree: TestTree) => Promise<unknown>]>([
    ['an unknown page', RecordNotFound, ({ core }) => core.send('GetView', { value: 'nothing' })],
    ['no page at all', RecordNotFound, ({ core }) => core.send('UpdateView', { name: 'x' })],
    ['an unknown parent', RecordNotFound, ({ core }) => core.send('CreateView', { parentViewId: 'nothing' })],
    [
      'a branch within itself',
      InvalidParams,
      (tree) => tree.core.send('MoveNestedView', { viewId: tree.id('A'), newParentId: tree.id('C') }),
    ],
    [
      'first contents',
      NotSupportYet,
      ({ core, workspaceId }) =>
        core.send('CreateView', { parentViewId: workspaceId, initialData: new Uint8Array(1) }),
    ],
    [
      'a further view of no table',
      RecordNotFound,
      ({ core, workspaceId }) =>
        core.send('CreateView', {
          parentViewId: workspaceId,
          layout: grid,
          meta: { database_id: 'nothing' },
        }),
    ],
    [
      'a description',
      NotSupportYet,
      (tree) => tree.core.send('UpdateView', { viewId: tree.id('A'), desc: '' }),
    ],
  ])('%s', async (_, code, request) => {
    const tree = await TestTree.of('A(B(C))');
    expect(await tree.core.codeOf(request(tree))).toBe(code);
    expect(tree.core.takeNotifications()).toEqual([]);
    // The tree must be as before even when the refusal comes late: for 'a further view of no
    // table', `CreateView` has already inserted the view when the unknown table is noticed.
    expect(await tree.shown()).toBe('A(B(C))');
  });
});

test('lets no page lie so deep that the tree could no longer be read', async () => {
  const tree = await TestTree.of('A(B) C');
  const { core } = tree;
  const tooDeep = async (request: Promise<unknown>) =>
    (await core.codeOf(request)) === ErrorCode.InvalidParams;
  let deepest = tree.id('C');
  // The workspace counts as one of the 90 levels and C as the second, so 88 pages fit below C.
  // Later attempts are refused, and `deepest` then stays at the last page that was made.
  for (let i = 0; i < 150; i++) {
    const page = core.send('CreateView', { parentViewId: deepest, name: 'D' });
    deepest = await page.then(({ id }) => id).catch(() => deepest);
  }
  expect(await tooDeep(core.send('CreateView', { parentViewId: deepest }))).toBe(true);
  // A brings B along and so needs two levels, where there isn't room for even one.
  expect(await tooDeep(core.send('MoveNestedView', { viewId: tree.id('A'), newParentId: deepest }))).toBe(
    true,
  );

  // A page that comes back to a parent which has moved down meanwhile.
  await tree.delete('B');
  const { parentViewId } = await core.send('GetView', { value: deepest });
  // Deleting the deepest page frees one level, which A can take, as B is in the trash and no
  // longer counts.
  await core.send('DeleteView', { items: [deepest] });
  await core.send('MoveNestedView', { viewId: tree.id('A'), newParentId: parentViewId });
  await core.send('RestoreTrashItem', { id: tree.id('B') });
  // A now lies on the last level, so B has no room below its old parent and comes back at the top,
  // behind C.
  expect(await tree.shown()).toMatch(/^C\(D.*A\)+ B$/);
});
