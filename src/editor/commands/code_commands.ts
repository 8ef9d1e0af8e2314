import { caretIn } from '~/editor/core/caret.ts';
import { Delta } from '~/editor/core/delta.ts';
import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import { paragraphNode } from '~/editor/core/node_builders.ts';
import { pathEquals, pathNext } from '~/editor/core/path.ts';
import { caretAt, selectionIn } from '~/editor/core/selection.ts';
import { normalized } from '~/editor/core/selection_order.ts';
import { isMultiline } from '../services/blocks/block_rules.ts';
import { wholeBlock } from '../services/geometry/block_edges.ts';
import { CommandShortcutEvent, type KeyEventResult } from '../services/keyboard/command_shortcut_event.ts';
import { insertTextAtCaret } from './insert_text.ts';
import { lineEdge } from './line_edges.ts';

/**
 * Keys in a text of several lines, such as code. They stand before the general ones. To paste needs none: such a
 * text keeps the line breaks of all that is pasted.
 */

const unit = '  ';

/** The selection, or the caret, within a block whose text can have several lines. */
type Stretch = { readonly node: Node; readonly text: string; readonly start: number; readonly end: number };

/** Null when the selection spans several blocks, or when its block can only hold one line. */
function stretchInCode(state: EditorState): Stretch | null {
  const { selection } = state;
  if (!selection || !pathEquals(selection.start.path, selection.end.path)) return null;
  const { start, end } = normalized(state, selection);
  const node = state.getNodeAtPath(start.path);
  const text = node && isMultiline(state, node) ? node.delta?.toPlainText() : undefined;
  return text === undefined ? null : { node: node!, text, start: start.offset, end: end.offset };
}

const inCode = (
  key: string,
  command: string,
  description: string,
  edit: (state: EditorState, stretch: Stretch) => KeyEventResult,
) =>
  new CommandShortcutEvent({
    key,
    command,
    description,
    handler: (state) => {
      const stretch = stretchInCode(state);
      return stretch ? edit(state, stretch) : 'ignored';
    },
  });

const insertParagraphAfterCodeBlockCommand = inCode(
  'insert a new paragraph next to the code block',
  'shift+enter',
  'Insert a new paragraph next to the code block',
  (state, { node, text, start, end }) => {
    if (start < end) return 'ignored';
    const transaction = createTransaction(state);
    const place = pathNext(node.path);
    if (start < text.length) transaction.deleteText(node, start, text.length - start);
    transaction.insertNode(place, paragraphNode({ delta: node.delta!.slice(start) }));
    transaction.afterSelection = caretAt(place);
    state.apply(transaction);
    // As behind Enter: undo takes back the next line's words alone.
    state.undoManager.seal();
    return 'handled';
  },
);

/** Where the selected lines begin. One before whose first letter the selection ends isn't among them. */
function lineStarts({ text, start, end }: Stretch): number[] {
  const starts = [lineEdge(text, start, 'start')];
  for (let at = text.indexOf('\n', start) + 1; at > 0 && at < end; at = text.indexOf('\n', at) + 1)
    starts.push(at);
  return starts;
}

/** Changes the beginnings of the lines, and keeps the same letters selected. */
function editLines(state: EditorState, stretch: Stretch, isIndent: boolean): KeyEventResult {
  const { node, text, start, end } = stretch;
  const starts = lineStarts(stretch).filter((at) => isIndent || text.startsWith(unit, at));
  if (starts.length === 0) return 'handled';
  const change = new Delta();
  starts.forEach((at, index) => {
    change.retain(at - (index > 0 ? starts[index - 1]! + (isIndent ? 0 : unit.length) : 0));
    if (isIndent) change.insert(unit);
    else change.delete(unit.length);
  });
  const moved = (offset: number) =>
    starts.reduce((to, at) => {
      if (at > offset) return to;
      return isIndent ? to + unit.length : to - Math.min(unit.length, offset - at);
    }, offset);
  const transaction = createTransaction(state);
  transaction.changeText(node, change);
  transaction.afterSelection = selectionIn(node.path, moved(start), moved(end));
  state.apply(transaction);
  return 'handled';
}

const indentCodeLineCommand = inCode(
  'tab to insert two spaces at the line start in code block',
  'tab',
  'Insert two spaces at the line start in code block',
  (state, stretch) => editLines(state, stretch, true),
);

const outdentCodeLineCommand = inCode(
  'shift + tab to delete two spaces at the line start in code block',
  'shift+tab',
  'Delete two spaces at the line start in code block',
  (state, stretch) => editLines(state, stretch, false),
);

const selectAllInCodeBlockCommand = inCode(
  'ctrl + a to select all content inside a code block',
  'ctrl+a',
  'Select all content inside a code block',
  (state, { node, text, start, end }) => {
    // The second press selects the whole page. In empty code, only the reason tells it from the first.
    const isAgain = state.selectionUpdateReason === 'selectAll';
    if (isAgain && end - start === text.length) return 'ignored';
    void state.updateSelectionWithReason(wholeBlock(node), { reason: 'selectAll' });
    return 'handled';
  },
);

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
