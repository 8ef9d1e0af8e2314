import { attributeOf } from '~/editor/core/attributes.ts';
import { type Caret, caretIn } from '~/editor/core/caret.ts';
import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import { signBefore } from '~/editor/core/graphemes.ts';
import type { Node } from '~/editor/core/node.ts';
import { isEmptyLine } from '~/editor/core/node_builders.ts';
import { pathIsAncestor, pathNext } from '~/editor/core/path.ts';
import { caretAt } from '~/editor/core/selection.ts';
import { normalized } from '~/editor/core/selection_order.ts';
import {
  cellOf,
  isFolded,
  isFoldedAway,
  isSelectable,
  placeBehind,
  showsChildren,
} from '../services/blocks/block_rules.ts';
import { EditorServiceKeys } from '../services/editor_service_keys.ts';
import { startOf } from '../services/geometry/block_edges.ts';
import { deleteSelection, deleteTextlessBlock } from '../services/input/delete_selection.ts';
import { CommandShortcutEvent, type KeyEventResult } from '../services/keyboard/command_shortcut_event.ts';
import { edgeOfLine } from './caret_steps.ts';
import { nodesAfter, nodesBefore } from './reading_order.ts';
import { turnBlocks } from './turn_block.ts';
import { type Towards, wordFrom } from './word_steps.ts';

export const convertToParagraphCommand = new CommandShortcutEvent({
  key: 'convert to paragraph',
  command: 'backspace',
  description: 'convert to paragraph',
  handler: (state) => {
    const caret = caretIn(state);
    if (!caret?.node.delta || caret.offset > 0) return 'ignored';
    if (!state.blockTypes.named(caret.node.type)?.backspaceMakesParagraph) return 'ignored';
    if (deleteEmptyLineAbove(state, caret.node)) return 'handled';
    const transaction = createTransaction(state);
    turnBlocks(state, transaction, [caret.node], ({ delta, attributes }) => {
      const textDirection = attributeOf(attributes, 'textDirection');
      return {
        type: 'paragraph',
        attributes: { delta: delta!.toJson(), ...(textDirection !== null && { textDirection }) },
      };
    });
    transaction.afterSelection = state.selection;
    state.apply(transaction);
    return 'handled';
  },
});

export const backspaceCommand = new CommandShortcutEvent({
  key: 'backspace',
  command: 'backspace, shift+backspace',
  description: 'Delete character to the left',
  handler: (state, isHeld) => {
    if (deleteSelected(state)) return 'handled';
    const caret = caretIn(state);
    if (!caret) return 'ignored';
    const { node, offset } = caret;
    const transaction = createTransaction(state);
    if (!node.delta) {
      if (isHeld) return 'handled';
      deleteTextlessBlock(transaction, node);
    } else if (offset > 0) {
      const start = signBefore(node.delta.toPlainText(), offset);
      transaction.deleteText(node, start, offset - start);
    } else if (!node.next && !node.childAt(0) && node.parent?.delta) {
      // The last line of a list item leaves it before it joins another one.
      const path = pathNext(node.parent.path);
      transaction.insertNode(path, node);
      transaction.deleteNode(node);
      transaction.afterSelection = caretAt(path);
    } else {
      const before = blockBeside(state, node, nodesBefore(node));
      if (!before) return deleteLineBelowTable(state, node, isHeld);
      if (!before.delta) return deleteBesideTextless(state, caret, before, isHeld);
      if (deleteEmptyLine(state, before, node)) return 'handled';
      transaction.mergeText(before, node);
      const place = before === node.parent ? node.path : placeBehind(state, before, node.childAt(0)?.type);
      transaction.insertNodes(place, node.children);
      transaction.deleteNodesAtPath(node.path);
    }
    state.apply(transaction);
    return 'handled';
  },
});

export const deleteCommand = new CommandShortcutEvent({
  key: 'Delete Key',
  command: 'delete',
  description: 'Delete character to the right',
  handler: (state, isHeld) => {
    if (deleteSelected(state)) return 'handled';
    const caret = caretIn(state);
    if (!caret?.node.delta) return 'ignored';
    const { node, offset } = caret;
    const text = caret.node.delta;
    const transaction = createTransaction(state);
    if (offset < text.length) {
      transaction.deleteText(node, offset, text.nextRunePosition(offset) - offset);
    } else {
      const after = blockBeside(state, node, nodesAfter(node));
      if (!after || !isWithin(after, node.parent)) return 'ignored';
      if (!after.delta) return deleteBesideTextless(state, caret, after, isHeld);
      if (deleteEmptyLine(state, node, after)) return 'handled';
      transaction.mergeText(node, after);
      transaction.insertNodes(placeOfChildren(state, node, after), after.children);
      transaction.deleteNodesAtPath(after.path);
    }
    state.apply(transaction);
    return 'handled';
  },
});

export const deleteLeftWordCommand = new CommandShortcutEvent({
  key: 'delete the left word',
  command: 'ctrl+backspace',
  description: 'delete word at left',
  handler: (state, isHeld) => deleteWord(state, 'start', isHeld),
});

export const deleteRightWordCommand = new CommandShortcutEvent({
  key: 'delete the right word',
  command: 'ctrl+delete',
  description: 'delete word at right',
  handler: (state, isHeld) => deleteWord(state, 'end', isHeld),
});

export const deleteLeftLineCommand = new CommandShortcutEvent({
  key: 'delete the left line',
  command: 'ctrl+alt+backspace',
  description: 'Delete to beginning of line',
  handler: (state) => {
    const caret = caretIn(state);
    if (!caret?.node.delta) return 'ignored';
    const { node, offset } = caret;
    const start = edgeOfLine(state, { path: node.path, offset }, 'start');
    return deleteStretch(state, node, start.offset, offset);
  },
});

