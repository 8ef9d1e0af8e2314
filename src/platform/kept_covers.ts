const key = 'covers';

/** How the pages looked that were seen last, for the first moment of a start. */
export function readKeptCovers<Cover>(): [string, Cover][] {
  try {
    return JSON.parse(localStorage.getItem(key) ?? '[]');
  } catch {
    return [];
  }
}

export function keepCovers<Cover>(covers: readonly [string, Cover][]): void {
  try {
    localStorage.setItem(key, JSON.stringify(covers));
  } catch {
    // Without storage the next start has them a moment later.
  }
}

export const forgetKeptCovers = (): void => localStorage.removeItem(key);
