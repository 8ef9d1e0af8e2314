import { type Caret, caretIn } from '~/editor/core/caret.ts';
import { Delta } from '~/editor/core/delta.ts';
import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import { lineBeside, listBeginning } from '~/editor/core/insert_new_line.ts';
import { Node } from '~/editor/core/node.ts';
import { paragraphNode } from '~/editor/core/node_builders.ts';
import { type Path, pathNext, pathParent } from '~/editor/core/path.ts';
import { caretAt } from '~/editor/core/selection.ts';
import type { Transaction } from '~/editor/core/transaction.ts';
import type { OpenEnds } from '~/editor/formats/copied_blocks.ts';
import { cellOf, isFolded, placeBehind, showsChildren } from '../blocks/block_rules.ts';

/**
 * Puts blocks where the caret stands. Plain lines at their edges join the text there, and so does an open end, whatever
 * its type. All other blocks keep their type, and so does the text around them. In a list, mere plain lines become
 * items, unless they were copied as whole paragraphs.
 */
export function insertBlocks(state: EditorState, blocks: readonly Node[], ends: OpenEnds = {}): void {
  const caret = caretIn(state);
  if (!caret) return;
  const { node, offset } = caret;
  const isInList = state.blockTypes.named(node.type)?.newItem !== undefined;
  const areMoved = (ends.start && isEmptyText(blocks[0]!)) || (ends.end && isEmptyText(blocks.at(-1)!));
  const becomeItems = isInList && blocks.every(isLine) && !areMoved;
  const pasted = becomeItems ? blocks.flatMap(partedAtBreaks) : blocks;
  const [first] = pasted;
  if (!first) return;
  const text = node.delta;
  // An item that is pasted into an empty one of its type replaces it, and so keeps its tick.
  const isEmptyLine =
    text?.length === 0 && (node.type === 'paragraph' || (isInList && node.type === first.type));
  const isOpen = ends.start || ends.end;
  // A single block, and pictures, don't split the text but go below it.
  const staysWhole = !isOpen && (pasted.length === 1 || pasted.every(isPicture));
  const behind = placeBehind(state, node, pasted.at(-1)!.type);
  const transaction = createTransaction(state);

  if (pasted.length === 1 && text && isText(first) && (isLine(first) || isOpen || !isEmptyLine)) {
    transaction.insertTextDelta(node, offset, first.delta!);
  } else if (text && isLine(first) && pasted.slice(1).every(isPicture)) {
    // Pictures of a sentence go below the one that it joins.
    transaction.insertTextDelta(node, offset, first.delta!);
    transaction.insertNodes(behind, pasted.slice(1));
  } else {
    const frame = frameOf(pasted);
    const joining = joiningEnds(state, caret, frame, ends);
    if (becomeItems) makeItems(state, node, frame);
    if (!text || (staysWhole && offset > 0)) insertWhole(state, transaction, behind, frame);
    else if (offset === 0 && text.length > 0) insertBefore(state, transaction, node, frame, joining);
    else insertWithin(state, transaction, caret, frame, joining);
  }
  state.apply(transaction);
}

/** Words alone, of whatever kind of block. */
const isText = (block: Node): boolean => block.delta !== null && !block.childAt(0);
const isPicture = ({ type }: Node): boolean => type === 'image';
/** A plain line, without others beneath it. */
export const isLine = (block: Node): boolean => isText(block) && block.type === 'paragraph';
const isEmptyText = ({ delta }: Node): boolean => delta?.length === 0;

/** Copies of the blocks, which can be changed until they enter the document. */
const frameOf = (blocks: readonly Node[]): Node =>
  new Node({ type: 'page', children: blocks.map((block) => block.copyWith()) });

/** A block for each line of the text: elsewhere they may be one paragraph, as those of a message are. */
export function partedAtBreaks(line: Node): Node[] {
  const text = line.delta!;
  let start = 0;
  return text
    .toPlainText()
    .split('\n')
    .map(({ length }) => {
      const delta = text.slice(start, start + length);
      start += length + 1;
      return paragraphNode({ delta });
    });
}

/** Makes the lines in the frame items of the list that the node belongs to. Empty lines between them are left out. */
function makeItems({ blockTypes }: EditorState, node: Node, frame: Node): void {
  const lines = frame.children.filter((line) => !line.previous || !line.next || !isEmptyText(line));
  frame.removeChildren(0, frame.children.length);
  frame.insertAll(lines.map(({ delta }) => lineBeside(blockTypes, node, delta!)));
}

/** What takes the place of a list's first item counts on from its number. */
function beginList({ blockTypes }: EditorState, node: Node, frame: Node): void {
  const first = frame.childAt(0);
  const beginning = first && listBeginning(blockTypes, node, first);
  if (beginning) first.updateAttributes(beginning);
}

/** The last block in the frame that one sees. */
function lastSeen(state: EditorState, frame: Node): Node {
  let last = frame;
  while (last.childAt(0) && !isFolded(state, last)) last = last.children.at(-1)!;
  return last;
}

/**
 * Which ends join the text at the caret. An open end without a letter is only the line break beside the selected
 * blocks. At the edge of a text it is left out, and the blocks join nothing, as they get lines of their own anyway.
 */
