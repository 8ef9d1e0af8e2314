import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import { paragraphNode } from '~/editor/core/node_builders.ts';
import { pathNext } from '~/editor/core/path.ts';
import { caretAt } from '~/editor/core/selection.ts';
import { EditorServiceKeys } from '~/editor/services/editor_service_keys.ts';
import type { BlockActionBottomSheetType } from '~/ui_kit/action_sheet/block_action_sheet_body.tsx';

/** What can be done with any block as a whole. */
export type MobileBlockAction = BlockActionBottomSheetType;

/** Each is one step to undo. A block that has gone meanwhile is left alone. */
export function runBlockAction(state: EditorState, node: Node, action: MobileBlockAction): void {
  if (!isInDocument(state, node)) return;
  const transaction = createTransaction(state);
  if (action === 'delete') {
    transaction.deleteNode(node);
  } else if (action === 'duplicate') {
    transaction.insertNode(pathNext(node.path), node.copyWith());
  } else {
    const place = action === 'insertAbove' ? node.path : pathNext(node.path);
    transaction.insertNode(place, paragraphNode());
    transaction.afterSelection = caretAt(place);
  }
  state.apply(transaction);
  if (action !== 'duplicate') return;
  // The page scrolls to the copy, which the caret doesn't enter.
  const copy = state.getNodeAtPath(pathNext(node.path));
  if (copy) state.services.get(EditorServiceKeys.scrollService)?.showAdded(copy);
}

export const isInDocument = ({ document }: EditorState, node: Node): boolean =>
  node.parent !== null && node.root === document.root;
