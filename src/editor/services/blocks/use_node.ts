import { useCallback, useSyncExternalStore } from 'react';
import type { Node } from '~/editor/core/node.ts';

/**
 * Reads a text from some nodes, and draws the element again when it changes. When the nodes are others the next time,
 * the text has to differ, too.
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