export const deleteShownLineCommand = new CommandShortcutEvent({
  key: 'delete the left line on the screen',
  command: 'cmd+backspace',
  description: 'Delete to beginning of line on the screen',
  handler: (state, isHeld) => {
    if (deleteSelected(state)) return 'handled';
    const caret = caretIn(state);
    if (!caret?.node.delta) return 'ignored';
    const { node, offset } = caret;
    const place = state.selection!.end;
    const geometry = state.services.get(EditorServiceKeys.geometry);
    const start = geometry?.edgeOfLine(place, 'start') ?? edgeOfLine(state, place, 'start');
    if (start.offset === offset) return backspaceCommand.execute(state, isHeld);
    return deleteStretch(state, node, start.offset, offset);
  },
});

function deleteWord(state: EditorState, towards: Towards, isHeld?: boolean): KeyEventResult {
  if (deleteSelected(state)) return 'handled';
  const caret = caretIn(state);
  if (!caret?.node.delta) return 'ignored';
  const { node, offset } = caret;
  // At its edge a block has no word left: it joins the next one, as without Control.
  if (towards === 'start' && offset === 0) return backspaceCommand.execute(state, isHeld);
  if (towards === 'end' && offset === caret.node.delta.length) return deleteCommand.execute(state, isHeld);
  const edge = wordFrom(node, offset, towards);
  return deleteStretch(state, node, Math.min(edge, offset), Math.max(edge, offset));
}

/** Deletes a selected text, or the block that is selected as a whole. */
function deleteSelected(state: EditorState): boolean {
  const { selection } = state;
  if (!selection || state.selectionType !== 'block') return deleteSelection(state);
  const transaction = createTransaction(state);
  transaction.deleteNodesAtPath(normalized(state, selection).start.path);
  state.apply(transaction);
  state.selectionType = null;
  return true;
}

function deleteStretch(state: EditorState, node: Node, start: number, end: number): KeyEventResult {
  const transaction = createTransaction(state);
  transaction.deleteText(node, start, end - start);
  state.apply(transaction);
  return 'handled';
}

/** The nearest block in sight that the caret can stand in; null where a table begins or a cell ends first. */
function blockBeside(state: EditorState, node: Node, others: Iterable<Node>): Node | null {
  for (const other of others) {
    if (cellOf(state, other) !== cellOf(state, node)) return null;
    if (isSelectable(state, other) && !isFoldedAway(state, other)) return other;
  }
  return null;
}

/**
 * Handles Backspace and Delete between a text and a block without text, such as a picture. An empty line is removed,
 * and the caret goes to the picture; otherwise the picture is removed. A key that is held down does neither.
 */
function deleteBesideTextless(
  state: EditorState,
  { node, offset }: Caret,
  textless: Node,
  isHeld = false,
): KeyEventResult {
  if (isHeld) return 'handled';
  const transaction = createTransaction(state);
  if (node.delta!.length === 0 && !node.childAt(0)) {
    transaction.deleteNode(node);
    transaction.keepSelection(caretAt(textless.path));
  } else {
    // The text with the caret may stand beneath this block.
    if (pathIsAncestor(textless.path, node.path)) return 'handled';
    transaction.insertNodes(pathNext(textless.path), textless.children);
    transaction.deleteNodesAtPath(textless.path);
    transaction.keepSelection(caretAt(node.path, offset));
  }
  state.apply(transaction);
  return 'handled';
}

/**
 * Removes an empty line above a text, as if it had been selected: joined to the line, the text would get the line's
 * type. False for any other line.
 */
function deleteEmptyLine(state: EditorState, line: Node, below: Node): boolean {
  const holdsHidden = isFolded(state, line) && line.childAt(0) !== null;
  if (line.delta?.length !== 0 || !below.delta?.length || holdsHidden) return false;
  return deleteSelection(state, { start: startOf(line), end: startOf(below) });
}

/** Joins no text to a table's cell: only an empty line below a table goes, and the caret enters the last cell. */
function deleteLineBelowTable(state: EditorState, line: Node, isHeld = false): KeyEventResult {
  const isBelowTable = line.previous && state.blockTypes.named(line.previous.type)?.grid !== undefined;
  if (!isBelowTable || line.delta?.length !== 0 || line.childAt(0)) return 'ignored';
  if (isHeld) return 'handled';
  const transaction = createTransaction(state);
  transaction.deleteNode(line);
  for (const last of nodesBefore(line)) {
    if (!isSelectable(state, last) || isFoldedAway(state, last)) continue;
    transaction.afterSelection = caretAt(last.path, last.delta?.length ?? 0);
    break;
  }
  state.apply(transaction);
  return 'handled';
}

/**
 * Backspace at the start of a block first removes the empty line above it, or in a list the empty item, and only then
 * turns the block into a paragraph. Enter at the start of a block makes such lines.
 */
function deleteEmptyLineAbove(state: EditorState, node: Node): boolean {
  const above = blockBeside(state, node, nodesBefore(node));
  if (!above) return false;
  const [own, others] = [node, above].map(({ type }) => state.blockTypes.named(type));
  const isItem = own?.isListItem && others?.isListItem;
  const isLine = !own?.newItem && above === node.previous && isEmptyLine(above);
  return (isItem || isLine) && deleteEmptyLine(state, above, node);
}

function isWithin(node: Node, parent: Node | null): boolean {
  for (let at = node.parent; at; at = at.parent) if (at === parent) return true;
  return false;
}

/** Where the children of a block go whose text joins that of `node`. */
function placeOfChildren(state: EditorState, node: Node, joined: Node) {
  if (joined.parent === node) return joined.path;
  return showsChildren(state, node) ? [...node.path, node.children.length] : pathNext(node.path);
}
