/*
 * Runs the blocs of the tree, the pages and the lists against a workspace held in memory, and
 * checks their states, the opened addresses and the messages shown. Before a test, a new workspace
 * and a started menu are put into shared variables. A test then adds events, lets them settle and
 * compares. Refusals are switched on by the name of the core event, and stay on until they are
 * allowed again.
 */
import { beforeEach, expect, test } from 'vitest';
import { services } from '~/base/services.ts';
import { send } from '~/bridge/dispatch.ts';
import type { CoreEvent } from '~/bridge/protocol/events.ts';
import { currentMessage, dismissMessage } from '~/ui_kit/message_bar/messages.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { FavoriteBloc } from './lists/favorite_bloc.ts';
import { RecentViewsBloc } from './lists/recent_views_bloc.ts';
import { TrashBloc, type TrashEvent } from './lists/trash_bloc.ts';
import { settled, WorkspaceInMemory } from './testing/workspace_in_memory.ts';
import { FolderBloc } from './tree/folder_bloc.ts';
import { MenuBloc } from './tree/menu_bloc.ts';
import { ViewBloc, type ViewEvent } from './views/view_bloc.ts';
import { type View, viewCacheKey } from './views/view_cache.ts';

let workspace: WorkspaceInMemory;
let menu: MenuBloc;
// The menu has read its tree before a test starts, so a snapshot of its state isn't disturbed by a
// first read that is still under way.
beforeEach(async () => {
  workspace = await WorkspaceInMemory.start();
  menu = new MenuBloc(workspace.id);
  menu.add({ type: 'initial' });
  await settled();
});

/**
 * Accepts whatever knows the 'initial' event and hands the same bloc back with its own type, so
 * that starting and naming it fit in one expression.
 */
async function begin<Started extends { add(event: { type: 'initial' }): void }>(
  bloc: Started,
): Promise<Started> {
  bloc.add({ type: 'initial' });
  await settled();
  return bloc;
}

const viewOf = (id: string | undefined): View | undefined => services.get(viewCacheKey).view(id ?? '');
const names = (ids: readonly string[]) => ids.map((id) => viewOf(id)?.name);

async function makePage(name: string): Promise<View> {
  const answer = await send('CreateView', { parentViewId: workspace.id, name });
  // A refusal here means that the set-up failed, so it ends the test at once instead of showing up
  // later as a puzzling comparison.
  if (answer.kind === 'failure') throw new Error(answer.failure.msg);
  await settled();
  return answer.value;
}

/** What the person is told, which then leaves the screen. */
function takeMessage(): string | undefined {
  const message = currentMessage();
  // Without this, a later call would return the old text again. The trash test counts on undefined
  // when nothing new was said.
  if (message) dismissMessage(message);
  return message?.text;
}

test('a new page is the first of the tree and opens; one made inside another is its last', async () => {
  menu.add({ type: 'createApp' });
  // A hasty thumb taps twice, and wants one page.
  menu.add({ type: 'createApp' });
  await settled();
  const [first] = menu.state.viewIds;
  expect(viewOf(first)?.name).toBe('Untitled');
  // The whole list of opened addresses is compared, so a second page from the second tap would
  // fail here.
  expect(workspace.pages.map(({ address }) => address)).toEqual([`/docs?id=${first}&title=Untitled`]);

  const bloc = await begin(new ViewBloc(viewOf(first)!));
  bloc.add({ type: 'createView', layoutType: ViewLayoutPB.Board });
  await settled();
  // The new page is the only child, so it is both the first and the last one. Its address is the
  // second that was opened, after that of the outer page.
  const inside = services.get(viewCacheKey).childIds(first!);
  expect(workspace.pages[1]?.address).toBe(`/board?id=${inside?.[0]}&title=Untitled`);
});

