import type { HtmlNode } from '~/editor/core/html_node.ts';
import { type Element, isElement, isText, isUnread, nodesWithin } from './parse_html.ts';

/**
 * A number that is another one as soon as a word or a picture is. So copied HTML tells whether somebody has written in it
 * since, as in the draft of a mail. Blanks don't count: programs change them as they like.
 */
export const sumOfWritten = (nodes: readonly HtmlNode[]): number => sumOf(piecesOf(nodes));

export function sumOfRead(body: Element): number {
  const pieces: string[] = [];
  for (const node of nodesWithin(body, isUnread)) {
    if (isText(node)) pieces.push(node.value);
    else if (isElement(node) && node.tagName === 'img') pieces.push(picture);
  }
  return sumOf(pieces);
}

const picture = '\ufffc';

const piecesOf = (nodes: readonly HtmlNode[]): string[] =>
  nodes.flatMap((node) =>
    typeof node === 'string' ? [node] : node.tag === 'img' ? [picture] : piecesOf(node.content),
  );

function sumOf(pieces: readonly string[]): number {
  let sum = 0;
  for (const letter of pieces.join('').replace(/\s+/g, ''))
    sum = (Math.imul(sum, 31) + letter.codePointAt(0)!) | 0;
  return sum;
}
