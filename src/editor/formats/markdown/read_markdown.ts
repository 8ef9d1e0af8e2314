import type { Attributes } from '~/editor/core/attributes.ts';
import { Document } from '~/editor/core/document.ts';
import { Node } from '~/editor/core/node.ts';
import { imageNode, paragraphNode } from '~/editor/core/node_builders.ts';
import { tableOf } from '../table_cells.ts';
import { markdownToDelta } from './read_markdown_text.ts';

/**
 * Reads Markdown line by line: each is a block, an empty one too, and stands beneath the one above it when it
 * is further in. A tab or two blanks make a level. Whatever comes, it is read as something.
 */
export function markdownToDocument(markdown: string): Document {
  const root = new Node({ type: 'page' });
  const lines = markdown.split(/\r\n|\n|\r/);
  if (lines.at(-1) === '') lines.pop();
  const levels = levelsOf(lines);
  const closingFence = fencesIn(lines);
  /** The last block, and those that it stands in. */
  const open: OpenBlock[] = [];
  for (let at = 0; at < lines.length; ) {
    const block = codeAt(lines, at, closingFence) ?? tableAt(lines, at) ?? lineAt(lines, at);
    place(root, open, block.node, levels[at]!);
    at += block.count;
  }
  return new Document(root);
}

type Block = { readonly node: Node; readonly count: number };

/** How far in each line stands. An empty one stands where the next words stand. */
function levelsOf(lines: readonly string[]): number[] {
  let level = 0;
  return lines
    .toReversed()
    .map((line) => {
      const blanks = /^[ \t]*/.exec(line)![0];
      if (blanks.length < line.length) level = Math.floor(blanks.replaceAll('\t', '  ').length / 2);
      return level;
    })
    .reverse();
}

/** So deep documents from elsewhere may be; what lies further in stands side by side. */
const deepest = 50;

const takesChildren = new Set(['paragraph', 'bulleted_list', 'numbered_list', 'todo_list']);

type OpenBlock = { readonly node: Node; readonly level: number };

function place(root: Node, open: OpenBlock[], node: Node, level: number): void {
  while (open.length > 0 && (open.at(-1)!.level >= level || open.length >= deepest)) open.pop();
  const parent = open.at(-1)?.node ?? root;
  parent.insert(node);
  // Only the first item of a list says where it begins.
  if (node.type === 'numbered_list' && node.previous?.type === node.type) {
    node.updateAttributes({ number: null });
  }
  if (takesChildren.has(node.type)) open.push({ node, level });
}

/** What signs at the start of a line make of it, and of the text behind them. */
const lineStarts: readonly [RegExp, type: string, attributes?: (signs: RegExpExecArray) => Attributes][] = [
  [/^(#{1,6}) /, 'heading', ([, signs]) => ({ level: signs!.length })],
  [/^- \[([ x])\] /, 'todo_list', ([, sign]) => ({ checked: sign === 'x' })],
  [/^> /, 'quote'],
  [/^[-*] /, 'bulleted_list'],
  [
    /^(\d{1,9})\. /,
    'numbered_list',
    ([, number]) => (Number(number) === 1 ? {} : { number: Number(number) }),
  ],
];

const lineAt = (lines: readonly string[], at: number): Block => ({
  node: lineToNode(lines[at]!.trimStart()),
  count: 1,
});

function lineToNode(line: string): Node {
  if (/^-+$/.test(line.trimEnd())) return new Node({ type: 'divider' });
  const image = /^!\[[^\]]*\]\((?:<([^<>]*)>|([^\s()<>]+))\)\s*$/.exec(line);
  const url = image?.[1] ?? image?.[2];
  if (url && (/^https?:/i.test(url) || !/^[a-z][a-z\d+.-]*:/i.test(url))) {
    return imageNode({ name: url });
  }
  for (const [start, type, attributes] of lineStarts) {
    const signs = start.exec(line);
    if (!signs) continue;
    const delta = markdownToDelta(line.slice(signs[0].length)).toJson();
    return new Node({ type, attributes: { delta, ...attributes?.(signs) } });
  }
  return paragraphNode({ delta: markdownToDelta(line) });
}

/**
 * Finds the line that closes a fence, from a line on: one of as many signs or more, and nothing else. The
 * answer is -1 where none does.
 */
function fencesIn(lines: readonly string[]): (from: number, length: number) => number {
  /** No fence of this length or longer is closed any more. */
  let unclosed = Number.POSITIVE_INFINITY;
  return (from, length) => {
    for (let at = from; at < lines.length && length < unclosed; at++) {
      const line = lines[at]!.trim();
      if (line.length >= length && /^`+$/.test(line)) return at;
    }
    unclosed = Math.min(unclosed, length);
    return -1;
  };
}

/** A fence that is never closed is a line like others. */
function codeAt(
  lines: readonly string[],
  at: number,
  closingFence: (from: number, length: number) => number,
): Block | null {
  const opening = /^(\s*)(`{3,})\s*([^\s`]*)[^`]*$/.exec(lines[at]!);
  if (!opening) return null;
  const [, indentation, fence, language] = opening;
  const end = closingFence(at + 1, fence!.length);
  if (end < 0) return null;
  const code = lines
    .slice(at + 1, end)
    .map((line) => (line.startsWith(indentation!) ? line.slice(indentation!.length) : line))
    .join('\n');
  const delta = code ? [{ insert: code }] : [];
  const node = new Node({ type: 'code', attributes: { delta, ...(language && { language }) } });
  return { node, count: end - at + 1 };
}

function tableAt(lines: readonly string[], at: number): Block | null {
  const head = cellTexts(lines[at]!);
  const isTable = head.length > 0 && cellTexts(lines[at + 1] ?? '').length === head.length;
  if (!isTable || !/^\s*\|(?:[ -]+\|)+\s*$/.test(lines[at + 1]!)) return null;
  const rows = [head];
  for (let next = at + 2; next < lines.length; next++) {
    const row = cellTexts(lines[next]!);
    if (row.length !== head.length) break;
    rows.push(row);
  }
  const node = tableOf(
    rows.map((row) => row.map((cell) => [paragraphNode({ delta: markdownToDelta(cell) })])),
  );
  return node && { node, count: rows.length + 1 };
}

/** The texts between the bars; none when the line isn't a row of a table. */
function cellTexts(line: string): string[] {
  const row = line.trim();
  if (row.length < 3 || !row.startsWith('|') || !row.endsWith('|') || row.endsWith('\\|')) return [];
  const cells = row.slice(1, -1).split(/(?<!\\)\|/);
  return cells.includes('') ? [] : cells.map((cell) => cell.trim().replaceAll('\\|', '|'));
}
