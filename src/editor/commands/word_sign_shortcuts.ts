import type { Attributes } from '~/editor/core/attributes.ts';
import { caretIn } from '~/editor/core/caret.ts';
import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import { caretAt } from '~/editor/core/selection.ts';
import { inheritedTextAttributes, type Transaction } from '~/editor/core/transaction.ts';
import { isLinkAddress } from '~/platform/links.ts';
import type { CharacterShortcutEvent } from '../services/keyboard/character_shortcut_event.ts';
import { hasStyle, isStyleOn, type TextStyle } from './text_formats.ts';

/** Puts in the place of the signs what they mean. Answers with where the caret then stands. */
type Change = (transaction: Transaction, node: Node) => number;

/** Reads the text up to the sign that has just been typed, and with it. Null when it means nothing. */
type Reading = (text: string) => Change | null;

const wordSign = (
  key: string,
  character: string,
  read: Reading,
  style?: TextStyle,
): CharacterShortcutEvent => ({
  key,
  character,
  handler: (state) => {
    const caret = caretIn(state);
    const before = caret?.node.delta?.toPlainText().slice(0, caret.offset);
    if (!caret || !before || isStyleOn(state, 'code')) return false;
    // Behind an opening backquote somebody writes code, too.
    if (character !== '`' && before.split('`').length % 2 === 0) return false;
    const change = read(before + character);
    if (!change) return false;
    const { node, offset } = caret;
    // The sign comes first, in a step of its own: who meant it as it is has it back with one undo.
    applyStep(state, (transaction) => {
      transaction.insertText(node, offset, character, { toggledAttributes: state.toggledStyles.state });
    });
    applyStep(state, (transaction) => {
      transaction.afterSelection = caretAt(node.path, change(transaction, node));
    });
    // Behind the closing sign the text is as it was before the opening one.
    if (style && inheritedTextAttributes.has(style)) state.toggledStyles.state = { [style]: false };
    return true;
  },
});

function applyStep(state: EditorState, edit: (transaction: Transaction) => void): void {
  const transaction = createTransaction(state);
  edit(transaction);
  state.apply(transaction);
  state.undoManager.seal();
}

/** Keeps of a stretch only the words in it, and gives them new looks. */
function keepWords(
  transaction: Transaction,
  node: Node,
  [start, from, to, end]: readonly [start: number, from: number, to: number, end: number],
  looks: Attributes,
): number {
  transaction.formatText(node, from, to - from, looks);
  transaction.deleteText(node, to, end - to);
  transaction.deleteText(node, start, from - start);
  return start + to - from;
}

/** Words between two signs get a style, or lose the one that they have. */
const between = (sign: string, style: TextStyle, pattern: RegExp): CharacterShortcutEvent =>
  wordSign(
    `format the text surrounded by ${sign} to ${style}`,
    sign.at(-1)!,
    (text) => {
      const found = pattern.exec(text);
      if (!found) return null;
      const { index: start } = found;
      const [from, to] = [start + sign.length, text.length - sign.length];
      return (transaction, node) => {
        const looks = { [style]: hasStyle(node.delta!.slice(from, to), style) ? null : true };
        return keepWords(transaction, node, [start, from, to, text.length], looks);
      };
    },
    style,
  );

const replacing = (key: string, signs: string, pattern: RegExp, other: string): CharacterShortcutEvent =>
  wordSign(key, signs.at(-1)!, (text) => {
    if (!pattern.test(text)) return null;
    const start = text.length - signs.length;
    return (transaction, node) => {
      transaction.insertText(node, text.length, other);
      transaction.deleteText(node, start, signs.length);
      return start + other.length;
    };
  });

/** The address may itself hold a pair of brackets, as those of encyclopedias do. */
const markdownLink = /\[([^\][]*\S[^\][]*)\]\(((?:[^()]|\([^()]*\))+)\)$/;

const link = wordSign('format a Markdown link to linked text', ')', (text) => {
  const found = markdownLink.exec(text);
  if (!found || !isLinkAddress(found[2]!)) return null;
  const { index: start } = found;
  const words = [start, start + 1, start + 1 + found[1]!.length, text.length] as const;
  return (transaction, node) => keepWords(transaction, node, words, { href: found[2] });
});

/**
 * Signs around words and within them. A single sign opens nothing before a blank, so that "2 * 3 * 4" stays a
 * sum, and an underscore nothing within a word, so that names of files keep theirs.
 */
export const wordSignShortcuts: readonly CharacterShortcutEvent[] = [
  between('`', 'code', /`(?=[^`]*\S)[^`]+`$/),
  between('_', 'italic', /(?<![_\p{L}\p{N}])_(?!\s)[^_]+_$/u),
  between('*', 'italic', /(?<!\*)\*(?!\s)[^*]+\*$/),
  between('~', 'strikethrough', /(?<!~)~(?!\s)[^~]+~$/),
  between('~~', 'strikethrough', /~~[^~]+~~$/),
  between('**', 'bold', /\*\*[^*]+\*\*$/),
  between('__', 'bold', /(?<![\p{L}\p{N}])__[^_]+__$/u),
  replacing('format double hyphen into an em dash', '--', /(?<!-)--$/, '—'),
  link,
  replacing('format = + > into ⇒', '=>', /=>$/, '⇒'),
];
