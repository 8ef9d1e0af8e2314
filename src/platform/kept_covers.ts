import { Broadcast } from '~/base/broadcast.ts';

const key = 'covers';

/** Fires when the covers are deleted. Those in memory must go, too: they would be stored with the next person's. */
export const coversForgotten = new Broadcast<void>();

/**
 * How the pages looked that were seen last, for the first moment of a start. Another version, or another program at the
 * same address, may have left anything there.
 */
export function readKeptCovers(): readonly unknown[] {
  try {
    const kept: unknown = JSON.parse(localStorage.getItem(key) ?? '[]');
    return Array.isArray(kept) ? kept : [];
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
