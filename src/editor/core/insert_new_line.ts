import { type Attributes, attributeOf } from './attributes.ts';
import type { BlockTypes } from './block_types.ts';
import { Delta } from './delta.ts';
import { createTransaction, type EditorState } from './editor_state.ts';
import { Node } from './node.ts';
import { pathNext } from './path.ts';
import { caretAt, isCollapsed } from './selection.ts';

/**
 * Parts the block at the caret. The text behind it and the block's children move into a new line. At the start of a
 * text the new line comes above it, so that the block's attributes stay with the text. A block without text, such as a
 * table, stays whole, too. Nothing happens while a range is selected.
 */
export function insertNewLine(state: EditorState): void {
  const { selection } = state;
  if (!selection || !isCollapsed(selection)) return;
  const { path, offset } = selection.start;
  const node = state.getNodeAtPath(path);
  if (!node?.parent) return;
  const text = node.delta;
  if (text && text.length > 0 && offset === 0) {
    insertLineAbove(state, node);
    return;
  }

  const transaction = createTransaction(state);
  const above = isPictureOfStep(state.blockTypes, node) ? node.parent : node;
  const line = lineBeside(state.blockTypes, above, text?.slice(offset));
  if (text) {
    line.insertAll(node.children.map((child) => child.copyWith()));
    transaction.deleteText(node, offset, text.length - offset);
    transaction.deleteNodesAtPath([...path, 0], node.children.length);
  }
  transaction.add({ op: 'insert', path: pathNext(above.path), nodes: [line] });
  transaction.afterSelection = caretAt(pathNext(above.path));
  state.apply(transaction);
}

/** Whether the block is a picture at the end of an item of a numbered list. Behind it comes the next item. */
const isPictureOfStep = (types: BlockTypes, { type, parent, next }: Node): boolean =>
  !next && types.named(type)?.joinsStep === true && types.named(parent!.type)?.listBegins !== undefined;

/** The caret stays at the start of the block, which moves down. */
export function insertLineAbove(state: EditorState, node: Node): void {
  const transaction = createTransaction(state);
  const line = lineBeside(state.blockTypes, node);
  line.updateAttributes(listBeginning(state.blockTypes, node, line) ?? {});
  transaction.insertNode(node.path, line);
  transaction.afterSelection = caretAt(pathNext(node.path));
  state.apply(transaction);
}

/** A new line beside the block: an item of the same list, or else a paragraph. */
export function lineBeside(types: BlockTypes, { type, attributes }: Node, delta = new Delta()): Node {
  const item = types.named(type)?.newItem;
  const textDirection = attributeOf(attributes, 'textDirection');
  return new Node({
    type: item ? type : 'paragraph',
    attributes: {
      delta: delta.toJson(),
      ...item,
      ...(typeof textDirection === 'string' && { textDirection }),
    },
  });
}

/** What the first item says for its whole list, for the item that takes its place. Null for all others. */
export function listBeginning(types: BlockTypes, first: Node, heir: Node): Attributes | null {
  const key = heir.type === first.type ? types.named(first.type)?.listBegins : undefined;
  if (key === undefined || attributeOf(heir.attributes, key) !== null) return null;
  const beginning = attributeOf(first.attributes, key);
  return beginning === null ? null : { [key]: beginning };
}
