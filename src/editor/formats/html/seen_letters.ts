import type { HtmlNode } from '~/editor/core/html_node.ts';
import { type Element, isElement, isText, isUnread, nodesWithin } from './parse_html.ts';

/** All that one reads and sees in HTML: its letters, and one more for each picture. Programs change blanks as they like. */
export const lettersWritten = (nodes: readonly HtmlNode[]): string => withoutBlanks(piecesOf(nodes));

export function lettersRead(body: Element): string {
  const pieces: string[] = [];
  for (const node of nodesWithin(body, isUnread)) {
    if (isText(node)) pieces.push(node.value);
    else if (isElement(node) && node.tagName === 'img') pieces.push(picture);
  }
  return withoutBlanks(pieces);
}

const picture = '\ufffc';

const piecesOf = (nodes: readonly HtmlNode[]): string[] =>
  nodes.flatMap((node) =>
    typeof node === 'string' ? [node] : node.tag === 'img' ? [picture] : piecesOf(node.content),
  );

const withoutBlanks = (pieces: readonly string[]): string => pieces.join('').replace(/\s+/g, '');

/** A checksum. It tells whether somebody has changed copied HTML since, as in the draft of a mail. */
export function sumOf(letters: string): number {
  let sum = 0;
  for (const letter of letters) sum = (Math.imul(sum, 31) + letter.codePointAt(0)!) | 0;
  return sum;
}
