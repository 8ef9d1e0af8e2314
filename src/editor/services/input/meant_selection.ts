import type { EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import { lastWithin } from '~/editor/core/node_iterator.ts';
import { pathEquals, pathIsAncestor } from '~/editor/core/path.ts';
import { isCollapsed, type Position, type Selection } from '~/editor/core/selection.ts';
import { normalized } from '~/editor/core/selection_order.ts';
import { firstSelectable, isFolded } from '../blocks/block_rules.ts';
import { endOf, startOf, wholeBlock } from '../geometry/block_edges.ts';

/**
 * The selection in reading order. Up to the last letter of a folded block, it includes what is folded away beneath;
 * from a table's first letter to somewhere behind the table, it includes the table itself.
 */
export function meantSelection(state: EditorState, selection: Selection): Selection {
  const { start, end } = normalized(state, selection);
  const last = state.getNodeAtPath(end.path);
  if (!last || pathEquals(start.path, end.path)) return { start, end };
  const first = start.offset === 0 ? state.getNodeAtPath(start.path) : null;
  const table = first && outermostTable(state, first, last, (all) => firstSelectable(state, all) === first);
  const isWhole = end.offset >= endOf(last).offset;
  return {
    start: table ? startOf(table) : start,
    end: isWhole && isFolded(state, last) ? endOf(lastWithin(last)) : end,
  };
}

/**
 * What is copied or cut: for the whole title of a folded block, also what is folded away beneath it, and for a caret at
 * a block without text, that block. Null where nothing is selected.
 */
export function selectionToCopy(state: EditorState): Selection | null {
  const { selection } = state;
  const node = selection && state.getNodeAtPath(selection.end.path);
  if (!node) return null;
  if (isCollapsed(selection)) return node.delta ? null : wholeBlock(node);
  const { start, end } = normalized(state, selection);
  const isTitle = pathEquals(start.path, end.path) && start.offset === 0 && end.offset >= endOf(node).offset;
  return isTitle && isFolded(state, node) ? { start, end: endOf(lastWithin(node)) } : selection;
}

/** The blocks from one end to the other, without those folded away beneath a title that is only selected in part. */
export function meantNodes(state: EditorState, { start, end }: Selection): Node[] {
  const nodes = state.getNodesInSelection({ start, end });
  const [first] = nodes;
  if (!first || start.offset === 0 || !isFolded(state, first)) return nodes;
  const folded = nodes.indexOf(lastWithin(first));
  return folded > 0 ? [first, ...nodes.slice(folded + 1)] : nodes;
}

/** The outermost table that begins behind the first block and whose last letter is the selection's end. */
export function tableEndingAt(state: EditorState, end: Position, first: Node): Node | null {
  const last = state.getNodeAtPath(end.path);
  if (!last || end.offset < endOf(last).offset) return null;
  return outermostTable(state, last, first, (table) => lastWithin(table) === last);
}

/** The outermost table around the node that isn't around the other one, and that has the node at its edge. */
function outermostTable(
  { blockTypes }: EditorState,
  node: Node,
  other: Node,
  isAtEdge: (table: Node) => boolean,
): Node | null {
  let outermost: Node | null = null;
  for (let above = node.parent; above?.parent; above = above.parent) {
    if (above === other || pathIsAncestor(above.path, other.path)) break;
    if (blockTypes.named(above.type)?.grid && isAtEdge(above)) outermost = above;
  }
  return outermost;
}
