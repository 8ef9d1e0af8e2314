import type { Beginning } from './beginning.ts';
import type { Kept, Layer } from './layer.ts';

/**
 * opening and closing: on its way in or out. replaced: closed, but drawn until the page that took its
 * place has come in.
 */
export type Phase = 'opening' | 'open' | 'closing' | 'replaced';
export interface ShownLayer {
  readonly layer: Layer;
  readonly phase: Phase;
}
type Shown = readonly ShownLayer[];

/** The stack as it is drawn, from the lowest up: the selected tab's pages, then what covers the tabs. */
export interface StackState {
  readonly tab: string | undefined;
  readonly tabs: Readonly<Record<string, Shown>>;
  readonly layers: Shown;
}

export const emptyStack: StackState = { tab: undefined, tabs: {}, layers: [] };

export const isOpen = ({ phase }: ShownLayer) => phase === 'opening' || phase === 'open';
const still = (layer: Layer): ShownLayer => ({ layer, phase: 'open' });

export const everyLayer = ({ tabs, layers }: StackState): Shown => [...Object.values(tabs).flat(), ...layers];

/** What is open, from the lowest up. */
export const openLayers = ({ tab, tabs, layers }: StackState): readonly Layer[] =>
  [...(tab === undefined ? [] : (tabs[tab] ?? [])), ...layers].filter(isOpen).map(({ layer }) => layer);

/** All that would lie over a tab's first page if the tab were selected. */
export const layersOver = (state: StackState, tab: string): readonly Layer[] =>
  openLayers({ ...state, tab, tabs: { [tab]: state.tabs[tab]?.slice(1) ?? [] } });

const changeEach = ({ tab, tabs, layers }: StackState, change: (list: Shown) => Shown): StackState => ({
  tab,
  tabs: Object.fromEntries(Object.entries(tabs).map(([name, list]) => [name, change(list)])),
  layers: change(layers),
});

const withoutReplaced = (list: Shown) => list.filter(({ phase }) => phase !== 'replaced');

/** Opens a layer on top of all else: in the selected tab if it belongs there and nothing covers the tabs. */
export function opened(state: StackState, layer: Layer, isInTab = false): StackState {
  const { tab, tabs, layers } = state;
  const shown: ShownLayer = { layer, phase: 'opening' };
  return isInTab && tab !== undefined && !layers.some(isOpen)
    ? { ...state, tabs: { ...tabs, [tab]: [...(tabs[tab] ?? []), shown] } }
    : { ...state, layers: [...layers, shown] };
}

/** Puts a page beneath all that covers the tabs, without any motion. */
export const startedWith = (state: StackState, page: Layer): StackState => ({
  ...state,
  layers: [still(page), ...state.layers],
});

/** Selects a tab, which shows what was open in it, or else its first page. */
export const withTab = (state: StackState, tab: string, firstPage: () => Layer): StackState => ({
  ...state,
  tab,
  tabs: state.tabs[tab] ? state.tabs : { ...state.tabs, [tab]: [still(firstPage())] },
});

/** Sends layers on their way out. They are drawn until they have `arrived`. */
export const retired = (
  state: StackState,
  leaving: readonly Layer[],
  phase: 'closing' | 'replaced',
): StackState =>
  changeEach(state, (list) =>
    (phase === 'closing' ? withoutReplaced(list) : list).map((shown) =>
      leaving.includes(shown.layer) ? { layer: shown.layer, phase } : shown,
    ),
  );

/** The layer has arrived where its phase sends it: it is open, or gone. */
export function arrived(state: StackState, layer: Layer): StackState {
  const phase = everyLayer(state).find((shown) => shown.layer === layer)?.phase;
  if (phase === 'closing') {
    return changeEach(state, (list) => list.filter((shown) => shown.layer !== layer));
  }
  if (phase !== 'opening') return state;
  return changeEach(state, (list) =>
    withoutReplaced(list).map((shown) => (shown.layer === layer ? still(layer) : shown)),
  );
}

type SavedPage = readonly [id: string, address: string, beginning?: Beginning | undefined, kept?: Kept];
/** The pages that a reload, or a step forward, can open again. */
export interface SavedPages {
  readonly tab?: string | undefined;
  readonly tabs: Readonly<Record<string, readonly SavedPage[]>>;
  readonly layers: readonly SavedPage[];
}

/** Of the open layers, only those in `within` are saved; of the tabs that aren't selected, all. */
export function savedPages({ tab, tabs, layers }: StackState, within: ReadonlySet<Layer>): SavedPages {
  const save = (list: Shown, isSelected = true) =>
    list.flatMap(({ layer, phase }): SavedPage[] => {
      const { id, address, beginning, kept } = layer;
      if (address === undefined || !isOpen({ layer, phase }) || (isSelected && !within.has(layer))) return [];
      if (kept) return [[id, address, beginning, kept]];
      return [beginning ? [id, address, beginning] : [id, address]];
    });
  return {
    tab,
    tabs: Object.fromEntries(Object.entries(tabs).map(([name, list]) => [name, save(list, name === tab)])),
    layers: save(layers),
  };
}

/**
 * Shows saved pages. Those that are still there stay as they are, `make` makes the others. Whatever else was open
 * lies on top, and is to be closed.
 */
export function restored(
  state: StackState,
  saved: SavedPages,
  isTab: (path: string) => boolean,
  make: (address: string, id: string, beginning: Beginning | undefined, kept: Kept | undefined) => Layer,
): { readonly state: StackState; readonly leaving: readonly Layer[] } {
  const before = everyLayer(state);
  const known = new Map(before.map(({ layer }) => [layer.id, layer]));
  const open = ([id, address, ...left]: SavedPage) =>
    still(known.get(id) ?? make(address, id, left[0], left[1]));
  const tabs = { ...state.tabs };
  for (const [tab, pages] of Object.entries(saved.tabs)) {
    if (isTab(tab) && pages.length > 0) tabs[tab] = pages.map(open);
  }
  const tab = saved.tab !== undefined && tabs[saved.tab] ? saved.tab : undefined;
  const layers = saved.layers.map(open);
  const staying = new Set(everyLayer({ tab, tabs, layers }).map(({ layer }) => layer));
  const leaving = before.filter((shown) => isOpen(shown) && !staying.has(shown.layer));
  return {
    state: { tab, tabs, layers: [...layers, ...leaving] },
    leaving: leaving.map(({ layer }) => layer),
  };
}
