import { type Caret, caretIn } from '~/editor/core/caret.ts';
import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import { paragraphNode } from '~/editor/core/node_builders.ts';
import { pathEquals, pathNext } from '~/editor/core/path.ts';
import { caretAt } from '~/editor/core/selection.ts';
import type { Transaction } from '~/editor/core/transaction.ts';
import { isMultiline } from '../services/blocks/block_rules.ts';
import { wholeBlock } from '../services/geometry/block_edges.ts';
import { CommandShortcutEvent } from '../services/keyboard/command_shortcut_event.ts';
import { insertTextAtCaret } from './insert_text.ts';
import { lineEdge } from './line_edges.ts';

/**
 * Keys in a text of several lines, such as code. They stand before the general ones. To paste needs none: such a
 * text keeps the line breaks of all that is pasted.
 */

const unit = '  ';

const inCode = (
  key: string,
  command: string,
  description: string,
  edit: (transaction: Transaction, caret: Caret) => void,
) =>
  new CommandShortcutEvent({
    key,
    command,
    description,
    handler: (state) => {
      const caret = caretIn(state);
      if (!caret?.node.delta || !isMultiline(state, caret.node)) return 'ignored';
      const transaction = createTransaction(state);
      edit(transaction, caret);
      if (transaction.operations.length > 0) state.apply(transaction);
      return 'handled';
    },
  });

/** Where the caret's line begins. */
const lineStart = ({ node, offset }: Caret): number => lineEdge(node.delta!.toPlainText(), offset, 'start');

const insertParagraphAfterCodeBlockCommand = inCode(
  'insert a new paragraph next to the code block',
  'shift+enter',
  'Insert a new paragraph next to the code block',
  (transaction, { node, offset }) => {
    const text = node.delta!;
    const place = pathNext(node.path);
    if (offset < text.length) transaction.deleteText(node, offset, text.length - offset);
    transaction.insertNode(place, paragraphNode({ delta: text.slice(offset) }));
    transaction.afterSelection = caretAt(place);
  },
);

const indentCodeLineCommand = inCode(
  'tab to insert two spaces at the line start in code block',
  'tab',
  'Insert two spaces at the line start in code block',
  (transaction, caret) => {
    const { node, offset } = caret;
    transaction.insertText(node, lineStart(caret), unit);
    transaction.afterSelection = caretAt(node.path, offset + unit.length);
  },
);

const outdentCodeLineCommand = inCode(
  'shift + tab to delete two spaces at the line start in code block',
  'shift+tab',
  'Delete two spaces at the line start in code block',
  (transaction, caret) => {
    const { node, offset } = caret;
    const start = lineStart(caret);
    if (!node.delta!.toPlainText().startsWith(unit, start)) return;
    transaction.deleteText(node, start, unit.length);
    transaction.afterSelection = caretAt(node.path, Math.max(start, offset - unit.length));
  },
);

const selectAllInCodeBlockCommand = new CommandShortcutEvent({
  key: 'ctrl + a to select all content inside a code block',
  command: 'ctrl+a',
  description: 'Select all content inside a code block',
  handler: (state) => {
    const { selection } = state;
    const node =
      selection && pathEquals(selection.start.path, selection.end.path)
        ? state.getNodeAtPath(selection.start.path)
        : null;
    if (!node?.delta || !isMultiline(state, node)) return 'ignored';
    void state.updateSelectionWithReason(wholeBlock(node), { reason: 'selectAll' });
    return 'handled';
  },
});

export const codeBlockCommands = [
  insertParagraphAfterCodeBlockCommand,
  selectAllInCodeBlockCommand,
  indentCodeLineCommand,
  outdentCodeLineCommand,
];

/** Enter breaks the line and leaves the text one. Whether the caret stands in such a text. */
export function breakLine(state: EditorState): boolean {
  const caret = caretIn(state);
  if (!caret || !isMultiline(state, caret.node)) return false;
  insertTextAtCaret(state, '\n');
  return true;
}
