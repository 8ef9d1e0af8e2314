import type { Node } from '~/editor/core/node.ts';
import { lastWithin, nodesBetween } from '~/editor/core/node_iterator.ts';

/** The nodes before this one, the nearest first: whatever stands inside of a block comes before the block itself. */
export function* nodesBefore(node: Node): Generator<Node> {
  for (let at = nodeBefore(node); at; at = nodeBefore(at)) yield at;
}

/** The nodes behind this one, the nearest first: what it contains, then what follows it. */
export function* nodesAfter(node: Node): Generator<Node> {
  for (const after of nodesBetween(node)) if (after !== node) yield after;
}

export function nodeBefore(node: Node): Node | null {
  const { previous } = node;
  return previous ? lastWithin(previous) : node.parent;
}
