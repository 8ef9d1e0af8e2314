/*
 * Runs the workspace's caches, lists and change functions against a core held in memory, which can
 * be told to refuse chosen events. Before each test a workspace is started and its page tree
 * loaded. A test then changes pages through the app's own functions or by `send`, waits with
 * `settled` where notifications must have arrived, and reads the outcome from the shared services,
 * the message bar or the addresses of opened pages. Expectations therefore cover what the core
 * reported back, not what the caller asked for.
 */
import { beforeEach, expect, test } from 'vitest';
import { services } from '~/base/services.ts';
import { send } from '~/bridge/dispatch.ts';
import type { CoreEvent } from '~/bridge/protocol/events.ts';
import { currentMessage, dismissMessage, dismissMessages } from '~/ui_kit/message_bar/messages.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { favoritesKey } from './lists/favorites.ts';
import { recentViewsKey } from './lists/recent_views.ts';
import { deletePageForGood, emptyTrash, restoreAllPages, restorePage, trashKey } from './lists/trash.ts';
import { createPage } from './pages/create_page.ts';
import { settled, WorkspaceInMemory } from './testing/workspace_in_memory.ts';
import { expandedViewsKey, unfoldDownTo } from './tree/expanded_views.ts';
import { loadPageTree } from './tree/load_page_tree.ts';
import { deletePage, duplicatePage, movePage, renamePage, toggleFavorite } from './views/change_page.ts';
import { placesOfNamesakes } from './views/places_of_namesakes.ts';
import { readAllViews } from './views/use_all_views.ts';
import { type View, ViewCache, viewCacheKey } from './views/view_cache.ts';

let workspace: WorkspaceInMemory;
beforeEach(async () => {
  workspace = await WorkspaceInMemory.start();
  // The tree has to be read first: until the workspace's child ids are known, `ViewCache` drops
  // notifications of its top level, and pages made later wouldn't appear there.
  await loadPageTree(workspace.id);
});

const viewOf = (id: string | undefined): View | undefined => services.get(viewCacheKey).view(id ?? '');
const names = (ids: readonly string[]) => ids.map((id) => viewOf(id)?.name);
/**
 * An unread tree and an empty one both give an empty list here, so a failed read has to be told
 * from its result.
 */
const topLevel = () => services.get(viewCacheKey).childIds(workspace.id) ?? [];

/**
 * Goes straight to the core and not through `createPage`, so that no page opens and
 * `workspace.pages` stays as it was. The record returned is the one from the moment of creation;
 * later names or flags have to be read with `viewOf`.
 */
async function makePage(name: string, parentViewId = workspace.id): Promise<View> {
  const answer = await send('CreateView', { parentViewId, name });
  if (answer.kind === 'failure') throw new Error(answer.failure.msg);
  await settled();
  return answer.value;
}

/** What the person is told, which then leaves the screen. */
function takeMessage(): string | undefined {
  const message = currentMessage();
  if (message) dismissMessage(message);
  return message?.text;
}

test('a new page is the first of the tree and opens; one made inside another is its last', async () => {
  const head = { parentViewId: workspace.id, index: 0 };
  // A hasty thumb taps twice, and wants one page.
  await Promise.race([createPage(head), createPage(head)]);
  // The race ends with the quicker of the two calls. Waiting on lets a second page show itself,
  // which would add another address to the list compared below.
  await settled();
  const [first] = topLevel();
  expect(viewOf(first)?.name).toBe('');
  expect(workspace.pages.map(({ address }) => address)).toEqual([`/docs?id=${first}&title=`]);

  void createPage({ parentViewId: first!, layout: ViewLayoutPB.Board });
  await settled();
  const inside = services.get(viewCacheKey).childIds(first!);
  expect(workspace.pages[1]?.address).toBe(`/board?id=${inside?.[0]}&title=`);
});

