import { caretIn } from '~/editor/core/caret.ts';
import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';

/** Writes the text as it is, whatever its signs could mean. Nothing happens while a range is selected. */
export function insertTextAtCaret(state: EditorState, text: string): void {
  const caret = caretIn(state);
  if (!caret) return;
  const transaction = createTransaction(state);
  transaction.insertText(caret.node, caret.offset, text);
  state.apply(transaction);
}
