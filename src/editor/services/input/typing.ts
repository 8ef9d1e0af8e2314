import { type Attributes, isBlank, textUnder } from '~/editor/core/attributes.ts';
import { Delta } from '~/editor/core/delta.ts';
import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import { insertNewLine } from '~/editor/core/insert_new_line.ts';
import type { Node } from '~/editor/core/node.ts';
import { paragraphNode } from '~/editor/core/node_builders.ts';
import { applyAsOne, trialOf } from '~/editor/core/one_transaction.ts';
import { pathEquals } from '~/editor/core/path.ts';
import { caretAt, type Position, selectionIn } from '~/editor/core/selection.ts';
import { normalized } from '~/editor/core/selection_order.ts';
import { standsForObject } from '~/editor/core/text_object.ts';
import { isInsert } from '~/editor/core/text_operation.ts';
import { type Transaction, typedLooks } from '~/editor/core/transaction.ts';
import { isMultiline, keepsLineBreaks } from '../blocks/block_rules.ts';
import { insertBlocks } from '../clipboard/insert_blocks.ts';
import type { CommandDispatcher } from '../keyboard/command_dispatcher.ts';
import { deleteSelection } from './delete_selection.ts';
import type { FieldSelection, TextEdit } from './field_value.ts';

/**
 * Does to the selected text what the input method has done to the field that stands for it, and selects
 * what it has selected there. Enter, and a Backspace that takes away no letter, are left to the commands; a
 * single character to its shortcuts first.
 */
export function applyTyping(
  state: EditorState,
  dispatcher: CommandDispatcher,
  edit: TextEdit,
  selectionAfter?: FieldSelection,
): void {
  if (!state.selection) return;
  const { start, end } = normalized(state, state.selection);
  const isInOneBlock = pathEquals(start.path, end.path);
  const text = state.getNodeAtPath(start.path)?.delta?.toPlainText();
  const takesLetters = edit.start < edit.end && isInOneBlock && text !== undefined;
  if (edit.text === '' && (!takesLetters || state.selectionType === 'block')) {
    dispatcher.backspace();
    return;
  }
  // The input method may also correct a word somewhere else than where one writes.
  const isAtCaret = !isInOneBlock || (edit.start === start.offset && edit.end === end.offset);
  const isCode = isInOneBlock && isMultiline(state, state.getNodeAtPath(start.path)!);
  const hasMeaning = isAtCaret && (!isCode || edit.text === '\n');
  if (hasMeaning && signAndBlank.test(edit.text)) {
    typeSignAndBlank(state, dispatcher, edit);
    return;
  }
  const escaped = hasMeaning ? withoutBackslash(state, dispatcher, text ?? '', edit) : null;
  if (hasMeaning && !escaped && isTakenByShortcut(dispatcher, edit.text)) return;

  const styles = state.toggledStyles.state;
  if (!isInOneBlock) deleteSelection(state);
  const isOnPicture = !selectedNode(state)?.delta;
  if (isOnPicture) {
    // What is typed on a block without text follows it.
    state.selection = caretAt(state.selection.start.path);
    insertNewLine(state);
    begunUnseen.add(selectedNode(state)!);
  }
  // A word that is corrected away from the caret keeps its looks.
  const ownStyles = isAtCaret ? styles : {};
  write(state, escaped ?? edit, ownStyles, escaped || isOnPicture ? undefined : selectionAfter);
  // Styles that were switched on for the next letter stay on while the typing goes on.
  if (!isBlank(styles)) state.toggledStyles.state = styles;
}

/**
 * The lines that began with what was typed on a picture. One sees only then whether such a line is an item of a list, and
 * may write its number, too.
 */
export const begunUnseen = new WeakSet<Node>();

const signAndBlank = /^[\p{Punctuation}`~>=] $/u;

/** Some keyboards send a sign only together with the blank behind it. Each of the two may mean something. */
function typeSignAndBlank(
  state: EditorState,
  dispatcher: CommandDispatcher,
  { text, ...place }: TextEdit,
): void {
  applyTyping(state, dispatcher, { ...place, text: text.slice(0, -1) });
  const caret = state.selection!.end.offset;
  applyTyping(state, dispatcher, { start: caret, end: caret, text: ' ' });
}

const selectedNode = ({ selection, document }: EditorState): Node | null =>
  selection && document.nodeAtPath(selection.start.path);

/**
 * Goes on with a word in a block that the selection has left meanwhile, and leaves the selection where it
 * is.
 */
export function applyTypingElsewhere(state: EditorState, node: Node, edit: TextEdit): void {
  if (!node.delta) return;
  const transaction = createTransaction(state);
  replaceText(transaction, node, edit);
  const moved = (place: Position): Position =>
    pathEquals(place.path, node.path) && place.offset >= edit.end
      ? { ...place, offset: place.offset + edit.text.length - (edit.end - edit.start) }
      : place;
  const { selection } = state;
  transaction.afterSelection = selection && { start: moved(selection.start), end: moved(selection.end) };
  state.apply(transaction);
}

const isTakenByShortcut = (dispatcher: CommandDispatcher, text: string): boolean =>
  text === '\n' ? dispatcher.enter() : text.length === 1 && dispatcher.type(text);

/** Signs within words that a backslash keeps as they are: "\*", "=\>", and the end of a Markdown link. */
const escapedSign = /\\[_*~`]$|=\\>$|\]\([^()]*\\\)$/;

