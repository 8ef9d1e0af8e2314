import type { Node } from './node.ts';

/** So deep people can put blocks into each other. Stored ones that lie deeper are drawn on one level. */
export const deepestLevel = 100;

/** How many blocks the node lies in, the page among them. */
export function levelOf(node: Node): number {
  let level = 0;
  for (let above = node.parent; above; above = above.parent) level++;
  return level;
}

/** How many levels there are in a block, without its own. */
export const levelsWithin = (node: Node): number =>
  node.children.reduce((most, child) => Math.max(most, 1 + levelsWithin(child)), 0);
