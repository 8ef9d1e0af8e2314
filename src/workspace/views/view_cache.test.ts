/*
 * Runs the view cache against a workspace in memory and compares what it holds with what the core
 * answers. One test takes random steps and checks the whole tree and three lists afterwards; the
 * others pin down single promises, such as which records stay the same objects and how often the
 * core is asked. Changes go to the core through `send`, and the cache has to learn of them by
 * itself. That is why `settled` comes before nearly every expectation.
 */
import { beforeEach, expect, test } from 'vitest';
import { services } from '~/base/services.ts';
import { fc } from '~/base/testing/chance.ts';
import { send } from '~/bridge/dispatch.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import type { ViewPB } from '~proto/folder_pb.ts';
import { favoritesKey } from '../lists/favorites.ts';
import { recentViewsKey } from '../lists/recent_views.ts';
import { trashKey } from '../lists/trash.ts';
import { settled, WorkspaceInMemory } from '../testing/workspace_in_memory.ts';
import { type ViewCache, viewCacheKey } from './view_cache.ts';

let workspace: WorkspaceInMemory;
let cache: ViewCache;
// The cache is fetched anew for each test, after the workspace has started, so no test sees the
// pages of another.
beforeEach(async () => {
  workspace = await WorkspaceInMemory.start();
  cache = services.get(viewCacheKey);
  await cache.loadWorkspace(workspace.id);
});

/**
 * Waits until things have settled, so that the cache can already be asked for the new page when
 * this returns.
 */
async function create(name: string, parentViewId = workspace.id): Promise<string> {
  const view = await send('CreateView', { parentViewId, name });
  await settled();
  return view.kind === 'success' ? view.value.id : '';
}
const names = (parentId = workspace.id) => cache.childIds(parentId)?.map((id) => cache.view(id)?.name);

/** The tree below a page, from the cache or from an answer of the core. */
const treeOf = (views: readonly ViewPB[]): unknown[] =>
  views.map(({ childViews, ...view }) => ({ ...view, children: treeOf(childViews) }));
/**
 * Gives the same shape as `treeOf`, so the two can be compared directly. A list that the cache
 * doesn't know becomes undefined, while `treeOf` has an empty array for a page without children. A
 * list that was never loaded therefore fails the comparison.
 */
const cachedTree = (parentId: string): unknown[] | undefined =>
  cache.childIds(parentId)?.map((id) => ({ ...cache.view(id), children: cachedTree(id) }));

/**
 * Only casts: a failure gives undefined, and reading a field of that ends the test with an error.
 */
const value = <T>(result: { kind: string; value?: T }): T => result.value as T;
const ids = (items: readonly { id: string }[]) => items.map(({ id }) => id);

/**
 * The two numbers aren't ids. They are turned into pages only when the step is taken, because the
 * pages that exist depend on the steps before it.
 */
type Step = readonly [kind: keyof typeof steps, which: number, where: number];

/** Each does something to some page; what the core refuses changes nothing. */
const steps = {
  create: (_page: string, where: string) =>
    send('CreateView', { parentViewId: where, name: 'New', index: 1 }),
  rename: (page: string, where: string) => send('UpdateView', { viewId: page, name: `as ${where}` }),
  setIcon: (page: string) => send('UpdateViewIcon', { viewId: page, icon: { value: '🌱' } }),
  moveInto: (page: string, where: string) => send('MoveNestedView', { viewId: page, newParentId: where }),
  // Looks up the parent in the cache at the moment of sending. In a hasty run that may already be
  // out of date, and the core then has to decide.
  moveBehind: (page: string, where: string) =>
    send('MoveNestedView', {
      viewId: page,
      newParentId: cache.view(where)?.parentViewId ?? '',
      prevViewId: where,
    }),
  duplicate: (page: string) => send('DuplicateView', { id: page }),
  mark: (page: string) => send('ToggleFavorite', { items: [page] }),
  open: (page: string) => send('UpdateRecentViews', { viewIds: [page], addInRecent: true }),
  delete: (page: string) => send('DeleteView', { items: [page] }),
  // Takes the first item of the trash. It has to ask for the list first, so in a hasty run the
  // steps after it may be sent before the restoring itself.
  restore: async () =>
    send('RestoreTrashItem', { id: value(await send('ListTrashItems'))?.items[0]?.id ?? '' }),
  restoreAll: () => send('RecoverAllTrashItems'),
  emptyTrash: () => send('PermanentlyDeleteAllTrashItem'),
};

const someSteps = fc.array(
  fc.tuple(
    fc.constantFrom(...(Object.keys(steps) as (keyof typeof steps)[])),
    fc.nat({ max: 30 }),
    fc.nat({ max: 30 }),
  ),
  { minLength: 5, maxLength: 25 },
);

