import type { EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import { normalized } from '~/editor/core/selection_order.ts';
import { cellOf, seenInSelection } from '../services/blocks/block_rules.ts';

/** The selected blocks, without a last one of which only the line break before it is selected. */
export function selectedLines(state: EditorState): readonly Node[] {
  const { selection } = state;
  if (!selection) return [];
  const { start, end } = normalized(state, selection);
  const nodes = seenInSelection(state, { start, end });
  const [first, last] = [nodes[0], nodes.at(-1)];
  const isUpToBreak = first && last && first !== last && end.offset === 0;
  return isUpToBreak && cellOf(state, first) === cellOf(state, last) ? nodes.slice(0, -1) : nodes;
}
