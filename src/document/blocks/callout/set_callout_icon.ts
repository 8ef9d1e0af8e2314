/*
 * Writes a new emoji and the caret behind the callout's text in a single transaction, unless the
 * block has left the document while the emoji was being chosen.
 */
import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import { caretAt } from '~/editor/core/selection.ts';
import { isInDocument } from '../../block_actions/run_block_action.ts';

/** Gives the callout an emoji, and goes on behind its words. */
export function setCalloutIcon(state: EditorState, node: Node, icon: string): void {
  if (!isInDocument(state, node)) return;
  const transaction = createTransaction(state);
  transaction.updateNode(node, { icon });
  // A node without a delta gets the caret at offset 0.
  transaction.afterSelection = caretAt(node.path, node.delta?.length ?? 0);
  state.apply(transaction);
}
