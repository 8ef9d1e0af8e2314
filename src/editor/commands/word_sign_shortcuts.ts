import type { Attributes } from '~/editor/core/attributes.ts';
import { caretIn } from '~/editor/core/caret.ts';
import type { Node } from '~/editor/core/node.ts';
import { caretAt } from '~/editor/core/selection.ts';
import { inheritedTextAttributes, type Transaction } from '~/editor/core/transaction.ts';
import { isLinkAddress } from '~/platform/links.ts';
import type { CharacterShortcutEvent } from '../services/keyboard/character_shortcut_event.ts';
import { hasStyle, isStyleOn, type TextStyle } from './text_formats.ts';
import { applyStep, writeSign } from './typed_sign.ts';

/** Puts in the place of the signs what they mean. Answers with where the caret then stands. */
type Change = (transaction: Transaction, node: Node) => number;

/** Reads the text up to the sign that has just been typed, and with it. Null when it means nothing. */
type Reading = (text: string) => Change | null;

/** Tried for `ownCharacter` alone; without one, for each character that is typed behind a sign. */
const wordSign = (
  key: string,
  ownCharacter: string | undefined,
  read: Reading,
  style?: TextStyle,
): CharacterShortcutEvent => ({
  key,
  ...(ownCharacter && { character: ownCharacter }),
  handler: (state, character) => {
    const caret = caretIn(state);
    const before = caret?.node.delta?.toPlainText().slice(0, caret.offset);
    if (!caret || !before) return false;
    if (!ownCharacter && !/[\p{P}\p{S}]/u.test(before.at(-1)!)) return false;
    const change = read(before + character);
    if (!change || isStyleOn(state, 'code')) return false;
    // Behind an opening backquote code is being written, in which signs stay as they are.
    if (character !== '`' && before.split('`').length % 2 === 0) return false;
    const { node } = caret;
    writeSign(state, caret, character);
    applyStep(state, (transaction) => {
      transaction.afterSelection = caretAt(node.path, change(transaction, node));
    });
    // Behind the closing sign the text is as it was before the opening one.
    if (style && inheritedTextAttributes.has(style)) state.toggledStyles.state = { [style]: false };
    return true;
  },
});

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

/** Words between two signs get a style, or lose the one that they have. In an address signs are mere signs. */
const between = (sign: string, style: TextStyle, pattern: RegExp): CharacterShortcutEvent =>
  wordSign(
    `format the text surrounded by ${sign} to ${style}`,
    sign.at(-1)!,
    (text) => {
      const found = pattern.exec(text);
      if (!found || /:\/\/\S*$/.test(text.slice(0, found.index))) return null;
      const { index: start } = found;
      const [from, to] = [start + sign.length, text.length - sign.length];
      return (transaction, node) => {
        const looks = { [style]: hasStyle(node.delta!.slice(from, to), style) ? null : true };
        return keepWords(transaction, node, [start, from, to, text.length], looks);
      };
    },
    style,
  );

/** Replaces two signs by another one. The pattern may also match a character that is typed behind them. */
const replacing = (
  key: string,
  character: string | undefined,
  pattern: RegExp,
  other: string,
): CharacterShortcutEvent =>
  wordSign(key, character, (text) => {
    const found = pattern.exec(text);
    if (!found) return null;
    const { index: start } = found;
    return (transaction, node) => {
      transaction.replaceText(node, start, 2, other);
      return text.length - 2 + other.length;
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

const letter = String.raw`[\p{L}\p{N}]`;

/** Japanese, Chinese, Thai and others put no blank before a word, and so none before its sign. */
const letterOfSpacedScript = `(?!${['Han', 'Hira', 'Kana', 'Thai', 'Laoo', 'Khmr', 'Mymr']
  .map((script) => String.raw`\p{scx=${script}}`)
  .join('|')})${letter}`;

interface Neighbours {
  /** What the opening sign can't stand behind. */
  readonly before: string;
  /** What the closing sign can't stand behind, in addition to what no sign can. */
  readonly atEnd?: string;
}

/**
 * Words between two signs. In sums, ranges, paths and forms to fill in, signs are mere signs: so none opens anything
 * within a word, behind a slash, a backslash or a bracket, before a blank or the end of a phrase. None closes anything
 * behind a blank, a slash or an opening bracket, or where no word lies between. For a single sign a number is no word:
 * "2 *3*4" is a sum, and "*21*5550100#" a call.
 */
function words(sign: string, { before, atEnd = '' }: Neighbours): RegExp {
  const [one, other] = [`[${sign[0]}]`, `[^${sign[0]}]`];
  const marks = `${one}{${sign.length}}`;
  const isSingle = sign.length === 1;
  // A single sign beside its like is half of a double one. Four and more are a line to write on.
  const run = `(?<!${marks})`;
  const opening = String.raw`(?<!${before}|[/\\)\]])${run}${marks}`;
  const start = String.raw`(?![\s)\]},:;!?/）」』】、，。：；！？]|\.(?!\.))(?=${other}*${isSingle ? String.raw`\p{L}` : letter})`;
  return new RegExp(String.raw`${opening}${start}${other}+(?<![\s/(\[{${atEnd}])${marks}$`, 'u');
}

export const wordSignShortcuts: readonly CharacterShortcutEvent[] = [
  // Code may consist of signs alone. Within a word, a backquote often stands for an apostrophe.
  between('`', 'code', new RegExp(`(?<!${letterOfSpacedScript})\`(?!\\))[^\`]*[^\`\\s]\`$`, 'u')),
  between('_', 'italic', words('_', { before: `-|${letter}` })),
  // Without blanks between words, only numbers tell a sum from an emphasis: "100円*3個*2箱".
  between('*', 'italic', words('*', { before: String.raw`${letterOfSpacedScript}|${letter}(?=.\p{N})` })),
  // Tildes also stand in ranges, between words of every script and before each of several numbers: "~5,~10".
  between('~', 'strikethrough', words('~', { before: letter, atEnd: String.raw`,、，–\-` })),
  between('~~', 'strikethrough', words('~~', { before: letterOfSpacedScript })),
  between('**', 'bold', words('**', { before: letterOfSpacedScript })),
  between('__', 'bold', words('__', { before: `-|${letter}` })),
  // Two hyphens with a blank before them and a letter behind them belong to a command: "git --amend".
  replacing(
    'format double hyphen into an em dash',
    undefined,
    /(?=--.$)(?:(?<=^|\s)--(?=\s)|(?<=(?:^|[\s\p{Ps}\p{Pi}"'])\p{L}+)--(?=\p{L}))/u,
    '—',
  ),
  link,
  replacing('format = + > into ⇒', '>', /(?<![<=])=>$/, '⇒'),
];
