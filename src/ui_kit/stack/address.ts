/**
 * The paths of all pages, each with the names of the parameters that its page reads. The kit knows none:
 * the launch declares them beside its route table, so that an address without a page fails the type check.
 */
// biome-ignore lint/suspicious/noEmptyInterface: it is filled elsewhere
export interface PagePaths {}

export type PagePath = keyof PagePaths;
/** What opens a page. With parameters, `addressOf` makes one. */
export type Address = PagePath | `${PagePath}?${string}`;

type ParametersOf<Path extends PagePath> = { readonly [Name in PagePaths[Path]]?: string | undefined };

/** An address from its path and its parameters; those that are undefined are left out. */
export function addressOf<Path extends PagePath>(path: Path, parameters: ParametersOf<Path>): Address {
  const given = Object.entries<string | undefined>(parameters).filter(
    (entry): entry is [string, string] => entry[1] !== undefined,
  );
  return given.length === 0 ? path : `${path}?${new URLSearchParams(given)}`;
}

/** What a page finds in its address: ids and plain values, never live objects, so that a reload works. */
export interface PageAddress {
  readonly path: string;
  readonly parameters: URLSearchParams;
}

/**
 * An address from outside as the app writes it. Browsers take what stands behind two slashes for another host, and a
 * backslash for a slash: no page could show itself under such an address.
 */
export function plainAddress(address: string): string {
  const path = address.replace(/[?#].*/s, '');
  return `/${path}`.replace(/[\\/\s]+/g, '/') + address.slice(path.length);
}

/** Takes any text: links and the browser's history may name pages that there never were. */
export function readAddress(address: string): PageAddress {
  const { pathname, searchParams } = new URL(plainAddress(address), 'http://here');
  return { path: pathname, parameters: searchParams };
}
