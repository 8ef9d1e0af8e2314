import { useCallback, useSyncExternalStore } from 'react';
import type { Node } from '~/editor/core/node.ts';

/** Draws the element again whenever the node has new attributes or other children. */
export function useNode(node: Node): void {
  const subscribe = useCallback((changed: () => void) => node.subscribe(changed), [node]);
  useSyncExternalStore(subscribe, () => node.version);
}
