import type { ReactNode } from 'react';

/** What a page finds in its address: ids and plain values, never live objects, so that a reload works. */
export interface PageAddress {
  readonly path: string;
  readonly parameters: URLSearchParams;
}

/** How a page comes in: from the side, from below, by fading, or at once. */
export type PageMotion = 'slide' | 'rise' | 'fade' | 'none';

export interface Route {
  readonly path: string;
  readonly page: (address: PageAddress) => ReactNode;
  /** 'slide' when left out. */
  readonly motion?: PageMotion;
  /** Opens inside the selected tab, so that the tab bar stays in sight. Other pages cover it. */
  readonly inTab?: boolean;
}

/** What the shell around the tabs is given: the selected tab, a way to change it, and the tab's pages. */
export interface TabShell {
  readonly selected: string;
  /** Shows a tab as it was left; the tab that is already selected goes back to its first page. */
  readonly select: (path: string) => void;
  readonly pages: ReactNode;
}

/** All pages of the app. The launch hands it to the `StackHost`. */
export interface RouteTable {
  readonly routes: readonly Route[];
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

export function readAddress(address: string): PageAddress {
  const { pathname, searchParams } = new URL(address, 'http://here');
  return { path: pathname, parameters: searchParams };
}

/** An address from its path and its parameters; those that are undefined are left out. */
export function addressOf(path: string, parameters: Record<string, string | undefined> = {}): string {
  const given = Object.entries(parameters).filter(
    (entry): entry is [string, string] => entry[1] !== undefined,
  );
  return given.length === 0 ? path : `${path}?${new URLSearchParams(given)}`;
}

export const findRoute = (table: RouteTable, address: string): Route => {
  const { path } = readAddress(address);
  return table.routes.find((route) => route.path === path) ?? { path, page: table.missing };
};
