import { Delta } from './delta.ts';
import { createTransaction, type EditorState } from './editor_state.ts';
import type { Node } from './node.ts';
import { paragraphNode } from './node_builders.ts';
import { pathNext } from './path.ts';
import { caretAt, isCollapsed, type Position } from './selection.ts';

/**
 * Splits the block at the caret, or at the given position. The text behind it and the block's children
 * move into a new paragraph, which `makeNode` may turn into another kind of block. A block without text,
 * such as a table, stays whole. Nothing happens while a range is selected.
 */
export function insertNewLine(
  state: EditorState,
  { at, makeNode = (paragraph) => paragraph }: { at?: Position; makeNode?: (paragraph: Node) => Node } = {},
): void {
  const { selection } = state;
  if (!selection || !isCollapsed(selection)) return;
  const { path, offset } = at ?? selection.start;
  const node = state.getNodeAtPath(path);
  if (!node?.parent) return;

  const transaction = createTransaction(state);
  const text = node.delta;
  const { textDirection } = node.attributes;
  const newLine = paragraphNode({
    delta: text?.slice(offset) ?? new Delta(),
    textDirection: typeof textDirection === 'string' ? textDirection : undefined,
    children: text ? node.children.map((child) => child.copyWith()) : [],
  });
  if (text) {
    transaction.deleteText(node, offset, text.length - offset);
    transaction.deleteNodesAtPath([...path, 0], node.children.length);
  }
  transaction.add({ op: 'insert', path: pathNext(path), nodes: [makeNode(newLine)] });
  transaction.afterSelection = caretAt(pathNext(path));
  state.apply(transaction);
}
