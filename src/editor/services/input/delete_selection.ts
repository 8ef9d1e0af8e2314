import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import { listBeginning } from '~/editor/core/insert_new_line.ts';
import type { Node } from '~/editor/core/node.ts';
import { paragraphNode } from '~/editor/core/node_builders.ts';
import { pathIsAncestor, pathNext } from '~/editor/core/path.ts';
import { cellsAround } from '~/editor/core/selected_nodes.ts';
import { caretAt, isCollapsed, type Position } from '~/editor/core/selection.ts';
import type { Transaction } from '~/editor/core/transaction.ts';
import { cellOf, showsChildren, takesChildren, unfolding } from '../blocks/block_rules.ts';
import { meantNodes, meantSelection, tableEndingAt } from './meant_selection.ts';

/** The ends of a selection in reading order, with the blocks from the first to the last. */
type Stretch = {
  readonly start: Position;
  readonly end: Position;
  readonly nodes: readonly Node[];
  readonly first: Node;
  readonly last: Node;
};

/**
 * Takes out what is selected and joins what is left on both sides, with the caret at the joint. Whatever
 * isn't selected stays, also beneath a block that goes. False when nothing is selected.
 */
export function deleteSelection(state: EditorState, selection = state.selection): boolean {
  if (!selection || isCollapsed(selection)) return false;
  const { start, end } = meantSelection(state, selection);
  const nodes = meantNodes(state, { start, end });
  const [first, lastNode] = [nodes[0], nodes.at(-1)];
  if (!first || !lastNode) return false;
  const last = tableEndingAt(state, end, first) ?? lastNode;

  const transaction = createTransaction(state);
  const stretch = { start, end, nodes, first, last };
  if (first === last) deleteWithin(state, transaction, stretch);
  else if (cellOf(state, first) !== cellOf(state, last)) emptyCells(state, transaction, stretch);
  else if (first.delta && !isLeftAlone(stretch)) joinToFirst(state, transaction, stretch);
  else if (isLeftAlone(stretch) && !nodes.includes(last.parent!)) {
    transaction.deleteText(last, 0, end.offset);
    deleteNodes(transaction, nodes.slice(0, -1));
    const beginning = listBeginning(state.blockTypes, first, last);
    if (beginning) transaction.updateNode(last, beginning);
    transaction.keepSelection(caretAt(last.path));
    state.apply(transaction);
    return true;
  } else moveLastToFirst(state, transaction, stretch);
  transaction.afterSelection = caretAt(start.path, first.delta ? start.offset : 0);
  state.apply(transaction);
  return true;
}

/** Whether nothing is left but the last block, or its end. It then keeps its type. */
const isLeftAlone = ({ start, end, last }: Stretch): boolean =>
  last.delta !== null && start.offset === 0 && (end.offset === 0 || end.offset < last.delta.length);

/** Takes out a block without text. Where nothing follows it, an empty line keeps a place for the caret. */
export function deleteTextlessBlock(transaction: Transaction, node: Node): void {
  if (!node.next) transaction.insertNode(node.path, paragraphNode());
  transaction.deleteNode(node);
  transaction.afterSelection = caretAt(node.path);
}

function deleteWithin(
  { blockTypes }: EditorState,
  transaction: Transaction,
  { first, start, end }: Stretch,
): void {
  if (first.delta) transaction.deleteText(first, start.offset, end.offset - start.offset);
  else if (!blockTypes.isCell(first)) deleteTextlessBlock(transaction, first);
}

function joinToFirst(state: EditorState, transaction: Transaction, stretch: Stretch): void {
  const { first, last, start, end, nodes } = stretch;
  const others = nodes.slice(1);
  if (last.delta) {
    transaction.mergeText(first, last, { leftOffset: start.offset, rightOffset: end.offset });
  } else {
    transaction.deleteText(first, start.offset, first.delta!.length - start.offset);
  }
  const keepsThem = showsChildren(state, first) || pathIsAncestor(first.path, last.path);
  const place = keepsThem ? [...first.path, 0] : pathNext(first.path);
  transaction.insertNodes(place, unselectedBelow(others, last));
  deleteNodes(transaction, others);
}