test('after whatever happens, the cache and the lists say what a fresh read says', async () => {
  // Runs once for each random sequence. `isHasty` decides whether a step waits for the answer to
  // the one before it.
  const check = async (taken: readonly Step[], isHasty: boolean) => {
    // `beforeEach` runs only once for the whole test, so each sequence has to clear the services
    // and start a workspace of its own.
    await services.reset();
    workspace = await WorkspaceInMemory.start();
    cache = services.get(viewCacheKey);
    await cache.loadWorkspace(workspace.id);
    const favorites = services.get(favoritesKey);
    const recent = services.get(recentViewsKey);
    const trash = services.get(trashKey);
    // The lists are loaded before anything happens. What they show at the end must come from
    // following the changes, not from a late first read.
    for (const list of [favorites, recent, trash]) void list.load();
    const top = await create('Top');
    const inner = await create('Inner', top);
    for (const name of ['A', 'B', 'C']) await create(name, inner);

    // Collects the ids from the cache as it stands now. The workspace itself is always among them,
    // so the list is never empty and the remainder below has a divisor of at least one.
    const pages = () => {
      const found: string[] = [];
      const add = (id: string) => {
        found.push(id);
        cache.childIds(id)?.forEach(add);
      };
      add(workspace.id);
      return found;
    };
    for (const [kind, which, where] of taken) {
      const all = pages();
      // The remainder fits any number to the pages that exist. At the start there are six ids: the
      // workspace, Top, Inner, A, B and C. So 8 gives index 2, which is Inner, and 30 gives index
      // 0, the workspace.
      const done = steps[kind](all[which % all.length]!, all[where % all.length]!);
      if (!isHasty) await done;
    }
    // In a hasty run requests are still on their way here, and comparing now would set a
    // half-updated cache against a finished core.
    await settled();

    expect(cachedTree(workspace.id)).toEqual(
      treeOf(value(await send('ReadWorkspaceViews', { value: workspace.id })).items),
    );
    expect(favorites.state).toEqual(ids(value(await send('ReadFavorites')).items));
    // The list runs in the opposite order to the core's answer and ends after 20, so the answer is
    // turned round before it is cut.
    expect(recent.state).toEqual(
      ids(value(await send('ReadRecentViews')).items)
        .reverse()
        .slice(0, 20),
    );
    expect(trash.state).toEqual(value(await send('ListTrashItems')).items);
  };
  await fc.assert(fc.asyncProperty(someSteps, fc.boolean(), check), { numRuns: 40 });
});

test('a new name changes one record and no list', async () => {
  const page = await create('Plans');
  const sibling = await create('Diary');
  // Holds on to the objects themselves. The `toBe` checks below compare identity, so even an equal
  // copy would fail: it would make elements that watch the list or the sibling draw again for
  // nothing.
  const [list, other, version] = [cache.childIds(workspace.id), cache.view(sibling), cache.treeVersion];
  await send('UpdateView', { viewId: page, name: 'Great plans' });
  await settled();
  expect(cache.view(page)?.name).toBe('Great plans');
  expect(cache.childIds(workspace.id)).toBe(list);
  expect(cache.view(sibling)).toBe(other);
  expect(cache.treeVersion).toBe(version);
});

test('a new name inside a page asks the core nothing; a new order is read', async () => {
  const parent = await create('Plans');
  const [a, b] = [await create('A', parent), await create('B', parent)];
  // Counted after the pages are made, since creating them may have asked for views too.
  const asked = workspace.core.requestsOf('GetView').length;
  await send('UpdateView', { viewId: a, name: 'Apples' });
  await settled();
  expect(workspace.core.requestsOf('GetView')).toHaveLength(asked);
  // Moving A behind B within the same parent changes only the order, from A, B to B, A. The new
  // name given before must survive the reading of that order.
  await send('MoveNestedView', { viewId: a, newParentId: parent, prevViewId: b });
  await settled();
  expect(names(parent)).toEqual(['B', 'Apples']);
});

test('a page opened by its address is read once and followed, though its parent is unknown', async () => {
  const page = await create('Far away', await create('Plans'));
  const inside = await create('Inside', page);
  // A second cache that hasn't loaded the workspace, so it knows nothing of the parent.
  // `ViewCache` is imported only as a type, which is why the class is taken from the existing
  // instance.
  const fresh = new (cache.constructor as typeof ViewCache)();
  await fresh.load(page);
  await send('UpdateView', { viewId: page, name: 'Near' });
  await settled();
  expect(await fresh.load(page)).toMatchObject({ value: { name: 'Near' } });
  await send('DeleteView', { items: [page] });
  await settled();
  // A page in the trash must not be answered from what was cached earlier.
  expect(await fresh.load(page)).toMatchObject({ failure: { code: ErrorCode.RecordNotFound } });
  await send('RestoreTrashItem', { id: page });
  await settled();
  // No `load` comes between the restoring and this line, so the cache has to bring back the record
  // and the list of children by itself.
  expect(fresh.view(page)?.name).toBe('Near');
  expect(fresh.childIds(page)).toEqual([inside]);
  // Created by hand rather than through the services, so it has to be disposed of by hand as well.
  fresh.dispose();
});

test('a page without a name is called by its first words, once the writing pauses', async () => {
  const page = await create('');
  const named = await create('Plans');
  const asked = workspace.core.requestsOf('GetView').length;
  // Both pages get the same text. The named one is there to show that writing in it causes no
  // request.
  for (const documentId of [page, named]) {
    const { pageId } = value(await send('OpenDocument', { documentId }))!;
    for (const word of ['M', 'Mi', 'Milk']) {
      // The block keeps its id through all three actions, as when one paragraph is being typed.
      const block = { id: 'a', ty: 'paragraph', data: JSON.stringify({ delta: [{ insert: word }] }) };
      await send('ApplyAction', { documentId, actions: [{ payload: { block, parentId: pageId } }] });
    }
  }
  // The cache waits for a pause in the writing, so the expectation is tried again until the words
  // arrive.
  await expect.poll(() => cache.view(page)?.firstWords).toBe('Milk');
  // Three changes to the unnamed page lead to a single request. One for each change would give
  // three more, and one for the named page would raise the count as well.
  expect(workspace.core.requestsOf('GetView')).toHaveLength(asked + 1);
});
