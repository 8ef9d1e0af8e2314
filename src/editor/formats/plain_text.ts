import type { BlockTypes } from '~/editor/core/block_types.ts';
import type { Node } from '~/editor/core/node.ts';
import { blocksIn, formsOf, rowsOf } from './written_forms.ts';

/** The words alone, a line for each block that has some. */
export const plainTextOf = (nodes: readonly Node[], types: BlockTypes): string =>
  nodes.flatMap((node) => linesOf(node, types)).join('\n');

function linesOf(node: Node, types: BlockTypes): string[] {
  const rows = rowsOf(node, types);
  if (rows) return rows.map((cells) => cells.map((cell) => cellText(blocksIn(cell), types)).join('\t'));
  const text = node.delta && types.inWords(node.delta).toPlainText();
  const own = formsOf(types, node).toPlainText?.(node) ?? text;
  return [...(own === null ? [] : [own]), ...node.children.flatMap((child) => linesOf(child, types))];
}

/** In one line, as spreadsheets take it. */
const cellText = (blocks: readonly Node[], types: BlockTypes): string =>
  plainTextOf(blocks, types).replace(/[\t\n]+/g, ' ');