test('a tree that cannot be read says so, and can be read again', async () => {
  // A fresh start is needed because `loadWorkspace` doesn't ask the core again once the top level
  // is known, so the refusal would never be met.
  workspace = await WorkspaceInMemory.start();
  workspace.core.refuse('ReadWorkspaceViews', ErrorCode.RocksdbIOError);
  expect(await loadPageTree(workspace.id)).toMatchObject({ kind: 'failure' });
  expect(topLevel()).toEqual([]);
  workspace.core.allow('ReadWorkspaceViews');
  expect(await loadPageTree(workspace.id)).toMatchObject({ kind: 'success' });
  expect(names(topLevel())).toEqual(['Getting started']);
});

test('a page has its new name at once, and keeps it in the trash and when it comes back', async () => {
  const { id } = await makePage('Plans');
  const cache = services.get(viewCacheKey);
  // Being a favourite, the page can still be named by a favourites list after its deletion. `#put`
  // passes over records of pages in the trash; without that the page would be back among the known
  // ones.
  await toggleFavorite(id);
  await renamePage(id, 'Great plans');
  await settled();
  expect([viewOf(id)?.name, cache.viewInTrash(id)]).toEqual(['Great plans', undefined]);
  await deletePage(id);
  await settled();
  expect([viewOf(id), cache.viewInTrash(id)?.name]).toEqual([undefined, 'Great plans']);
  await restorePage(id);
  await settled();
  expect([viewOf(id)?.name, cache.viewInTrash(id)]).toEqual(['Great plans', undefined]);
});

test('a page in the trash is known also to those who ask for it later, and so is one below it', async () => {
  const parent = await makePage('Plans');
  const { id } = await makePage('Studio', parent.id);
  await deletePage(parent.id);
  // This cache starts after the deletion and has seen neither page. It can learn of them only from
  // the record that the refusal of `GetView` carries.
  const later = new ViewCache();
  for (const [pageId, name] of [
    [parent.id, 'Plans'],
    [id, 'Studio'],
  ] as const) {
    expect(await later.load(pageId)).toMatchObject({ kind: 'failure' });
    expect([later.view(pageId), later.viewInTrash(pageId)?.name]).toEqual([undefined, name]);
  }
  // Made outside the services, so it must stop listening to the core by itself.
  later.dispose();
});

test('nothing is said any more of a page in the trash that is back', async () => {
  dismissMessages();
  const [plans, notes] = [await makePage('Plans'), await makePage('Notes')];
  await deletePage(plans.id);
  await deletePage(notes.id);
  await restorePage(plans.id);
  expect(currentMessage()?.text).toBe('“Notes” moved to the trash');
  await restoreAllPages();
  expect(currentMessage()).toBeUndefined();
});

// Each row pairs an event with the change that sends it. The id handed over belongs to a page in
// the tree, even in the rows about the trash.
test.each<[CoreEvent, (id: string) => Promise<unknown>]>([
  ['UpdateView', (id) => renamePage(id, 'Other')],
  ['DeleteView', deletePage],
  ['DuplicateView', duplicatePage],
  ['ToggleFavorite', toggleFavorite],
  ['CreateView', (parentViewId) => createPage({ parentViewId })],
  ['MoveNestedView', (id) => movePage(id, { newParentId: 'b', prevId: undefined })],
  ['RestoreTrashItem', restorePage],
  ['PermanentlyDeleteTrashItem', deletePageForGood],
  ['RecoverAllTrashItems', restoreAllPages],
  ['PermanentlyDeleteAllTrashItem', emptyTrash],
])('when the core refuses %s, the person is told why and nothing has changed', async (event, change) => {
  const { id } = await makePage('Plans');
  dismissMessages();
  // Gives the trash one entry, so that a restoring or emptying that took effect despite the
  // refusal would show in the compared state.
  await deletePage((await makePage('Thrown away')).id);
  expect(takeMessage()).toBe('“Thrown away” moved to the trash');
  // Settles before it reads, so that a late notification counts as a change as well.
  const state = async () => {
    await settled();
    return [viewOf(id), topLevel(), services.get(trashKey).state];
  };
  await services.get(trashKey).load();
  const before = await state();
  workspace.core.refuse(event, ErrorCode.RocksdbIOError);
  await change(id);
  expect(takeMessage()).toBe(`No ${event}.`);
  expect(await state()).toEqual(before);
  expect(workspace.pages).toEqual([]);
});

