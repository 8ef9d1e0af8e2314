/** Where words of a document stand: `struck` is what strikes them through, and new ones are those that are underlined. */
export interface WordsPlace<Struck> {
  readonly line: unknown;
  readonly struck: Struck | undefined;
  readonly isNew: boolean;
}

/**
 * What strikes words through beside which others stand in their place. As mere text they would be one with these: "12" in
 * place of "10" would be 1012. The words come in their order, and undefined where a line ends.
 */
export function correctionsIn<Struck>(words: Iterable<WordsPlace<Struck> | undefined>): Set<Struck> {
  const corrected = new Set<Struck>();
  let last: WordsPlace<Struck> | undefined;
  for (const place of words) {
    if (place && last && last.line === place.line && last.isNew !== place.isNew) {
      const { struck } = place.isNew ? last : place;
      if (struck) corrected.add(struck);
    }
    last = place;
  }
  return corrected;
}