function joiningEnds(state: EditorState, { node, offset }: Caret, frame: Node, ends: OpenEnds): OpenEnds {
  const [first, last] = [frame.childAt(0)!, lastSeen(state, frame)];
  const isBreakFirst = ends.start && isEmptyText(first);
  const isBreakLast = ends.end && isEmptyText(last);
  const isAtEnd = offset >= (node.delta?.length ?? 0);
  // The children of the block before that break go beneath the block at the caret, if it can take them.
  const hasRoom = offset > 0 && isAtEnd && !node.childAt(0) && showsChildren(state, node);
  if (isBreakFirst && !isBreakLast && (offset === 0 || isAtEnd) && !(first.childAt(0) && hasRoom)) {
    frame.insertAll(first.children, 0);
    first.unlink();
    return { end: ends.end && last.delta !== null };
  }
  if (isBreakLast && !isBreakFirst && isAtEnd && !(ends.start && offset > 0)) {
    last.unlink();
    return {};
  }
  return {
    start: isLine(first) || (ends.start && first.delta !== null),
    end: (isLine(last) && last.parent === frame) || (ends.end && last.delta !== null),
  };
}

/** All of them on lines of their own, from the path on. */
function insertWhole(state: EditorState, transaction: Transaction, path: Path, frame: Node): void {
  if (endsWithCells(state, frame)) {
    const next = [...pathParent(path), path.at(-1)! + frame.children.length];
    if (!state.getNodeAtPath(path)?.delta) frame.insert(paragraphNode());
    transaction.insertNodes(path, frame.children);
    transaction.afterSelection = caretAt(next);
    return;
  }
  const last = lastSeen(state, frame);
  transaction.insertNodes(path, frame.children);
  transaction.afterSelection = caretAt(pathFrom(path, last), last.delta?.length ?? 0);
}

/** One writes on below a table, not in its last cell. */
const endsWithCells = ({ blockTypes }: EditorState, frame: Node): boolean =>
  blockTypes.named(frame.children.at(-1)!.type)?.grid !== undefined;

/** Where a node will stand whose frame is emptied from the path on. */
const pathFrom = (path: Path, { path: [index = 0, ...below] }: Node): Path => [
  ...pathParent(path),
  path.at(-1)! + index,
  ...below,
];

/** The block at the caret stays as it is, but for words at its start. */
function insertBefore(
  state: EditorState,
  transaction: Transaction,
  node: Node,
  frame: Node,
  joining: OpenEnds,
): void {
  const last = lastSeen(state, frame);
  beginList(state, node, frame);
  if (joining.end && isText(last)) {
    last.unlink();
    transaction.insertTextDelta(node, 0, last.delta!);
    transaction.insertNodes(node.path, frame.children);
  } else if (endsWithCells(state, frame)) {
    transaction.insertNodes(node.path, frame.children);
    transaction.keepSelection();
  } else {
    insertWhole(state, transaction, node.path, frame);
  }
}

/**
 * The block keeps its text up to the caret. What is behind it joins an open end, or else makes a block of the same kind,
 * and the block's children go along with it.
 */
function insertWithin(
  state: EditorState,
  transaction: Transaction,
  { node, offset }: Caret,
  frame: Node,
  joining: OpenEnds,
): void {
  const text = node.delta!;
  const behind = text.slice(offset);
  const first = frame.childAt(0)!;
  const last = lastSeen(state, frame);
  const isEmpty = text.length === 0;
  const joins = joining.start && first !== last && !(isEmpty && node.type === 'paragraph');
  const isReplaced = isEmpty && !joins;
  // What is pasted behind the title of an unfolded block goes beneath it, like a new line there.
  const isHeading =
    joins && state.blockTypes.named(node.type)?.foldedBy !== undefined && !isFolded(state, node);
  // Elsewhere a line break behind a whole text joins nothing: what stands beneath the text stays there.
  const isBreak = joins && !isHeading && isEmptyText(first) && !first.childAt(0);
  if (!isEmpty && behind.length === 0 && (!joins || isBreak)) {
    if (isBreak) first.unlink();
    insertWhole(state, transaction, pathNext(node.path), frame);
    return;
  }

  let caret = { node: last, offset: last.delta?.length ?? 0 };
  let heir = last;
  if (joining.end) {
    last.updateAttributes({ delta: new Delta().addAll(last.delta!).addAll(behind).toJson() });
  } else if (behind.length > 0 || endsWithCells(state, frame)) {
    const attributes = { ...node.attributes, delta: behind.toJson() };
    heir = behind.length > 0 ? node.copyWith({ attributes, children: [] }) : paragraphNode();
    if (endsWithCells(state, frame)) caret = { node: heir, offset: 0 };
    frame.insert(heir);
  }
  if (isReplaced) beginList(state, node, frame);
  // What is folded away stays so, with the first half of its heading.
  const children = isHeading || (isFolded(state, node) && !isReplaced) ? [] : node.children;
  const isSeenThere = showsChildren(state, heir) && !cellOf(state, heir);
  (isSeenThere ? heir : frame).insertAll(children.map((child) => child.copyWith()));

  const beneath = new Node({ type: 'page' });
  if (joins) {
    if (showsChildren(state, node) && !isHeading) beneath.insertAll(first.children);
    else frame.insertAll(first.children, 0);
    first.unlink();
  }
  const place = isReplaced ? node.path : isHeading ? [...node.path, 0] : pathNext(node.path);
  const caretPath =
    caret.node.root === beneath ? [...node.path, ...caret.node.path] : pathFrom(place, caret.node);
  transaction.insertNodes(place, frame.children);
  if (isReplaced) {
    transaction.deleteNode(node);
  } else {
    const change = new Delta().retain(offset).delete(behind.length);
    transaction.changeText(node, joins ? change.addAll(first.delta!) : change);
    transaction.deleteNodesAtPath([...node.path, 0], children.length);
    transaction.insertNodes([...node.path, 0], beneath.children);
  }
  transaction.afterSelection = caretAt(caretPath, caret.offset);
}
