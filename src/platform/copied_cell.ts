import { withoutBlanks } from './clipboard.ts';
import { withCorrections } from './corrected_text.ts';
import { withRaisedDigits } from './raised_in_text.ts';

/**
 * What stands in a spreadsheet's cell of several lines. Its plain text has quotation marks around them, which nobody wrote:
 * what is `seen` in the page beside it has none. Undefined for any other text.
 */
export function cellInQuotes(text: string, seen: string): string | undefined {
  const [, quoted] = /^"((?:[^"]|"")*)"\s*$/.exec(text) ?? [];
  const words = quoted?.replaceAll('""', '"').replace(/\r\n?/g, '\n');
  return words?.includes('\n') && withoutBlanks(words) === withoutBlanks(seen) ? words : undefined;
}

/** For a line break in a cell. Without it an office's spreadsheet begins another row there. */
export const staysInCell = 'mso-data-placement: same-cell';

/**
 * For a cell with this text. An office's spreadsheet would take "01067" for 1067, "1/2" for a day, and "- tea" for a
 * formula that it can't read.
 */
export const styleOfCell = (text: string): string | undefined =>
  /^(0\d+|\+\d+|\d{12,}|\d{1,2}[-/]\d{1,2}|\d+e\d+|=.+|[-+] ?\p{L}.*)$/iu.test(text)
    ? "mso-number-format: '\\@'"
    : undefined;

export const plainTextIn = (clipboard: DataTransfer): string =>
  seenText(clipboard.getData('text/plain'), clipboard.getData('text/html'));

/** The plain text that is pasted, as one saw it in the program that it comes from. */
export function seenText(text: string, html: string): string {
  if (!text.startsWith('"') && !/<(su[bp]|del)\b|vertical-align:\s*su[bp]/i.test(html)) return text;
  const { body } = new DOMParser().parseFromString(html, 'text/html');
  for (const style of body.querySelectorAll('style')) style.remove();
  const words = cellInQuotes(text, body.textContent) ?? text;
  return withRaisedDigits(withCorrections(words, body), body);
}
