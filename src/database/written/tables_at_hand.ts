import type { WrittenTable } from './written_now.ts';

/** The texts of the tables on the screen, by their views. Pages without tables load no more than this. */
const atHand = new Map<string, () => WrittenTable>();

export const tableAtHand = (viewId: string): WrittenTable | undefined => atHand.get(viewId)?.();

/** Called for a table on the screen. Returns a function to call when it goes. */
export function keepAtHand(viewId: string, write: () => WrittenTable): () => void {
  atHand.set(viewId, write);
  return () => {
    if (atHand.get(viewId) === write) atHand.delete(viewId);
  };
}
