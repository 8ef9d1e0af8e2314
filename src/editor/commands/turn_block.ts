import type { Attributes } from '~/editor/core/attributes.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import { Node } from '~/editor/core/node.ts';
import type { Path } from '~/editor/core/path.ts';
import type { Transaction } from '~/editor/core/transaction.ts';
import { takesChildren } from '../services/blocks/block_rules.ts';

export type BlockContent = { readonly type: string; readonly attributes: Attributes };

/**
 * Puts other blocks in the place of these, which follow each other in the document. Children stay beneath
 * their block where its new type takes any, and follow it otherwise. Answers with what tells, until the
 * transaction is applied, where each block will stand.
 */
export function turnBlocks(
  state: EditorState,
  transaction: Transaction,
  blocks: readonly Node[],
  contentOf: (node: Node) => BlockContent,
): (node: Node) => Path {
  const chosen = new Set(blocks);
  const turned = new Map<Node, Node>();
  const turn = (node: Node): Node[] => {
    const content = contentOf(node);
    const children = node.children.flatMap((child) => (chosen.has(child) ? turn(child) : [child.copyWith()]));
    const keepsThem = takesChildren(state, content.type);
    const block = new Node({ ...content, children: keepsThem ? children : [] });
    turned.set(node, block);
    return keepsThem ? [block] : [block, ...children];
  };

  const places = new Map<Node, Path>();
  const added = new Map<Node, number>();
  for (const run of runsOf(blocks.filter((node) => !isBeneath(node, chosen)))) {
    const { path, parent } = run[0]!;
    const nodes = run.flatMap(turn);
    transaction.add({ op: 'insert', path, nodes });
    transaction.deleteNodesAtPath(path, run.length);
    const before = added.get(parent!) ?? 0;
    nodes.forEach((one, index) => {
      places.set(one, [...path.slice(0, -1), path.at(-1)! + before + index]);
    });
    added.set(parent!, before + nodes.length - run.length);
  }
  return (node) => {
    const block = turned.get(node);
    if (!block) return node.path;
    return [...places.get(block.root)!, ...block.path];
  };
}

/** Siblings without a gap between them go in one step, however many there are. */
function runsOf(blocks: readonly Node[]): Node[][] {
  const runs: Node[][] = [];
  for (const node of blocks) {
    const run = runs.at(-1);
    if (run && run.at(-1)!.next === node) run.push(node);
    else runs.push([node]);
  }
  return runs;
}

function isBeneath(node: Node, chosen: ReadonlySet<Node>): boolean {
  for (let above = node.parent; above; above = above.parent) if (chosen.has(above)) return true;
  return false;
}
