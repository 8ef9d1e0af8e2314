import type { Stop } from '~/base/broadcast.ts';
import type { Node } from '~/editor/core/node.ts';

/**
 * Watches whichever block stands before this one, and calls back when that is another one. Before a first child is the
 * block that it stands in.
 */
export function watchBefore(node: Node, watch: (before: Node) => Stop, changed: () => void): Stop {
  const { parent } = node;
  if (!parent) return () => {};
  const find = () => node.previous ?? parent;
  let before = find();
  let stopWatching = watch(before);
  const stopFollowing = parent.subscribe(() => {
    if (find() === before) return;
    stopWatching();
    before = find();
    stopWatching = watch(before);
    changed();
  });
  return () => {
    stopWatching();
    stopFollowing();
  };
}
