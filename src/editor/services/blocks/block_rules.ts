import { type Attributes, attributeOf } from '~/editor/core/attributes.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import { deepestLevel, levelOf } from '~/editor/core/levels.ts';
import type { Node } from '~/editor/core/node.ts';
import { lastWithin, nodesBetween } from '~/editor/core/node_iterator.ts';
import { type Path, pathNext } from '~/editor/core/path.ts';
import type { Selection } from '~/editor/core/selection.ts';

/** What the records of the blocks say to those who edit a document. */

/**
 * Whether blocks may stand beneath one of this type. Where they may not, an edit lets them follow it: a
 * block with children that it can't have would not be drawn.
 */
export const takesChildren = ({ blockTypes }: EditorState, type: string): boolean =>
  blockTypes.named(type)?.takesChildren ?? false;

/** Whether what stands beneath the block is folded away. */
export function isFolded({ blockTypes }: EditorState, { type, attributes }: Node): boolean {
  const key = blockTypes.named(type)?.foldedBy;
  return key !== undefined && attributeOf(attributes, key) === true;
}

/** What shows again all that stands beneath a folded block; null for a block that isn't folded. */
export const unfolding = (state: EditorState, node: Node): Attributes | null =>
  isFolded(state, node) ? { [state.blockTypes.named(node.type)!.foldedBy!]: false } : null;

/** Whether the block stands where nobody sees it, beneath a folded one. */
export function isFoldedAway(state: EditorState, node: Node): boolean {
  for (let above = node.parent; above; above = above.parent) if (isFolded(state, above)) return true;
  return false;
}

/**
 * The selected blocks that people see, in the direction of the selection. What changes how blocks look, or what they
 * are, leaves alone what is folded away between them; only copies and deletions take that along.
 */
export const seenInSelection = (state: EditorState, selection: Selection): Node[] =>
  state.getNodesInSelection(selection).filter((node) => !isFoldedAway(state, node));

/** Whether the blocks that an edit has left over can go beneath this one and still be seen. */
export const showsChildren = (state: EditorState, node: Node): boolean =>
  takesChildren(state, node.type) && !isFolded(state, node);

/** Where a block of the type goes that comes behind another one: a picture beneath the step of a numbered list. */
export function placeBehind({ blockTypes }: EditorState, node: Node, type = ''): Path {
  const isStep = blockTypes.named(node.type)?.listBegins !== undefined && levelOf(node) < deepestLevel;
  const joins = isStep && blockTypes.named(type)?.joinsStep;
  return joins ? [...node.path, node.children.length] : pathNext(node.path);
}

/** Whether the caret can stand in the node. It stands beside a block that nobody knows, too. */
export const isSelectable = ({ blockTypes }: EditorState, node: Node): boolean =>
  !blockTypes.of(node)?.isFrame;

/** The first block that the caret can stand in, in the document or in one of its blocks. */
export function firstSelectable(state: EditorState, frame: Node = state.document.root): Node | null {
  for (const node of nodesBetween(frame, lastWithin(frame))) if (isSelectable(state, node)) return node;
  return null;
}

/** The table cell that the node stands in; null outside of tables. No edit joins texts of two cells. */
export const cellOf = ({ blockTypes }: EditorState, node: Node): Node | null => blockTypes.cellOf(node);

/** Whether the block's text runs over several lines, as code does. Signs are mere signs there. */
export const isMultiline = ({ blockTypes }: EditorState, node: Node): boolean =>
  blockTypes.named(node.type)?.isMultiline ?? false;

/** Whether pasted lines stay one block's text: in code, and in a table cell, which mostly holds a single block. */
export const keepsLineBreaks = (state: EditorState, node: Node): boolean =>
  cellOf(state, node) !== null || isMultiline(state, node);
