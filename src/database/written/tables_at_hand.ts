import type { WrittenTable } from './written_now.ts';

/** What the tables on the screen read, by their views. It is small, for texts that may have none. */
const atHand = new Map<string, () => WrittenTable>();

export const tableAtHand = (viewId: string): WrittenTable | undefined => atHand.get(viewId)?.();

/** As long as the table is on the screen, until what it answers is called. */
export function keepAtHand(viewId: string, write: () => WrittenTable): () => void {
  atHand.set(viewId, write);
  return () => {
    if (atHand.get(viewId) === write) atHand.delete(viewId);
  };
}
