import type { Caret } from '~/editor/core/caret.ts';
import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import type { Transaction } from '~/editor/core/transaction.ts';

/** The sign that is about to mean something is written first, in a step of its own: one undo brings it back. */
export function writeSign(state: EditorState, { node, offset }: Caret, sign: string): void {
  applyStep(state, (transaction) => {
    transaction.insertText(node, offset, sign, { toggledAttributes: state.toggledStyles.state });
  });
}

/** Makes the edit a step of its own for undo. */
export function applyStep(state: EditorState, edit: (transaction: Transaction) => void): void {
  const transaction = createTransaction(state);
  edit(transaction);
  state.apply(transaction);
  state.undoManager.seal();
}
