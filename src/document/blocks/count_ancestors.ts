import type { Node } from '~/editor/core/node.ts';

/** How deep the block stands in others of a type: lists change their markers from level to level. */
export function countAncestors(node: Node, ofType: string): number {
  let count = 0;
  for (let above = node.parent; above; above = above.parent) if (above.type === ofType) count++;
  return count;
}
