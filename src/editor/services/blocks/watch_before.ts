import type { Stop } from '~/base/broadcast.ts';
import type { Node } from '~/editor/core/node.ts';

/**
 * Watches the block before this one, or the parent of a first child. When another block comes to stand there, this
 * calls `changed` and watches that one.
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