test('a tree that cannot be read says so, and can be read again', async () => {
  // Replaces the workspace from the set-up, so that the refusal is in place before the menu of
  // this one reads for the first time.
  workspace = await WorkspaceInMemory.start();
  workspace.core.refuse('ReadWorkspaceViews', ErrorCode.RocksdbIOError);
  const bloc = await begin(new MenuBloc(workspace.id));
  // A failed read ends the loading with the failure inside it, and leaves no ids. The same bloc
  // must recover from there by 'loadAgain'.
  expect(bloc.state).toMatchObject({ viewIds: [], loading: { successOrFail: { kind: 'failure' } } });
  workspace.core.allow('ReadWorkspaceViews');
  bloc.add({ type: 'loadAgain' });
  await settled();
  expect(names(bloc.state.viewIds)).toEqual(['Getting started']);
  expect(bloc.state.loading).toMatchObject({ successOrFail: { kind: 'success' } });
});

test('a page shows its new name, its mark and its folds, and keeps its name in the trash', async () => {
  const page = await makePage('Plans');
  const bloc = await begin(new ViewBloc(page));
  bloc.add({ type: 'rename', newName: 'Great plans' });
  await settled();
  bloc.add({ type: 'setIsExpanded', isExpanded: true });
  // Nothing is awaited between the event and this check: a fold has to show in the state at once,
  // beside the name that was stored before.
  expect(bloc.state).toMatchObject({ view: { name: 'Great plans' }, isExpanded: true });
  // Folding a page must not bring back the name that it had at first.
  bloc.add({ type: 'setIsExpanded', isExpanded: false });
  bloc.add({ type: 'delete' });
  await settled();
  // The page has left the tree by now, but its own bloc still has to show the last name and fold.
  expect(bloc.state).toMatchObject({ view: { name: 'Great plans' }, isExpanded: false });
  expect(names(menu.state.viewIds)).toEqual(['Getting started']);
});

// A row pairs a request that the core will refuse with the change that leads to it. The request's
// name also appears in the expected message, as in "No DeleteView."
test.each<[CoreEvent, ViewEvent]>([
  ['UpdateView', { type: 'rename', newName: 'Other' }],
  ['DeleteView', { type: 'delete' }],
  ['DuplicateView', { type: 'duplicate' }],
  ['ToggleFavorite', { type: 'toggleFavorite' }],
  ['CreateView', { type: 'createView', layoutType: ViewLayoutPB.Grid }],
  ['MoveNestedView', { type: 'move', from: { id: 'a' }, newParentId: 'b' }],
])('when the core refuses %s, the person is told why and nothing has changed', async (event, change) => {
  const bloc = await begin(new ViewBloc(await makePage('Plans')));
  // Taken after the page was made and its bloc has started, so that the change under test is the
  // only thing that could make a difference.
  const before = [bloc.state, menu.state];
  workspace.core.refuse(event, ErrorCode.RocksdbIOError);
  bloc.add(change);
  await settled();
  expect(takeMessage()).toBe(`No ${event}.`);
  expect([bloc.state, menu.state]).toEqual(before);
  // Duplicating and creating would open a page on success; a refusal must open none.
  expect(workspace.pages).toEqual([]);
});

test('a section folds for all who show it, and stays folded', async () => {
  // Two blocs of one section stand for two places that show it. The checks below follow without
  // waiting, so the fold has to reach the other bloc at once.
  const [one, other] = [await begin(new FolderBloc('personal')), await begin(new FolderBloc('personal'))];
  expect(one.state.isExpanded).toBe(true);
  one.add({ type: 'expandOrUnExpand' });
  expect(other.state.isExpanded).toBe(false);
  // With a value given, the event sets the fold instead of turning it over. The section is folded
  // already, and a mere toggle would open it again.
  other.add({ type: 'expandOrUnExpand', isExpanded: false });
  expect(one.state.isExpanded).toBe(false);
});

