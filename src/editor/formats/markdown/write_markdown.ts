import type { BlockTypes } from '~/editor/core/block_types.ts';
import { Delta } from '~/editor/core/delta.ts';
import type { Document } from '~/editor/core/document.ts';
import type { Node } from '~/editor/core/node.ts';
import { isInsert, makeInsert } from '~/editor/core/text_operation.ts';
import { blocksIn, formsOf, rowsOf, type WrittenRows } from '../written_forms.ts';
import { deltaToMarkdown } from './write_markdown_text.ts';

/** The blocks as any program that reads Markdown finds them again. */
export function documentToMarkdown(document: Document, types: BlockTypes): string {
  const lines = joined(document.root.children.flatMap((node) => writtenBlocks(node, types)));
  // At the very top of a file a divider would begin a list of its properties.
  if (lines[0] === '---') lines.unshift('');
  return lines.map((line) => `${line}\n`).join('');
}

type WrittenBlock = {
  readonly lines: readonly string[];
  /** What begins it, where it is an item of a list or a quote. */
  readonly sign: string;
};

/** The block, and what stands beneath it: inside of a list's item or a quote, and behind any other block. */
function writtenBlocks(node: Node, types: BlockTypes): WrittenBlock[] {
  const rows = rowsOf(node, types);
  if (rows) return [{ lines: tableLines(rows, types), sign: '' }];
  const lines = ownLines(node, types);
  const beneath = node.children.flatMap((child) => writtenBlocks(child, types));
  const sign = formsOf(types, node).markdownSign?.(node);
  if (!sign) return [{ lines, sign: '' }, ...beneath];
  const inIt = joined(beneath);
  if (inIt.length > 0 && lines.some(Boolean) && !endsText.test(inIt[0]!)) lines.push('');
  const edge = sign === quoteSign ? sign : ' '.repeat(Math.max(4, sign.length));
  const [first = '', ...others] = [...lines, ...inIt];
  return [{ lines: [sign + first, ...others.map((line) => (edge + line).trimEnd())], sign }];
}

/** Only with such an item does a list end the text right above it. */
const endsText = /^(?:[*-]|1\.) +\S/;

/** One below the other. An empty line keeps them apart, but for the items of one list. */
function joined(blocks: readonly WrittenBlock[]): string[] {
  const lines: string[] = [];
  let last: WrittenBlock | null = null;
  let isApart = false;
  for (const block of blocks) {
    if (!block.lines.some(Boolean)) {
      isApart = true;
      continue;
    }
    const isOneList = last && kindOfList(last) !== null && kindOfList(last) === kindOfList(block);
    // However many lines were between two lists of a kind, other programs would read one.
    if (isOneList && isApart) lines.push('', '<!-- -->', '');
    else if (last && !isOneList) lines.push('');
    lines.push(...block.lines);
    last = block;
    isApart = false;
  }
  return lines;
}

const quoteSign = '> ';

const kindOfList = ({ sign }: WrittenBlock): string | null =>
  sign === '' || sign === quoteSign ? null : sign.replace(/\d+/, '1');

function ownLines(node: Node, types: BlockTypes): string[] {
  const { toMarkdown } = formsOf(types, node);
  const text = node.delta && deltaToMarkdown(types.inWords(node.delta));
  return toMarkdown ? toMarkdown(text ?? '', node).split('\n') : text === null ? [] : [text];
}

function tableLines(cells: WrittenRows, types: BlockTypes): string[] {
  const [head = [], ...rows] = cells.map((row) => row.map((cell) => cellText(blocksIn(cell), types)));
  const line = (cells: readonly string[]) => `|${cells.join('|')}|`;
  return [line(head), line(head.map(() => '-')), ...rows.map(line)];
}

/**
 * All that stands in the cell, in one line. No list can be there, so its signs are those of a mail or a chat. A blank keeps
 * the place of an empty cell.
 */
function cellText(blocks: readonly Node[], types: BlockTypes): string {
  const textsOf = (node: Node): string[] => {
    const own = node.delta
      ? [deltaToMarkdown(codeForCell(types.inWords(node.delta)))]
      : ownLines(node, types);
    const sign = formsOf(types, node).plainSign?.(node);
    const signed = sign === undefined ? own : [[sign, ...own].filter(Boolean).join(' ')];
    return [...signed, ...node.children.flatMap(textsOf)];
  };
  // At the start of a text it is escaped already.
  const text = blocks
    .flatMap(textsOf)
    .join('<br>')
    .replace(/(?<!\\)((?:\\\\)*)\|/g, '$1\\|');
  // A backslash before the next bar would take it away.
  return text.replace(/\\\\$/, '&#92;') || ' ';
}

/** In a cell no code can have a backslash before a bar. There it is text. */
function codeForCell(text: Delta): Delta {
  const runs = text.operations.filter(isInsert).map(({ insert, attributes }) => {
    return makeInsert(insert, insert.includes('\\|') ? { ...attributes, code: false } : attributes);
  });
  return new Delta(runs);
}
