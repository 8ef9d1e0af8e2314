import type { Html, PhrasingContent } from 'mdast';
import { gfmStrikethroughToMarkdown } from 'mdast-util-gfm-strikethrough';
import { toMarkdown, type Unsafe } from 'mdast-util-to-markdown';
import { attributeOf } from '~/editor/core/attributes.ts';
import { Delta } from '~/editor/core/delta.ts';
import { isInsert, type TextInsert } from '~/editor/core/text_operation.ts';
import { addressForOutside, withoutSentence } from '../address.ts';

/** Rich text as one line of Markdown. Signs that would mean something there are escaped. */
export function deltaToMarkdown(delta: Delta): string {
  const pieces = withoutEdges(withMarksAlone(delta).flatMap(inPieces));
  if (pieces.length === 0) return '';
  const signs = mayHoldFormula.test(delta.toPlainText()) ? [...unsafe, formulaSign] : unsafe;
  const line = toMarkdown(
    { type: 'paragraph', children: marked(pieces, marks) },
    { extensions: [gfmStrikethroughToMarkdown()], unsafe: signs },
  );
  return line.slice(0, -1);
}

// A table begins with it.
const unsafe: Unsafe[] = [{ atBreak: true, character: '|' }];

/** Many programs take what stands between two of them for a formula, as in "$5 or $6". */
const formulaSign: Unsafe = { character: '$', inConstruct: 'phrasing' };
const mayHoldFormula = /\$.*\$/s;

type Piece = { readonly text: string; readonly looks: TextInsert['attributes'] };

/** The text with nothing but what Markdown knows, so that stretches that differ in colour alone are one. */
function withMarksAlone(delta: Delta): readonly TextInsert[] {
  const text = new Delta();
  for (const { insert, attributes } of delta.operations.filter(isInsert)) {
    const looks: Record<string, unknown> = {};
    for (const style of ['bold', 'italic', 'strikethrough', 'underline', 'code']) {
      if (attributeOf(attributes, style) === true) looks[style] = true;
    }
    if (attributeOf(attributes, 'formula') !== null) looks.formula = true;
    const href = addressForOutside(attributeOf(attributes, 'href'));
    const words = insert.replace(/\r\n?/g, '\n');
    if (href !== null) text.insert(words, { ...looks, href });
    else if (looks.code || looks.formula) text.insert(words, looks);
    else insertWithLinks(text, words, looks);
  }
  return text.operations.filter(isInsert);
}

const bareAddress = /(?:https?:\/\/|(?<![^\s(])www\.)[^\s<>"]+/gi;

/**
 * Many programs make a link of an address that stands in a text, with all up to the next blank, and read no escapes in it.
 * So it is written as the link that it is for them.
 */
function insertWithLinks(text: Delta, words: string, looks: Record<string, unknown>): void {
  let end = 0;
  for (const { 0: found, index } of words.matchAll(bareAddress)) {
    const address = withoutSentence(found);
    const href = addressForOutside(address);
    if (href === null) continue;
    text.insert(words.slice(end, index), looks).insert(address, { ...looks, href });
    end = index + address.length;
  }
  text.insert(words.slice(end), looks);
}

/** Line breaks and the blanks at the edges stand alone: marks can't begin or end with them. */
function inPieces({ insert, attributes: looks }: TextInsert): Piece[] {
  const edges =
    attributeOf(looks, 'code') === true || attributeOf(looks, 'formula') !== null
      ? /(\n)/
      : /(\n|^[^\S\n]+|[^\S\n]+$)/m;
  return insert.split(edges).flatMap((text) => (text ? [{ text, looks }] : []));
}

/** Blanks at a line's edges mean nothing. Phones leave one behind each word. */
function withoutEdges(pieces: readonly Piece[]): readonly Piece[] {
  const lines: Piece[][] = [[]];
  for (const piece of pieces) {
    if (piece.text === '\n') lines.push([piece], []);
    else lines.at(-1)!.push(piece);
  }
  return lines.flatMap((line) =>
    line[0]?.text === '\n'
      ? line
      : line.slice(Math.max(0, line.findIndex(isWord)), line.findLastIndex(isWord) + 1),
  );
}

type Mark = {
  readonly look: string;
  /** Whether blanks can stand at its edges. */
  readonly takesBlanks?: boolean;
  readonly around: (content: PhrasingContent[], value: unknown) => PhrasingContent[];
};

/** From the outermost to the innermost. */
const marks: readonly Mark[] = [
  { look: 'bold', around: (children) => [{ type: 'strong', children }] },
  { look: 'italic', around: (children) => [{ type: 'emphasis', children }] },
  { look: 'strikethrough', around: (children) => [{ type: 'delete', children }] },
  {
    look: 'underline',
    takesBlanks: true,
    around: (children) => [html('<u>'), ...children, html('</u>')],
  },
  {
    look: 'href',
    takesBlanks: true,
    // A bar would part the cells of a table.
    around: (children, url) => [
      { type: 'link', url: `${url}`.replaceAll('|', '%7C'), children } as PhrasingContent,
    ],
  },
];

/** Neighbours with the same mark share it: "**one *two***", never "**one *****two***". */
function marked(pieces: readonly Piece[], [mark, ...inner]: readonly Mark[]): PhrasingContent[] {
  if (!mark) return joined(pieces.map(contentOf));
  const content: PhrasingContent[] = [];
  const looksAs = ({ looks }: Piece) => attributeOf(looks, mark.look);
  for (let from = 0, to = 0; from < pieces.length; from = to) {
    const value = looksAs(pieces[from]!);
    while (to < pieces.length && looksAs(pieces[to]!) === value) to++;
    const run = pieces.slice(from, to);
    const [first, last] = mark.takesBlanks
      ? [0, run.length]
      : [run.findIndex(isWord), run.findLastIndex(isWord) + 1];
    if (value === null || first < 0) {
      content.push(...marked(run, inner));
    } else {
      content.push(...marked(run.slice(0, first), inner));
      content.push(...mark.around(marked(run.slice(first, last), inner), value));
      content.push(...marked(run.slice(last), inner));
    }
  }
  return joined(content);
}

/** Signs are escaped by what stands beside them in a text. */
function joined(content: readonly PhrasingContent[]): PhrasingContent[] {
  const nodes: PhrasingContent[] = [];
  for (const node of content) {
    const last = nodes.at(-1);
    if (node.type === 'text' && last?.type === 'text') {
      nodes[nodes.length - 1] = { type: 'text', value: last.value + node.value };
    } else {
      nodes.push(node);
    }
  }
  return nodes;
}

const isWord = ({ text }: Piece): boolean => text.trim() !== '';

function contentOf(piece: Piece): PhrasingContent {
  const { text, looks } = piece;
  if (text === '\n') return html('<br>');
  // Its signs are those of a formula, none of Markdown's.
  if (attributeOf(looks, 'formula') !== null) return html(`$${text}$`);
  const isCode = attributeOf(looks, 'code') === true && isWord(piece);
  return { type: isCode ? 'inlineCode' : 'text', value: text };
}

const html = (value: string): Html => ({ type: 'html', value });
