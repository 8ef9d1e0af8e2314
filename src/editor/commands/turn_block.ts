import type { Attributes } from '~/editor/core/attributes.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import { mapPath } from '~/editor/core/operation_mapping.ts';
import { type Path, pathParent } from '~/editor/core/path.ts';
import type { Transaction } from '~/editor/core/transaction.ts';
import { takesChildren } from '../services/blocks/block_rules.ts';

export type BlockContent = { readonly type: string; readonly attributes: Attributes };

/**
 * Puts other blocks in the place of these, which are given in reading order. Children stay beneath their
 * block where its new type takes any, and follow it otherwise. Answers with what tells, until the
 * transaction is applied, where any block of the document will stand.
 */
export function turnBlocks(
  state: EditorState,
  transaction: Transaction,
  blocks: readonly Node[],
  contentOf: (node: Node) => BlockContent,
): (node: Node) => Path {
  const chosen = new Set(blocks);
  const copies = new Map<Node, Node>();
  const turn = (node: Node): Node[] => {
    const content = chosen.has(node) ? contentOf(node) : null;
    const children = node.children.flatMap(turn);
    const keepsThem = !content || takesChildren(state, content.type);
    const copy = node.copyWith({ ...content, children: keepsThem ? children : [] });
    copies.set(node, copy);
    return keepsThem ? [copy] : [copy, ...children];
  };

  const places = new Map<Node, Path>();
  for (const node of blocks) {
    if (copies.has(node)) continue;
    const nodes = turn(node);
    transaction.add({ op: 'insert', path: node.path, nodes });
    const { path } = transaction.operations.at(-1)!;
    nodes.forEach((copy, index) => {
      places.set(copy, [...pathParent(path), path.at(-1)! + index]);
    });
    transaction.deleteNodesAtPath(node.path);
  }
  return (node) => {
    const copy = copies.get(node);
    if (copy) return [...places.get(copy.root)!, ...copy.path];
    return transaction.operations.reduce((path, operation) => mapPath(path, operation) ?? path, node.path);
  };
}