test('what lies inside a page is in sight once all above it have unfolded', async () => {
  const travel = await makePage('Travel');
  const rome = await makePage('Rome', travel.id);
  await makePage('Notes');
  unfoldDownTo(rome.id);
  unfoldDownTo(workspace.id);
  expect(services.get(expandedViewsKey).state).toEqual({ [travel.id]: true, [rome.id]: true });
});

test('pages of one name are told apart by where they lie, as after a duplicate', async () => {
  const { id } = await makePage('Move');
  const rooms = await makePage('Rooms', id);
  await makePage('Kitchen', rooms.id);
  await makePage('Kitchen');
  await duplicatePage(id);
  await settled();
  const views = await readAllViews();
  const places = placesOfNamesakes(views);
  // `join` turns a missing place into nothing, so a name that occurs once and a namesake at the
  // top level both end after the colon.
  const shown = views.map(({ id, name }) => [name, places.get(id)].join(': ')).sort();
  expect(shown.filter((line) => !/started|Packing/.test(line))).toEqual([
    'Kitchen: ',
    'Kitchen: Move (copy) / Rooms',
    'Kitchen: Move / Rooms',
    'Move (copy): ',
    'Move: ',
    'Rooms: Move',
    'Rooms: Move (copy)',
  ]);
});

test('each favourite stands in the list once, and one that comes back from the trash at its end', async () => {
  const [a, b] = [await makePage('A'), await makePage('B')];
  const favorites = services.get(favoritesKey);
  for (const { id } of [a, b]) await toggleFavorite(id);
  await favorites.load();
  await settled();
  expect(names(favorites.state)).toEqual(['A', 'B']);
  expect(viewOf(a.id)?.isFavorite).toBe(true);

  await deletePage(a.id);
  await settled();
  expect(names(favorites.state)).toEqual(['B']);
  await restorePage(a.id);
  await settled();
  expect(names(favorites.state)).toEqual(['B', 'A']);
  await toggleFavorite(b.id);
  await settled();
  expect(names(favorites.state)).toEqual(['A']);
});

test('the recent pages are the last 20, the newest first, each once', async () => {
  const recent = services.get(recentViewsKey);
  const pages: View[] = [];
  for (let count = 1; count <= 22; count++) pages.push(await makePage(`${count}`));
  // Visits 1 to 22 in order, then 21 again. That moves 21 to the front without a second entry: 21,
  // 22, 20, 19 and so on down to 3, which makes 20, while 1 and 2 drop out.
  for (const { id } of [...pages, pages[20]!])
    await send('UpdateRecentViews', { viewIds: [id], addInRecent: true });
  await settled();
  expect(names(recent.state).slice(0, 4)).toEqual(['21', '22', '20', '19']);
  expect(recent.state).toHaveLength(20);
  // A refused read must leave the list that is already there.
  workspace.core.refuse('ReadRecentViews', ErrorCode.RocksdbIOError);
  await recent.load();
  expect(recent.state).toHaveLength(20);
});

test('pages leave the trash one by one or together, back into the tree or for good', async () => {
  const trash = services.get(trashKey);
  const ids: string[] = [];
  // `unshift` leaves the ids in the order D, C, B, A. Deleting them reversed puts A into the trash
  // first, so the trash, newest first, matches `ids`: `ids[3]` is A and `ids[2]` is B.
  for (const name of ['A', 'B', 'C', 'D']) ids.unshift((await makePage(name)).id);
  for (const id of [...ids].reverse()) await deletePage(id);
  const left = async () => {
    await settled();
    return trash.state.map(({ name }) => name);
  };
  expect(await left()).toEqual(['D', 'C', 'B', 'A']);
  await restorePage(ids[3]!);
  await deletePageForGood(ids[2]!);
  expect(await left()).toEqual(['D', 'C']);
  await restoreAllPages();
  expect(await left()).toEqual([]);
  expect(names(topLevel())).toEqual(['Getting started', 'A', 'C', 'D']);
  // D goes back into the trash alone, so emptying it must leave A and C in the tree.
  await deletePage(ids[0]!);
  await emptyTrash();
  expect(await left()).toEqual([]);
  expect(names(topLevel())).toEqual(['Getting started', 'A', 'C']);
});
