/** Where a node stands: the index at each level below the root. The root's own path is empty. */
export type Path = readonly number[];

export const pathEquals = (a: Path, b: Path): boolean =>
  a.length === b.length && a.every((index, level) => index === b[level]);

/** Whether `a` comes first in reading order. A node comes before what it contains. */
export function pathIsBefore(a: Path, b: Path): boolean {
  const level = a.findIndex((index, at) => index !== b[at]);
  return level < 0 || level >= b.length ? a.length < b.length : a[level]! < b[level]!;
}

export const pathIsAfter = (a: Path, b: Path): boolean => pathIsBefore(b, a);

/** Whether `b` lies below `a`. The root counts as above everything, itself included. */
export const pathIsAncestor = (a: Path, b: Path): boolean =>
  a.length === 0 || (a.length < b.length && a.every((index, level) => index === b[level]));

export const pathParent = (path: Path): Path => path.slice(0, -1);

export const pathNext = (path: Path): Path => besideBy(path, 1);

/** The place before; the first place stays where it is. */
export const pathPrevious = (path: Path): Path => besideBy(path, -1);

const besideBy = (path: Path, distance: number): Path =>
  path.length === 0 ? path : [...pathParent(path), Math.max(0, path.at(-1)! + distance)];

export function pathFromJson(json: unknown): Path {
  const isIndex = (value: unknown) => Number.isSafeInteger(value) && (value as number) >= 0;
  if (!Array.isArray(json) || !json.every(isIndex)) throw new TypeError('A path must be a list of indices');
  return json;
}
