import { type Caret, caretIn } from '~/editor/core/caret.ts';
import { Delta } from '~/editor/core/delta.ts';
import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import { paragraphNode } from '~/editor/core/node_builders.ts';
import { type Path, pathNext, pathParent } from '~/editor/core/path.ts';
import { caretAt, type Selection } from '~/editor/core/selection.ts';
import type { Transaction } from '~/editor/core/transaction.ts';
import { isFolded, showsChildren } from '../blocks/block_rules.ts';

/**
 * Puts blocks where the caret stands. Plain lines at their edges join the text there; all other blocks stay what
 * they are, and so does the text around them.
 */
export function insertBlocks(state: EditorState, pasted: readonly Node[]): void {
  const caret = caretIn(state);
  const [first] = pasted;
  if (!caret || !first) return;
  // One writes on below a table, not in its last cell.
  const endsWithCells = state.blockTypes.named(pasted.at(-1)!.type)?.grid !== undefined;
  const blocks = endsWithCells ? [...pasted, paragraphNode()] : pasted;
  const { node, offset } = caret;
  const transaction = createTransaction(state);
  const text = node.delta;
  const isEmptyLine = text?.length === 0 && node.type === 'paragraph';

  if (blocks.length === 1 && text && isText(first) && (isLine(first) || !isEmptyLine)) {
    transaction.insertTextDelta(node, offset, first.delta!);
  } else if (text && isLine(first) && blocks.slice(1).every(isPicture)) {
    // Pictures of a sentence go below the one that it joins.
    transaction.insertTextDelta(node, offset, first.delta!);
    transaction.insertNodes(pathNext(node.path), blocks.slice(1));
  } else if (!text || ((pasted.length === 1 || pasted.every(isPicture)) && text.length > 0)) {
    // Neither one block nor pictures part a sentence.
    transaction.insertNodes(pathNext(node.path), blocks);
    transaction.afterSelection = caretBehind(state, pathNext(node.path), blocks);
  } else if (offset === 0 && text.length > 0) {
    insertBefore(state, transaction, node, blocks);
  } else {
    insertWithin(state, transaction, caret, blocks);
  }
  state.apply(transaction);
}

/** Words alone, of whatever kind of block. */
const isText = (block: Node): boolean => block.delta !== null && !block.childAt(0);
const isPicture = ({ type }: Node): boolean => type === 'image';
const isLine = (block: Node): boolean => isText(block) && block.type === 'paragraph';

/** The block at the caret stays as it is, but for words at its start. */
function insertBefore(
  state: EditorState,
  transaction: Transaction,
  node: Node,
  blocks: readonly Node[],
): void {
  const last = blocks.at(-1)!;
  if (isLine(last)) {
    transaction.insertTextDelta(node, 0, last.delta!);
    transaction.insertNodes(node.path, blocks.slice(0, -1));
  } else {
    transaction.insertNodes(node.path, blocks);
    transaction.afterSelection = caretBehind(state, node.path, blocks);
  }
}

/** The block keeps its text up to the caret. What is behind it, and the block's children, follow what is inserted. */
function insertWithin(
  state: EditorState,
  transaction: Transaction,
  { node, offset }: Caret,
  blocks: readonly Node[],
): void {
  const text = node.delta!;
  const first = blocks[0]!;
  const isEmpty = text.length === 0;
  const joins = isEmpty ? node.type !== 'paragraph' && isText(first) : isLine(first);
  const isReplaced = isEmpty && !joins;
  const place = isReplaced ? node.path : pathNext(node.path);

  const inserted = joins ? blocks.slice(1) : [...blocks];
  const caretAfter = caretBehind(state, place, inserted);
  const behind = text.slice(offset);
  const last = inserted.at(-1)!;
  if (behind.length > 0 && isLine(last)) {
    const delta = new Delta().addAll(last.delta!).addAll(behind).toJson();
    inserted[inserted.length - 1] = last.copyWith({ attributes: { ...last.attributes, delta } });
  } else if (behind.length > 0) {
    inserted.push(paragraphNode({ delta: behind }));
  }
  // What is folded away stays so, with the first half of its heading.
  const children = isFolded(state, node) && !isReplaced ? [] : node.children;
  transaction.insertNodes(place, withChildren(state, inserted, children));

  if (isReplaced) {
    transaction.deleteNode(node);
  } else {
    const change = new Delta().retain(offset).delete(text.length - offset);
    transaction.changeText(node, joins ? change.addAll(first.delta!) : change);
    transaction.deleteNodesAtPath([...node.path, 0], children.length);
  }
  transaction.afterSelection = caretAfter;
}

/** Children go beneath the last block where they can, and else behind it. */
function withChildren(state: EditorState, blocks: readonly Node[], children: readonly Node[]): Node[] {
  const moved = children.map((child) => child.copyWith());
  const last = blocks.at(-1)!;
  if (moved.length === 0 || !showsChildren(state, last)) return [...blocks, ...moved];
  const own = last.children.map((child) => child.copyWith());
  return [...blocks.slice(0, -1), last.copyWith({ children: [...own, ...moved] })];
}

/** Behind the last letter that one sees of blocks that begin at a path. */
function caretBehind(state: EditorState, path: Path, blocks: readonly Node[]): Selection {
  let last = blocks.at(-1)!;
  const place = [...pathParent(path), path.at(-1)! + blocks.length - 1];
  while (last.childAt(0) && !isFolded(state, last)) {
    place.push(last.children.length - 1);
    last = last.children.at(-1)!;
  }
  return caretAt(place, last.delta?.length ?? 0);
}
