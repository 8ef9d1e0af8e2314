/*
 * Checks the lists beside the tree: favourites, recent pages and the page that was open last. Each
 * test builds a small tree from a string, in which brackets hold a page's children, then compares
 * the notifications and what is read afterwards. The steps within a test build on each other, so
 * their order matters.
 */
import { expect, test } from 'vitest';
import { tellsAndShows } from './testing/tells_and_shows.ts';
import { TestTree } from './testing/test_tree.ts';

tellsAndShows('ToggleFavorite', {
  'marks pages': {
    pages: 'A(B) C',
    // The notification names the pages in the order of the request, not in that of the tree.
    request: (id) => ({ items: [id('C'), id('B')] }),
    tells: ['FavoriteView @favorite C* B*'],
    shows: 'A(B*) C*',
  },
  'does nothing for nothing': { pages: 'A', request: () => ({ items: [] }), tells: [], shows: 'A' },
});

test('flips each favourite, and reads them in the order of marking', async () => {
  const tree = await TestTree.of('A B C(D)');
  const toggle = (...names: string[]) =>
    tree.told('ToggleFavorite', { items: names.map((name) => tree.id(name)) });
  await toggle('C', 'A', 'D');
  // C is marked already, so it loses its mark while B gains one. New marks are told first,
  // although C was named first.
  expect(await toggle('C', 'B')).toEqual(['FavoriteView @favorite B*', 'UnfavoriteView @favorite C']);
  tree.core = await tree.core.reopen();
  const { items } = await tree.core.send('ReadFavorites');
  expect(items.map(({ name }) => name)).toEqual(['A', 'D', 'B']);
});

test('keeps the last fifty recent pages, and tells only of real changes', async () => {
  const tree = await TestTree.of('A B C');
  const recent = async () =>
    (await tree.core.send('ReadRecentViews')).items.map(({ name }) => name).join(' ');
  const update = (addInRecent: boolean, ...names: string[]) =>
    tree.told('UpdateRecentViews', { viewIds: names.map((name) => tree.id(name)), addInRecent });

  expect(await update(true, 'A', 'B', 'C')).toEqual(['UpdateRecentViews @recent_views A B C']);
  // A page that is already listed moves to the end, where the newest lies.
  expect(await update(true, 'A')).toEqual(['UpdateRecentViews @recent_views B C A']);
  expect(await update(true, 'A')).toEqual([]);
  expect(await update(false, 'B')).toEqual(['UpdateRecentViews @recent_views C A']);
  expect(await update(false, 'B')).toEqual([]);
  expect(await tree.told('UpdateRecentViews', { viewIds: ['nothing'], addInRecent: true })).toEqual([]);
  expect(await recent()).toBe('C A');

  const many = Array.from({ length: 55 }, (_, index) => `P${index}`);
  for (const name of many) await tree.create(name);
  await update(true, ...many);
  // C, A and 55 more make 57, so the oldest seven go: C, A and P0 to P4.
  expect(await recent()).toBe(many.slice(5).join(' '));
});

test('remembers the view that was open last', async () => {
  const tree = await TestTree.of('A B');
  const latest = async () => (await tree.core.send('GetCurrentWorkspaceSetting')).latestView?.name;
  await tree.core.send('SetLatestView', { value: tree.id('A') });
  expect(await latest()).toBe('A');
  await tree.core.send('SetLatestView', { value: 'TrashStack' });
  expect(await latest()).toBeUndefined();
  await tree.core.send('CreateView', { parentViewId: tree.id('B'), name: 'C', setAsCurrent: true });
  expect(await latest()).toBe('C');
});
