import type { Node } from '~/editor/core/node.ts';
import type { Position, Selection } from '~/editor/core/selection.ts';

/** Before the block's first letter, or before the whole block when it has no text. */
export const startOf = (node: Node): Position => ({ path: node.path, offset: 0 });

/** Behind the block's last letter; 1 is behind a block without text. */
export const endOf = (node: Node): Position => ({ path: node.path, offset: node.delta?.length ?? 1 });

export const wholeBlock = (node: Node): Selection => ({ start: startOf(node), end: endOf(node) });

let segmenter: Intl.Segmenter | undefined;

/** The word that holds the position, or the blanks or signs there; the whole block when it has no text. */
export function wordAt(node: Node, offset: number): Selection {
  const text = node.delta?.toPlainText();
  if (text === undefined) return wholeBlock(node);
  const { start, end } = segmentAt(text, offset);
  const { path } = node;
  return { start: { path, offset: start }, end: { path, offset: end } };
}

/** Blanks, punctuation and the end of the text. A press there, right behind a word, selects the word. */
const isBesideWords = /^[\s\p{P}]?$/u;

/** The word at this place, or the one that just ends there. */
export function wordTouching(node: Node, offset: number): Selection {
  const text = node.delta?.toPlainText() ?? '';
  const isBetween =
    offset > 0 &&
    isBesideWords.test(text.charAt(offset)) &&
    !segmentAt(text, offset).isWord &&
    segmentAt(text, offset - 1).isWord;
  return wordAt(node, isBetween ? offset - 1 : offset);
}

function segmentAt(text: string, offset: number): { start: number; end: number; isWord: boolean } {
  segmenter ??= new Intl.Segmenter(undefined, { granularity: 'word' });
  const segment = segmenter.segment(text).containing(Math.min(offset, text.length - 1));
  if (!segment) return { start: 0, end: 0, isWord: false };
  const { index: start, segment: word, isWordLike = false } = segment;
  return { start, end: start + word.length, isWord: isWordLike };
}
