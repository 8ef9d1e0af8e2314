import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import { isEmptyLine, paragraphNode } from '~/editor/core/node_builders.ts';
import { caretAt } from '~/editor/core/selection.ts';

/** Puts the caret into an empty last line, and adds one where there is none. */
export function moveCaretToDocumentEnd(state: EditorState): void {
  const { children } = state.document.root;
  const hasEmptyLine = isEmptyLine(children.at(-1));
  const end = [hasEmptyLine ? children.length - 1 : children.length];
  if (!hasEmptyLine) {
    const transaction = createTransaction(state);
    transaction.insertNode(end, paragraphNode());
    state.apply(transaction, { updateSelection: false, isLook: true });
  }
  void state.updateSelectionWithReason(caretAt(end), { reason: 'uiEvent' });
}
