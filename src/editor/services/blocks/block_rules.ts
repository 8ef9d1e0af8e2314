import type { EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import { nodesBetween } from '~/editor/core/node_iterator.ts';

/** What the records of the blocks say to those who edit a document. */

/**
 * Whether blocks may stand beneath one of this type. Where they may not, an edit lets them follow it: a
 * block with children that it can't have would not be drawn.
 */
export const takesChildren = ({ blockTypes }: EditorState, type: string): boolean =>
  blockTypes.named(type)?.takesChildren ?? false;

/** Whether the caret can stand in the node. It stands beside a block that nobody knows, too. */
export const isSelectable = ({ blockTypes }: EditorState, node: Node): boolean =>
  !blockTypes.of(node)?.isFrame;

/** The first block that the caret can stand in. */
export function firstSelectable(state: EditorState): Node | null {
  const { root } = state.document;
  for (const node of nodesBetween(root)) if (node !== root && isSelectable(state, node)) return node;
  return null;
}

/** The table cell that the node stands in; null outside of tables. No edit joins texts of two cells. */
export function cellOf(node: Node): Node | null {
  for (let at: Node | null = node; at; at = at.parent) if (at.type === 'table/cell') return at;
  return null;
}

/** Whether pasted lines stay one block's text: in code, and in a table cell, which shows a single block. */
export const keepsLineBreaks = ({ blockTypes }: EditorState, node: Node): boolean =>
  cellOf(node) !== null || (blockTypes.named(node.type)?.isMultiline ?? false);
