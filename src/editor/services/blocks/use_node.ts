import { useCallback, useSyncExternalStore } from 'react';
import type { Node } from '~/editor/core/node.ts';

/**
 * What follows from some nodes; the element is drawn again only when that is another text. They may be others the next
 * time, as long as the text then differs.
 */
export function useFactOf(nodes: readonly Node[], read: () => string): string {
  return useSyncExternalStore((changed) => {
    const stops = nodes.map((node) => node.subscribe(changed));
    return () => {
      for (const stop of stops) stop();
    };
  }, read);
}

/** Draws the element again whenever the node has new attributes or other children. */
export function useNode(node: Node): void {
  const subscribe = useCallback((changed: () => void) => node.subscribe(changed), [node]);
  useSyncExternalStore(subscribe, () => node.version);
}
