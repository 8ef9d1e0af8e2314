import { Broadcast } from '~/base/broadcast.ts';

const key = 'covers';

/** Whoever remembers them beside the device forgets them with it: the next person's covers are kept next. */
export const coversForgotten = new Broadcast<void>();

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

export function forgetKeptCovers(): void {
  localStorage.removeItem(key);
  coversForgotten.emit();
}
