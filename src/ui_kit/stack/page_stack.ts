import { Store } from '~/base/store.ts';
import { focusedElement } from '~/platform/call_keyboard.ts';
import { t } from '../translations/index.ts';
import { plainAddress, readAddress } from './address.ts';
import type { Beginning } from './beginning.ts';
import { FocusPlace } from './focus_place.ts';
import { type HistoryEntry, HistoryLink, readEntry } from './history_link.ts';
import { type InnerStep, type KeptValue, Layer, type NewLayer } from './layer.ts';
import { findRoute, type PageMotion, type RouteTable } from './route_table.ts';
import {
  arrived,
  emptyStack,
  everyLayer,
  isOpen,
  layersOver,
  opened,
  openLayers,
  restored,
  retired,
  type SavedPages,
  type StackState,
  savedPages,
  startedWith,
  withTab,
} from './stack_state.ts';

/** Everything that is open, in one order. What was opened last closes first. */
export class PageStack extends Store<StackState> {
  #count = 0;
  /** Tells this launch's layers from those that an earlier one left in the browser's history. */
  readonly #launch = Date.now().toString(36);
  readonly #history: HistoryLink;
  /** Set while the entrance is on screen: the history is left alone until it has let the person in. */
  #isAtEntrance = false;
  #changes = 0;
  /** Whether the browser has already animated what closes now. What asks before it closes has its own animation. */
  #isDrawn = false;

