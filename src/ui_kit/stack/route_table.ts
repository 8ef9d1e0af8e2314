import type { ReactNode } from 'react';
import { type PageAddress, readAddress } from './address.ts';

/**
 * How a page comes in: from the side, from below, by fading, or at once; `own` is for one whose parts bring
 * their own motion, and which leaves by fading.
 */
export type PageMotion = 'slide' | 'rise' | 'fade' | 'own' | 'none';

export interface Route {
  readonly page: (address: PageAddress) => ReactNode;
  /** 'slide' when left out. */
  readonly motion?: PageMotion;
  /** Brings what the page is drawn with. Whoever leaves everything for it stays where they are until then. */
  readonly load?: () => Promise<unknown>;
  /** Takes a wide window's whole width. Other pages keep a phone's. */
  readonly isWide?: boolean;
  /** Opens inside the selected tab, so that the tab bar stays in sight. Other pages cover it. */
  readonly inTab?: boolean;
  /** Serves what it lies over, as a sheet does: Escape closes it. */
  readonly closesByEscape?: boolean;
}

/** What the shell around the tabs is given: the selected tab, a way to change it, and the tab's pages. */
export interface TabShell {
  readonly selected: string;
  /** Shows a tab as it was left; the tab that is already selected goes back to its first page. */
  readonly select: (path: string) => void;
  readonly pages: ReactNode;
}

/** All pages of the app by their paths. The launch hands it to the `StackHost`. */
export interface RouteTable {
  readonly routes: Readonly<Record<string, Route>>;
  /** The routes that are the first pages of the tabs, in order, and the shell drawn around them. */
  readonly tabs?: { readonly paths: readonly string[]; readonly shell: (tabs: TabShell) => ReactNode };
  /**
   * The page that every launch begins with, whatever the address says. It finds out who is signed in
   * and then calls `resume`. Without one, the address opens at once.
   */
  readonly entrance?: string;
  /** Stands in for an address that no route has. */
  readonly missing: (address: PageAddress) => ReactNode;
}

export const findRoute = ({ routes, missing }: RouteTable, address: string): Route =>
  routes[readAddress(address).path] ?? { page: missing };
