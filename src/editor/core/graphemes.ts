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