  constructor(readonly table: RouteTable) {
    super(emptyStack);
    this.#history = new HistoryLink({
      ids: () => (this.#isAtEntrance ? [] : this.#steps.map(({ id }) => id)),
      entry: (count) => this.#entry(count),
      title: () => this.path.findLast(({ title }) => title)?.title ?? t('appName'),
      onMoved: (entry, isDrawn) => {
        this.#isDrawn = isDrawn;
        this.#follow(entry);
        this.#isDrawn = false;
      },
    });
    if (table.entrance === undefined) {
      this.resume(location.pathname + location.search);
    } else {
      this.#isAtEntrance = true;
      this.#show(startedWith(this.state, this.#page(table.entrance)));
    }
  }

  /** What is open, from the lowest up. */
  get path(): readonly Layer[] {
    return openLayers(this.state);
  }

  /** How often something has been opened or closed. */
  get changes(): number {
    return this.#changes;
  }

  get top(): Layer | undefined {
    return this.path.at(-1);
  }

  /** What can be pressed: what is on top, and what that leaves in reach. */
  get inReach(): readonly Layer[] {
    const { path } = this;
    return path.slice(path.findLastIndex(({ onPressBeneath }) => !onPressBeneath));
  }

  /** What "back" ends, one at a time, from the lowest up: the layers, each followed by what is open inside it. */
  get #steps(): readonly { id: string; layer: Layer; end: () => unknown }[] {
    return this.path.flatMap((layer) => [
      { id: layer.id, layer, end: () => layer.close() },
      ...layer.innerSteps.map(({ id, end }) => ({ id, layer, end })),
    ]);
  }

  /** Whether a phone's "back" has something to close. The pages at the entrance wait for an answer, and have no way back. */
  get canGoBack(): boolean {
    const { path, top } = this;
    if (top && top.innerSteps.length > 0) return true;
    return path.length > 1 && !(this.#isAtEntrance && top!.isPage);
  }

  /** Ends what was opened last. False when there is nothing to end or it would not close. */
  async goBack(): Promise<boolean> {
    const last = this.#steps.at(-1);
    return last !== undefined && (await last.end()) !== false;
  }

  /** Resolves once a reload would show what is open now. */
  readonly written = (): Promise<void> => this.#history.followed();

  dispose(): void {
    this.#history.close();
  }

  /** Opens the pages that were open before the reload, or else the given address. */
  resume(address: string): void {
    const entrance = this.path;
    this.#isAtEntrance = false;
    const saved = readEntry(history.state)?.saved as SavedPages | undefined;
    if (saved) this.#restore(saved);
    if (this.path.every((layer) => entrance.includes(layer))) this.#start(address);
    this.#retire(entrance, 'closing');
  }

  /** Opens something on top of all else. Resolves with what it is closed with. */
  open(newLayer: NewLayer): Layer {
    const layer = this.#make(newLayer);
    layer.returnFocusTo = this.#focusToReturnTo();
    this.#changes++;
    const isInTab = layer.address !== undefined && findRoute(this.table, layer.address).inTab === true;
    this.#show(opened(this.state, layer, isInTab));
    return layer;
  }

  push(address: string): Layer | undefined {
    if (this.#isTab(address)) {
      void this.go(address);
      return undefined;
    }
    return this.open(this.#pageOf(address));
  }

  /**
   * Closes a layer and everything opened on top of it, the topmost first. False when something that
   * was asked would not close.
   */
  readonly close = async (layer: Layer, value?: unknown): Promise<boolean> => {
    while (this.path.includes(layer)) {
      const top = this.top!;
      if (top.guards.size > 0 && !(await top.mayClose())) return false;
      if (top !== this.top) continue;
      if (this.#isFirstOfTab(top)) return false;
      if (top === layer && this.path.length === 1) {
        // Opened straight from a link, with nothing beneath: home is beneath everything.
        const home = this.table.tabs?.paths[0];
        if (home === undefined) return false;
        this.#start(home);
      }
      this.#retire([top], 'closing', top === layer ? value : undefined);
      if (top === layer) return true;
    }
    return false;
  };

  /** Leaves everything that is open for one page. */
  async go(address: string): Promise<boolean> {
    const { load } = findRoute(this.table, address);
    // If it fails, the page says so itself.
    if (load) await load().catch(() => {});
    const wasOpen = this.#isTab(address) ? layersOver(this.state, readAddress(address).path) : this.path;
    for (const layer of [...wasOpen].reverse()) {
      if (layer.guards.size > 0 && !(await layer.mayClose())) return false;
    }
    this.#isAtEntrance = false;
    if (this.#isTab(address)) {
      this.#start(address);
      this.#retire(wasOpen, 'closing');
      return true;
    }
    const everything = everyLayer(this.state)
      .filter(isOpen)
      .map(({ layer }) => layer);
    this.#show(opened(this.state, this.#page(address)));
    this.#retire(everything, 'replaced');
    this.#show({ ...this.state, tab: undefined, tabs: {} });
    return true;
  }

  /** Shows a tab as it was left. The tab that is already selected goes back to its first page. */
  async selectTab(path: string): Promise<void> {
    if (this.state.tab !== path) this.#start(path);
    else await layersOver(this.state, path)[0]?.close();
  }

  /** Gives a page the name that the window has while the page is open. */
  entitle(layer: Layer, title: string): void {
    layer.title = title;
    this.#history.follow();
  }

  /** Lets a reload open the page as it is now. */
  readdress(layer: Layer, address: string): void {
    // It may show something else by now.
    if (layer.address !== address) layer.beginning = undefined;
    layer.address = address;
    this.#history.follow();
  }

  /** Lets a reload begin the page where it is scrolled to. */
  keepBeginning(layer: Layer, beginning: Beginning | undefined): void {
    layer.beginning = beginning;
    this.#history.follow();
  }

  /** Keeps what an element of the layer shows, for a reload. Returns a function that ends this. */
  keep(layer: Layer, name: string, value: KeptValue): () => void {
    layer.kept = { ...layer.kept, [name]: value };
    this.#history.follow();
    return () => {
      const { [name]: _, ...others } = layer.kept ?? {};
      layer.kept = Object.keys(others).length > 0 ? others : undefined;
      this.#history.follow();
    };
  }

  /** Lets "back" end what is open inside a layer first. Answers with what to call when it has ended. */
  holdOpen(layer: Layer, end: () => void): () => void {
    const step: InnerStep = {
      id: `${this.#launch}-${++this.#count}`,
      end: () => {
        letGo();
        end();
      },
    };
    const letGo = () => {
      layer.innerSteps = layer.innerSteps.filter((each) => each !== step);
      this.#history.follow();
    };
    layer.innerSteps = [...layer.innerSteps, step];
    this.#history.follow();
    return letGo;
  }

  /** The layer has arrived where its phase sends it. */
  settle(layer: Layer): void {
    this.#show(arrived(this.state, layer));
  }

  #retire(leaving: readonly Layer[], phase: 'closing' | 'replaced', value?: unknown): void {
    if (leaving.length > 0) this.#changes++;
    this.#show(retired(this.state, leaving, phase));
    if (this.#isDrawn) for (const layer of leaving) this.settle(layer);
    for (const layer of leaving) void layer.finish(value);
  }

  #show(state: StackState): void {
    this.emit(state);
    this.#history.follow();
  }

  /** Puts one page at the bottom, without any motion. */
  #start(address: string): void {
    const page = () => this.#page(address);
    this.#show(
      this.#isTab(address)
        ? withTab(this.state, readAddress(address).path, page)
        : startedWith(this.state, page()),
    );
  }

  #isTab(address: string): boolean {
    return this.table.tabs?.paths.includes(readAddress(address).path) ?? false;
  }

  #isFirstOfTab(layer: Layer): boolean {
    return Object.values(this.state.tabs).some((tab) => tab[0]?.layer === layer);
  }

  #pageOf(address: string): NewLayer & { motion: PageMotion } {
    const route = findRoute(this.table, address);
    return {
      address: plainAddress(address),
      isPage: true,
      isWide: route.isWide ?? false,
      motion: route.motion ?? 'slide',
      draw: () => route.page(readAddress(address)),
      ...(route.closesByEscape && { onEscape: () => void this.top?.close() }),
    };
  }

  #page(address: string): Layer {
    return this.#make(this.#pageOf(address));
  }

  #make(layer: NewLayer, id = `${this.#launch}-${++this.#count}`): Layer {
    return new Layer(id, layer, this.close);
  }

  /** A layer that closes as another opens passes on the place to which the focus returns. */
  #focusToReturnTo(): FocusPlace | null {
    const focused = focusedElement();
    const id = focused?.closest('[data-layer]')?.getAttribute('data-layer');
    const leaving = this.state.layers.find(({ layer, phase }) => layer.id === id && phase === 'closing');
    if (leaving) return leaving.layer.returnFocusTo;
    return focused instanceof HTMLElement && focused !== document.body ? new FocusPlace(focused) : null;
  }

  #entry(count: number): { address: string; saved: SavedPages } {
    const within = new Set(this.#steps.slice(0, count).map(({ layer }) => layer));
    const address = [...within].findLast((layer) => layer.address !== undefined)?.address;
    return {
      address: address ?? plainAddress(location.pathname + location.search),
      saved: savedPages(this.state, within),
    };
  }

  #follow(entry: HistoryEntry | undefined): void {
    if (this.#isAtEntrance) return;
    const steps = this.#steps;
    if (entry === undefined) return;
    const isBack = entry.ids.length < steps.length && entry.ids.every((id, index) => steps[index]?.id === id);
    if (isBack) steps[entry.ids.length]!.end();
    else this.#restore(entry.saved as SavedPages);
  }

  #restore(saved: SavedPages): void {
    const { state, leaving } = restored(
      this.state,
      saved,
      (path) => this.#isTab(path),
      (address, id, beginning, kept) =>
        Object.assign(this.#make(this.#pageOf(address), id), { beginning, kept }),
    );
    this.#show(state);
    this.#retire(leaving, 'closing');
  }
}
