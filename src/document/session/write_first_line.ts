/*
 * Opens a document just long enough to put the given text at its top, one paragraph for each line,
 * and answers whether it could be opened.
 */
import { createTransaction } from '~/editor/core/editor_state.ts';
import { isEmptyLine, paragraphNode } from '~/editor/core/node_builders.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import type { WriteFirstLine } from '~/workspace/pages/first_line.ts';
import { joinDocument } from './document_session.ts';

export const writeFirstLine: WriteFirstLine = async (documentId, text) => {
  const { opening, leave } = joinDocument(documentId);
  const opened = await runCommand(opening);
  if (opened.kind === 'success') {
    const { editorState } = opened.value;
    const transaction = createTransaction(editorState);
    const [first] = editorState.document.root.children;
    transaction.insertNodes(
      [0],
      text.split('\n').map((line) => paragraphNode({ text: line })),
    );
    // An empty first line makes way for the text; one with content stays, below the new lines.
    if (first && isEmptyLine(first)) transaction.deleteNode(first);
    editorState.apply(transaction, { updateSelection: false });
  }
  // Left after a failed opening, too.
  await leave();
  return opened.kind === 'success';
};
