import type { Node } from '~/editor/core/node.ts';
import { wordAt } from '../services/geometry/block_edges.ts';

/** Towards the start of the text, or towards its end. */
export type Side = 'left' | 'right';

/** The far edge of the word beside the offset. Blanks count as a word of their own. */
export function wordFrom(node: Node, offset: number, side: Side): number {
  if (side === 'right') return wordAt(node, offset).end.offset;
  return wordAt(node, Math.max(0, node.delta?.prevRunePosition(offset) ?? 0)).start.offset;
}

/** The same, but blanks go together with the word behind them. */
export function wordsFrom(node: Node, offset: number, side: Side): number {
  const edge = wordFrom(node, offset, side);
  const passed = node.delta?.toPlainText().slice(Math.min(edge, offset), Math.max(edge, offset)) ?? '';
  return passed.trim() === '' ? wordFrom(node, edge, side) : edge;
}
