import type { ClipboardEvent } from 'react';
import { plainTextIn } from '~/platform/copied_cell.ts';

/** The lines of what is pasted, such as the cells of a spreadsheet's column. Outer and empty ones don't count. */
export const pastedLines = ({ clipboardData }: ClipboardEvent): string[] =>
  plainTextIn(clipboardData)
    .split(/[\r\n]+/)
    .filter((line) => line.trim());

/**
 * Puts this sign between the lines of what is pasted into a field of one line: the browser would run them together with
 * blanks.
 */
export const joinPastedLines = (sign: string) => (event: ClipboardEvent<HTMLElement>) => {
  const lines = pastedLines(event);
  if (lines.length < 2) return;
  event.preventDefault();
  document.execCommand('insertText', false, lines.join(sign));
};