test('each favourite stands in the list once, and one that comes back from the trash at its end', async () => {
  const [a, b] = [await makePage('A'), await makePage('B')];
  const bloc = await begin(new FavoriteBloc());
  // These blocs never get 'initial': marking a page has to work without it.
  for (const page of [a, b]) new ViewBloc(page).add({ type: 'toggleFavorite' });
  await settled();
  // A is reported a second time although it is listed. The list has to stay A, B, with neither a
  // second A nor a new order.
  bloc.add({ type: 'didFavorite', favorite: [{ ...a, childViews: [], isFavorite: true }] });
  expect(names(bloc.state.viewIds)).toEqual(['A', 'B']);
  expect(viewOf(a.id)?.isFavorite).toBe(true);

  // Deleting A leaves B. Restoring A adds it behind B, so its old place in front is not kept.
  await send('DeleteView', { items: [a.id] });
  await settled();
  expect(names(bloc.state.viewIds)).toEqual(['B']);
  await send('RestoreTrashItem', { id: a.id });
  await settled();
  expect(names(bloc.state.viewIds)).toEqual(['B', 'A']);
  new ViewBloc(b).add({ type: 'toggleFavorite' });
  await settled();
  expect(names(bloc.state.viewIds)).toEqual(['A']);
});

test('the recent pages are the last 20, the newest first, each once', async () => {
  const bloc = await begin(new RecentViewsBloc());
  const pages: View[] = [];
  for (let count = 1; count <= 22; count++) pages.push(await makePage(`${count}`));
  // Pages 1 to 22 are opened one after the other, then pages[20], which is named 21, once more.
  // That gives 21, 22, 20, 19 and so on down to 3, which makes 20. Waiting for each request keeps
  // this order.
  for (const { id } of [...pages, pages[20]!])
    await send('UpdateRecentViews', { viewIds: [id], addInRecent: true });
  await settled();
  expect(names(bloc.state.viewIds).slice(0, 4)).toEqual(['21', '22', '20', '19']);
  expect(bloc.state.viewIds).toHaveLength(20);
  // A refused read must keep the list that was there, not empty it.
  workspace.core.refuse('ReadRecentViews', ErrorCode.RocksdbIOError);
  bloc.add({ type: 'fetchRecentViews' });
  await settled();
  expect(bloc.state.viewIds).toHaveLength(20);
});

test('what happens to a page in the trash is told when the core has done it', async () => {
  const bloc = await begin(new TrashBloc());
  // A is deleted before the unnamed page, so the unnamed one comes first in the list that is taken
  // apart below.
  for (const name of ['A', '']) await send('DeleteView', { items: [(await makePage(name)).id] });
  await settled();
  const [unnamed, a] = bloc.state.objects;
  expect([unnamed?.name, a?.name]).toEqual(['', 'A']);

  // The table is gone through twice: first with refusals, which must leave both pages in the
  // trash, then for real. A is put back and the unnamed page deleted, so the last two rows work on
  // an empty trash. These two tell nothing on success.
  const attempts: [CoreEvent, TrashEvent, told: string | undefined][] = [
    ['RestoreTrashItem', { type: 'putback', trash: a! }, 'A is restored'],
    ['PermanentlyDeleteTrashItem', { type: 'delete', trash: unnamed! }, 'Untitled is deleted'],
    ['RecoverAllTrashItems', { type: 'restoreAll' }, undefined],
    ['PermanentlyDeleteAllTrashItem', { type: 'deleteAll' }, undefined],
  ];
  for (const [event, change] of attempts) {
    workspace.core.refuse(event, ErrorCode.RocksdbIOError);
    bloc.add(change);
    await settled();
    expect(takeMessage()).toBe(`No ${event}.`);
    expect(bloc.state.objects).toHaveLength(2);
    // Lifts the refusal, or the same request would fail again in the second round.
    workspace.core.allow(event);
  }
  for (const [, change, told] of attempts) {
    bloc.add(change);
    await settled();
    expect(takeMessage()).toBe(told);
  }
  expect(bloc.state.objects).toEqual([]);
  // A stays in the tree at its end, as emptying the trash must not touch a page that was put back.
  expect(names(menu.state.viewIds)).toEqual(['Getting started', 'A']);
});
