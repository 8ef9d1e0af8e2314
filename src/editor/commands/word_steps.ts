import type { Node } from '~/editor/core/node.ts';
import { wordAt } from '../services/geometry/block_edges.ts';

/** Towards the start of the text, or towards its end, wherever that is on the screen. */
export type Towards = 'start' | 'end';

/** The far edge of the word beside the offset. Blanks go together with the word behind them. */
export function wordFrom(node: Node, offset: number, towards: Towards): number {
  const edge = pieceFrom(node, offset, towards);
  const passed = node.delta?.toPlainText().slice(Math.min(edge, offset), Math.max(edge, offset)) ?? '';
  return passed.trim() === '' ? pieceFrom(node, edge, towards) : edge;
}

/** Blanks count as a piece of their own. */
function pieceFrom(node: Node, offset: number, towards: Towards): number {
  if (towards === 'end') return wordAt(node, offset).end.offset;
  return wordAt(node, Math.max(0, node.delta?.prevRunePosition(offset) ?? 0)).start.offset;
}