/** The same for signs that only mean something together with the blank behind them. */
const escapedBeforeBlank = /\\([->"“”„#\]])$/;
/** The same for two hyphens between words, which become a dash at the next letter. */
const escapedBeforeLetter = /(?<=-)\\(-)$/;

/** Behind a blank, or a sign that opens something, a sign of the first kind may begin a stretch. */
const mayOpen = /(?:^|[\s\p{Ps}\p{Pi}"'])\\$/u;

/**
 * A backslash before a sign that would format the text makes it a mere sign, and goes as soon as the sign would
 * mean something. In a path it wouldn't: "C:\\old\\_new".
 */
function withoutBackslash(
  state: EditorState,
  dispatcher: CommandDispatcher,
  text: string,
  { start, end, text: typed }: TextEdit,
): TextEdit | null {
  const before = text.slice(0, start);
  const isEscaped =
    escapedSign.test(before + typed) &&
    (!/^[_*~`]$/.test(typed) || mayOpen.test(before) || wouldMean(state, dispatcher, typed));
  const escaped = isEscaped
    ? /\\()$/.exec(before)
    : (typed === ' ' && escapedBeforeBlank.exec(before)) ||
      (/^\p{L}/u.test(typed) && escapedBeforeLetter.exec(before));
  return escaped ? { start: start - escaped[0].length, end, text: escaped[1] + typed } : null;
}

/** Whether a shortcut would take the sign if the backslash before it weren't there. */
function wouldMean(state: EditorState, dispatcher: CommandDispatcher, sign: string): boolean {
  const trial = trialOf(state);
  const { path, offset } = trial.selection!.start;
  const transaction = createTransaction(trial);
  transaction.deleteText(trial.getNodeAtPath(path)!, offset - 1, 1);
  trial.apply(transaction);
  return dispatcher.type(sign, trial);
}

function write(
  state: EditorState,
  edit: TextEdit,
  styles: Attributes,
  selectionAfter?: FieldSelection,
): void {
  const node = selectedNode(state);
  if (!node?.delta) return;
  if (edit.text.includes('\n') && !keepsLineBreaks(state, node)) {
    writeLines(state, node, edit, styles);
    return;
  }
  const transaction = createTransaction(state);
  replaceText(transaction, node, edit, styles);
  if (selectionAfter) {
    transaction.afterSelection = selectionIn(node.path, selectionAfter.start, selectionAfter.end);
  }
  state.apply(transaction);
}

function replaceText(
  transaction: Transaction,
  node: Node,
  { start, end, text }: TextEdit,
  styles: Attributes = {},
): void {
  if (text === '') transaction.deleteText(node, start, end - start);
  else if (start === end) transaction.insertText(node, start, text, { toggledAttributes: styles });
  else transaction.replaceText(node, start, end - start, text, { ...looksAt(node, start), ...styles });
}

/** A corrected word looks like the one it replaces. What stands for a thing, such as a mention, goes with it. */
function looksAt(node: Node, offset: number): Attributes {
  const [character] = node.delta!.slice(offset, offset + 1);
  const looks = isInsert(character) ? character.attributes : undefined;
  return looks && !standsForObject(looks) ? looks : {};
}

/** Puts the lines in the place of the stretch. The first one goes on with the text there. */
function writeLines(
  state: EditorState,
  node: Node,
  { start, end, text }: TextEdit,
  styles: Attributes,
): void {
  const [first = '', ...others] = text.split('\n');
  const looks = typedLooks(node.delta!, start, styles);
  const textDirection = textUnder(node.attributes, 'textDirection');
  const lines = [
    new Delta().insert(first, looks),
    ...others.map((line) => new Delta().insert(line, styles)),
  ].map((delta) => paragraphNode({ delta, textDirection }));
  if (start === end) {
    state.selection = caretAt(node.path, start);
    insertBlocks(state, lines);
    return;
  }
  applyAsOne(state, (trial) => {
    deleteSelection(trial, selectionIn(node.path, start, end));
    insertBlocks(trial, lines);
  });
}
