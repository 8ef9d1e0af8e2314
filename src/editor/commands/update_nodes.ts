import type { Attributes } from '~/editor/core/attributes.ts';
import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import { seenInSelection } from '../services/blocks/block_rules.ts';

/** Gives all selected blocks that are seen the attributes; a null takes one away. What is selected stays so. */
export function updateNodesInSelection(
  state: EditorState,
  attributes: Attributes,
  selectionExtraInfo: Attributes | null = null,
): void {
  const { selection } = state;
  const nodes = selection ? seenInSelection(state, selection) : [];
  if (nodes.length === 0) return;
  const transaction = createTransaction(state);
  for (const node of nodes) transaction.updateNode(node, attributes);
  transaction.afterSelection = selection;
  transaction.selectionExtraInfo = selectionExtraInfo;
  state.apply(transaction);
}
