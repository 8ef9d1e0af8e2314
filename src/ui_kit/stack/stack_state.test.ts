/*
 * Checks the functions that make one stack state from another, without drawing anything. The
 * states below are built on each other and shared by the tests, which works because each function
 * returns a new state. `look` flattens a state into strings, so that order and phases can be
 * compared at once.
 */
import { expect, test } from 'vitest';
import { Layer } from './layer.ts';
import {
  arrived,
  emptyStack,
  layersOver,
  opened,
  openLayers,
  restored,
  retired,
  type ShownLayer,
  type StackState,
  savedPages,
  startedWith,
  withTab,
} from './stack_state.ts';

/** Pages have an address, sheets have none. */
const layer = (id: string) =>
  new Layer(
    id,
    { ...(id.startsWith('/') && { address: id }), draw: () => null, isPage: true, motion: 'none' },
    async () => true,
  );
/**
 * Made once, since the functions under test compare layers by identity.
 */
const [home, folder, page, sheet, other] = ['/home', '/folder', '/page', 'sheet', '/other'].map(layer) as [
  Layer,
  Layer,
  Layer,
  Layer,
  Layer,
];

const listed = (list: readonly ShownLayer[]) =>
  list.map(({ layer, phase }) => (phase === 'open' ? layer.id : `${layer.id} ${phase}`));
/**
 * Selected tab, its pages, a bar, then what covers the tabs. Pages of other tabs don't show up
 * here.
 */
const look = ({ tab, tabs, layers }: StackState) => [
  tab,
  ...listed(tabs[tab!] ?? []),
  '|',
  ...listed(layers),
];

const atHome = withTab(emptyStack, '/home', () => home);
const inFolder = arrived(opened(atHome, folder, true), folder);
/**
 * Opened without `isInTab`, so it lies over the tabs.
 */
const onPage = arrived(opened(inFolder, page), page);

test('a page of a tab opens inside it, unless something covers the tabs', () => {
  expect(look(opened(atHome, folder, true))).toEqual(['/home', '/home', '/folder opening', '|']);
  expect(look(opened(onPage, other, true))).toEqual([
    '/home',
    '/home',
    '/folder',
    '|',
    '/page',
    '/other opening',
  ]);
  expect(openLayers(onPage)).toEqual([home, folder, page]);
  expect(layersOver(onPage, '/home')).toEqual([folder, page]);
  // This tab has no pages yet, so only what covers the tabs counts.
  expect(layersOver(onPage, '/favorite')).toEqual([page]);
});

test('a tab that was left is shown as it was', () => {
  const away = withTab(inFolder, '/favorite', () => other);
  expect(look(away)).toEqual(['/favorite', '/other', '|']);
  // `/new` is never made, as the tab already has a list.
  expect(withTab(away, '/home', () => layer('/new')).tabs['/home']).toEqual(inFolder.tabs['/home']);
});

test('what closes is drawn until it has gone, what is replaced until its successor is there', () => {
  const closing = retired(onPage, [page], 'closing');
  expect(openLayers(closing)).toEqual([home, folder]);
  expect(look(closing).at(-1)).toBe('/page closing');
  expect(look(arrived(closing, page)).at(-1)).toBe('|');

  const replaced = retired(opened(startedWith(emptyStack, page), other), [page], 'replaced');
  // A replaced page stays even when its own motion ends; only the arrival of the opening one
  // removes it.
  expect(look(arrived(replaced, page))).toEqual([undefined, '|', '/page replaced', '/other opening']);
  expect(look(arrived(replaced, other))).toEqual([undefined, '|', '/other']);
});

test('saved pages open again, those that are still there as they are', () => {
  const away = withTab(opened(onPage, sheet), '/favorite', () => other);
  // `/page` is left out because it isn't in the set, the sheet because it has no address. `/home`
  // isn't selected, so its pages are saved regardless.
  const saved = savedPages(away, new Set([other]));
  expect(saved).toEqual({
    tab: '/favorite',
    tabs: {
      '/home': [
        ['/home', '/home'],
        ['/folder', '/folder'],
      ],
      '/favorite': [['/other', '/other']],
    },
    layers: [],
  });

  const isTab = (path: string) => path === '/home';
  // The id shows which pages were made anew.
  const make = (address: string, id: string) => layer(`${address} as ${id}`);
  // The folder was saved nowhere, so it moves on top with the sheet, both to be closed. `other`
  // doesn't leave, since its tab is kept.
  const back = restored(away, savedPages(onPage, new Set([home, page])), isTab, make);
  expect(look(back.state)).toEqual(['/home', '/home', '|', '/page', '/folder', 'sheet opening']);
  expect(back.leaving).toEqual([folder, sheet]);

  // Nothing is known in an empty stack, so `make` is called for all three.
  const afterReload = restored(emptyStack, savedPages(onPage, new Set([home, folder, page])), isTab, make);
  expect(openLayers(afterReload.state).map(({ id }) => id)).toEqual([
    '/home as /home',
    '/folder as /folder',
    '/page as /page',
  ]);
  // The tab that was selected isn't there any more.
  expect(look(restored(emptyStack, saved, isTab, make).state)).toEqual([undefined, '|']);
});
