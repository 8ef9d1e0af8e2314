import type { CellRows } from '~/editor/core/block_type.ts';
import type { BlockTypes } from '~/editor/core/block_types.ts';
import type { Document } from '~/editor/core/document.ts';
import type { Node } from '~/editor/core/node.ts';
import { formsOf } from '../written_forms.ts';
import { deltaToMarkdown } from './write_markdown_text.ts';

/** A line for each block; what stands beneath one is a tab further in. */
export const documentToMarkdown = (document: Document, types: BlockTypes): string =>
  linesOf(document.root.children, types)
    .map((line) => `${line}\n`)
    .join('');

const linesOf = (nodes: readonly Node[], types: BlockTypes): string[] =>
  nodes.flatMap((node) => {
    const { grid } = types.named(node.type) ?? {};
    if (grid) return tableLines(grid.rowsOf(node), types);
    const beneath = linesOf(node.children, types).map((line) => line && `\t${line}`);
    return [...ownLines(node, types), ...beneath];
  });

function ownLines(node: Node, types: BlockTypes): string[] {
  const { toMarkdown } = formsOf(types, node);
  const text = node.delta && deltaToMarkdown(types.inWords(node.delta));
  return toMarkdown ? toMarkdown(text ?? '', node).split('\n') : text === null ? [] : [text];
}

function tableLines(cells: CellRows, types: BlockTypes): string[] {
  const [head = [], ...rows] = cells.map((row) => row.map((cell) => cellText(cell, types)));
  const line = (cells: readonly string[]) => `|${cells.join('|')}|`;
  return [line(head), line(head.map(() => '-')), ...rows.map(line)];
}

/** All that stands in the cell, in one line. A blank keeps the place of an empty one. */
function cellText(cell: Node | null, types: BlockTypes): string {
  const textsOf = (node: Node): string[] => [
    ...(node.delta ? [deltaToMarkdown(types.inWords(node.delta))] : ownLines(node, types)),
    ...node.children.flatMap(textsOf),
  ];
  const text = (cell ? types.shownIn(cell) : []).flatMap(textsOf).join('<br>').replaceAll('|', '\\|');
  // A backslash before the next bar would take it away.
  return text.replace(/\\\\$/, '&#92;') || ' ';
}
