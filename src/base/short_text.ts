/**
 * The most characters of a name, or of another text that stands in lists. Accents that lie on a letter count, too:
 * a single letter with many thousands of them takes seconds to draw.
 */
export const longestShortText = 1000;

/** Cuts what is longer. It leaves no half of a character. */
export const shorten = (text: string, longest = longestShortText): string =>
  text.length > longest ? text.slice(0, longest).replace(/[\uD800-\uDBFF]$/, '') : text;

/** A name to put into a sentence, shortened so that the sentence's end stays in sight. */
export function mention(name: string): string {
  const short = shorten(name, 80);
  return short === name ? name : `${short}…`;
}
