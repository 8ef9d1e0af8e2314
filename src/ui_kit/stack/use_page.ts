import { createContext, useContext, useEffect, useLayoutEffect, useRef } from 'react';
import { type Address, type PageAddress, readAddress } from './address.ts';
import type { Beginning } from './beginning.ts';
import type { CloseGuard, ClosingWork, KeptValue, Layer } from './layer.ts';
import type { Phase } from './stack_state.ts';

interface LayerPlace {
  readonly phase: Phase;
  readonly isOnTop: boolean;
}

interface HeldLayer {
  readonly layer: Layer;
  /** Called when the layer has arrived where its phase sends it. */
  readonly settle: () => void;
  /** Absent in what can't name the window. */
  readonly entitle?: (title: string) => void;
  /** Absent in what has no address. */
  readonly readdress?: (address: string) => void;
  /** Absent in what a reload doesn't open. */
  readonly keepBeginning?: (beginning: Beginning | undefined) => void;
  /** Absent in what a reload doesn't open. */
  readonly keep?: Page['keep'];
  /** Absent where there is no way back. */
  readonly holdOpen?: (end: () => void) => () => void;
}

/** The layer that holds an element. It stays the same, so reading it never draws anything again. */
export const LayerContext = createContext<HeldLayer | undefined>(undefined);
export const LayerPlaceContext = createContext<LayerPlace>({ phase: 'open', isOnTop: true });

export interface Page<T = unknown> extends PageAddress {
  /** Whether the value is awaited with which the page is closed. After a reload it never is. */
  readonly isAwaited: boolean;
  /** The `data-id` of what stood at its top before a reload, where it was scrolled. */
  readonly beginsAt: string | undefined;
  /** What an element had kept under this name before a reload. Whoever opens the page anew finds nothing. */
  readonly kept: <Value extends KeptValue>(name: string) => Value | undefined;
  /** Keeps what an element shows, such as the month of a calendar, until the function that it returns is called. */
  readonly keep: (name: string, value: KeptValue) => (() => void) | undefined;
  /** Closes the page, sheet, dialog or popover, and hands the value to whoever opened it. */
  readonly close: (value?: T) => Promise<boolean>;
  /** Closes it as Escape does: a new name that isn't stored yet is given up. */
  readonly giveUp: () => Promise<boolean>;
  /** Writes into the page's address what it shows now, so that a reload shows the same. */
  readonly readdress: (address: Address) => void;
}

/** The page, sheet, dialog or popover that holds the calling element. */
export function usePage<T = unknown>(): Page<T> {
  const held = useContext(LayerContext);
  if (!held) throw new Error('usePage works only inside a StackHost');
  const { layer, readdress, keep } = held;
  const made = useRef<Page<T> | undefined>(undefined);
  made.current ??= {
    ...readAddress(layer.address ?? '/'),
    isAwaited: layer.isAwaited,
    beginsAt: layer.beginning?.id,
    kept: <Value extends KeptValue>(name: string) => layer.kept?.[name] as Value | undefined,
    keep: (name, value) => keep?.(name, value),
    close: layer.close,
    giveUp: layer.giveUp,
    readdress: (address) => readdress?.(address),
  };
  return made.current;
}

/** Calls the window like the page that holds the element, so that tabs and the browser's history can be told apart. */
export function useWindowTitle(title: string): void {
  const held = useContext(LayerContext);
  useEffect(() => held?.entitle?.(title), [held, title]);
}

/** Where the layer of the calling element is: on its way in, open, or on its way out. */
export const usePlace = (): LayerPlace => useContext(LayerPlaceContext);

/** Whether nothing lies on top of the calling element's page. */
export const useIsOnTop = (): boolean => usePlace().isOnTop;

/** Closes the page when there is nothing left to show, but never from under another one. */
export function useCloseOnce(isGone: boolean): void {
  const page = usePage();
  const isOnTop = useIsOnTop();
  useEffect(() => {
    if (isGone && isOnTop) void page.close();
  }, [isGone, isOnTop, page]);
}

/** Lets a phone's "back" end what is open inside the page, such as a menu, before it closes the page. */
export function useBackEnds(isOpen: boolean, end: () => void): void {
  const holdOpen = useContext(LayerContext)?.holdOpen;
  const latest = useRef(end);
  useLayoutEffect(() => {
    latest.current = end;
  });
  useEffect(() => (isOpen ? holdOpen?.(() => latest.current()) : undefined), [isOpen, holdOpen]);
}

/** Asks before the page closes, by whatever road. It stays when the answer is false. */
export function useCloseGuard(guard: CloseGuard): void {
  const layer = useContext(LayerContext)?.layer;
  const latest = useRef(guard);
  useLayoutEffect(() => {
    latest.current = guard;
  });
  useEffect(() => {
    if (!layer) return;
    const ask: CloseGuard = () => latest.current();
    layer.guards.add(ask);
    return () => void layer.guards.delete(ask);
  }, [layer]);
}

/**
 * Saves what is unsaved when the page closes. The page leaves the screen at once; whoever opened it
 * gets the result when the work is done. Only a name or the like, which a button stores, can be given up.
 */
export function useClosingWork(work: ClosingWork): void {
  const layer = useContext(LayerContext)?.layer;
  const latest = useRef(work);
  useLayoutEffect(() => {
    latest.current = work;
  });
  useEffect(() => {
    if (!layer) return;
    const run: ClosingWork = (isGivenUp) => latest.current(isGivenUp);
    layer.closingWork.add(run);
    return () => void layer.closingWork.delete(run);
  }, [layer]);
}