/** The first block has no text to join to, so the last one takes its place. */
function moveLastToFirst(state: EditorState, transaction: Transaction, stretch: Stretch): void {
  const { first, last, end, nodes } = stretch;
  const left = unselectedBelow(nodes, last).map((node) => node.copyWith());
  const keepsThem = takesChildren(state, last.type);
  const joint = last.delta
    ? last.copyWith({
        // What is left beneath it must not vanish.
        attributes: {
          ...last.attributes,
          ...unfolding(state, last),
          delta: last.delta.slice(end.offset).toJson(),
        },
        children: keepsThem ? left : [],
      })
    : paragraphNode();
  transaction.insertNodes(first.path, last.delta && keepsThem ? [joint] : [joint, ...left]);
  deleteNodes(transaction, nodes);
}

/**
 * What isn't selected beneath blocks that are: the children of the last one, and what follows it inside of
 * the blocks above it.
 */
function unselectedBelow(selected: readonly Node[], last: Node): Node[] {
  const goes = new Set(selected);
  const left = last.children.filter((child) => !goes.has(child));
  for (let at = last; at.parent && goes.has(at.parent); at = at.parent) {
    left.push(...at.parent.children.slice(at.index + 1));
  }
  return left;
}

/** Deletes the nodes, neighbours together: a long selection makes few operations. */
function deleteNodes(transaction: Transaction, nodes: readonly Node[]): void {
  const goes = new Set(nodes);
  const topmost = nodes.filter((node) => !goes.has(node.parent!));
  for (let from = 0, to = 0; from < topmost.length; from = to) {
    const { parent, path } = topmost[from]!;
    while (topmost[to]?.parent === parent) to++;
    transaction.deleteNodesAtPath(path, to - from);
  }
}

/** Across the edge of a table or of its cells: each cell keeps its place, and what is selected in it goes. */
function emptyCells(
  { blockTypes }: EditorState,
  transaction: Transaction,
  { first, last, start, end, nodes }: Stretch,
): void {
  const stays = new Set([first, last].filter(({ delta }) => delta));
  for (const tableEnd of [first, last]) {
    for (let above = tableEnd.parent; above; above = above.parent) stays.add(above);
  }
  const endCells = new Set([first, last].flatMap((node) => cellsAround(blockTypes, node)));
  const isInCutTable = (node: Node): boolean =>
    (blockTypes.named(node.type)?.grid !== undefined && stays.has(node)) ||
    (node.parent !== null && !endCells.has(node.parent) && isInCutTable(node.parent));
  const goes = new Set(nodes.filter((node) => !stays.has(node) && !isInCutTable(node)));
  const emptied = new Set<Node>();
  for (const node of nodes) {
    if (goes.has(node)) continue;
    if (emptied.has(node.parent!)) emptied.add(node);
    else if (blockTypes.isCell(node) && !stays.has(node) && !isPlainLine(node)) {
      // A picture or a list in it goes as a whole.
      emptied.add(node);
      transaction.deleteNodesAtPath([...node.path, 0], node.children.length);
      transaction.insertNode([...node.path, 0], paragraphNode());
    } else {
      const from = node === first ? start.offset : 0;
      const to = node === last ? end.offset : (node.delta?.length ?? 0);
      if (to > from) transaction.deleteText(node, from, to - from);
    }
  }
  // The caret needs a place to stand, and a cell a line to write in.
  if (goes.has(first)) transaction.insertNode(first.path, paragraphNode());
  const lastCell = blockTypes.cellOf(last);
  if (lastCell?.children.every((block) => goes.has(block)))
    transaction.insertNode(last.path, paragraphNode());
  deleteNodes(transaction, [...goes]);
}

/** Whether the cell holds one block of text, which can stay. */
const isPlainLine = ({ children }: Node): boolean =>
  children.length === 1 && children[0]!.delta !== null && !children[0]!.childAt(0);
