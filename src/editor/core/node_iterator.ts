import type { Node } from './node.ts';

/**
 * The nodes from `first` on in reading order: a node, then what it contains, then its next sibling.
 * `last` is the last one; what it contains isn't visited. Without it, all up to the document's end.
 */
export function* nodesBetween(first: Node, last?: Node): Generator<Node> {
  for (let node: Node | null = first; node; node = node.childAt(0) ?? nextBeyond(node)) {
    yield node;
    if (node === last) return;
  }
}

/** The next node in reading order that isn't inside this one. */
export function nextBeyond(node: Node): Node | null {
  for (let above: Node | null = node; above; above = above.parent) if (above.next) return above.next;
  return null;
}

/** The last node inside of this one, at whatever depth; itself when it has no children. */
export function lastWithin(node: Node): Node {
  const last = node.children.at(-1);
  return last ? lastWithin(last) : node;
}
