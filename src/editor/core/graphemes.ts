let segmenter: Intl.Segmenter | undefined;

/** The character as a reader sees it (an emoji with its skin tone, a letter with its accent) that holds the code unit. */
function characterAt(text: string, index: number): { start: number; end: number } | null {
  segmenter ??= new Intl.Segmenter(undefined, { granularity: 'grapheme' });
  const segment = segmenter.segment(text).containing(index);
  return segment ? { start: segment.index, end: segment.index + segment.segment.length } : null;
}

/** Where the character before the offset begins. */
export const boundaryBefore = (text: string, offset: number): number =>
  characterAt(text, offset - 1)?.start ?? 0;

/** Where the character at the offset ends. */
export const boundaryAfter = (text: string, offset: number): number =>
  offset >= text.length - 1 ? text.length : (characterAt(text, offset)?.end ?? text.length);

/** What only makes sense as a whole: an emoji, or a letter in a shape of its own. */
const isOneSign = /\p{Extended_Pictographic}|\p{Regional_Indicator}|\p{Variation_Selector}|\u20e3/u;

/**
 * Where the sign before the offset begins, which Backspace takes back. In many scripts a character has several, typed
 * one by one: a letter, its vowel, its tone.
 */
export function signBefore(text: string, offset: number): number {
  const start = boundaryBefore(text, offset);
  const character = text.slice(start, offset);
  return isOneSign.test(character) ? start : offset - [...character].at(-1)!.length;
}
