/**
 * The most characters of a name, or of another text that stands in lists. Accents that lie on a letter count, too:
 * a single letter with many thousands of them takes seconds to draw.
 */
export const longestShortText = 1000;

/** Cuts what is longer. It leaves no half of a character. */
export const shorten = (text: string): string =>
  text.length > longestShortText ? text.slice(0, longestShortText).replace(/[\uD800-\uDBFF]$/, '') : text;
