import { useContext, useSyncExternalStore } from 'react';
import { HoverContext } from './drop_area.tsx';
import type { DropZone } from './drop_zone.ts';

/** Where a dragged row would land on this one, while it hangs over it. */
export function useDropZone(id: string): DropZone | undefined {
  const store = useContext(HoverContext);
  return useSyncExternalStore(store.subscribe, () => (store.hover?.id === id ? store.hover.zone : undefined));
}
