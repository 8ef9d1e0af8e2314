import { Delta } from './delta.ts';
import type { Node } from './node.ts';
import type { AppliedOperation } from './operation.ts';
import { isDelete, isInsert, isRetain, lengthOf } from './text_operation.ts';

/** An edit as somebody makes who types: other letters, or none, in place of a stretch of a block's text. */
interface Typing {
  readonly node: Node;
  readonly start: number;
  readonly end: number;
  readonly text: string;
  /** The character in front of the stretch's end. */
  readonly before: string;
}

/** The word that is being typed or deleted, as it stands in its block by now. */
export interface TypedWord {
  readonly node: Node;
  readonly start: number;
  readonly end: number;
  readonly isDeletion: boolean;
  /** Several words that came at once, dictated or from a keyboard's own clipboard. What is typed behind them is another step. */
  readonly isPassage: boolean;
}

/** Null for an edit that does anything else, such as to change the looks. */
export function typingIn(applied: readonly AppliedOperation[]): Typing | null {
  const [edit, other] = applied;
  if (edit?.op !== 'update' || !edit.textChange || other) return null;
  const [first, ...others] = edit.textChange.operations;
  const start = isRetain(first) && !first.attributes ? first.retain : 0;
  const changes = start > 0 || !first ? others : [first, ...others];
  if (changes.some(isRetain)) return null;
  let [text, end] = ['', start];
  for (const change of changes) {
    if (isInsert(change)) text += change.insert;
    else if (isDelete(change)) end += lengthOf(change);
  }
  const before = Delta.fromJson(edit.oldAttributes.delta as readonly unknown[]).slice(end - 1, end);
  return { node: edit.node, start, end, text, before: before.toPlainText() };
}

/**
 * Whether the typing goes on with the word; null when it has nothing to do with it. The blank behind a word belongs to
 * it. A deletion begins a step of its own, so that an undo can bring the word back.
 */
export function goesOn(word: TypedWord | null, typing: Typing | null): boolean | null {
  if (!word || word.node !== typing?.node) return null;
  if (typing.start > word.end || typing.end < word.start) return null;
  if (word.isPassage) return false;
  const { text, before } = typing;
  return text === '' ? word.isDeletion && !/\s/.test(before) : !/\s\S/.test(before + text);
}

const hangul = /\p{Script=Hangul}/u;

/**
 * Whether the typing takes away the last syllable of a word, maybe to put it there with a further letter: iPhones write
 * Korean so.
 */
export const takesSyllable = (word: TypedWord | null, typing: Typing | null): boolean =>
  word !== null &&
  !word.isDeletion &&
  word.node === typing?.node &&
  typing.text === '' &&
  typing.end === word.end &&
  hangul.test(typing.before);

/** Whether the typing adds a Korean syllable. */
export const putsSyllable = (typing: Typing | null): boolean => typing !== null && hangul.test(typing.text);

/** What has been typed of a word, with `word` as it was before when the typing goes on with it. */
export function typedWord({ node, start, end, text }: Typing, word: TypedWord | null): TypedWord {
  return {
    node,
    start: Math.min(start, word?.start ?? start),
    end: Math.max(end, word?.end ?? end) + text.length - (end - start),
    isDeletion: text === '',
    isPassage: word?.isPassage === true || /\S\s+\S/.test(text),
  };
}
