import type { EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import { withFoldedBlocks } from '../input/delete_selection.ts';

/**
 * Copies of the selected blocks, one beneath the other as they stand, the first and the last one cut to what is
 * selected. A block that this app doesn't know is copied whole.
 */
export function selectedBlocks(state: EditorState): Node[] {
  if (!state.selection) return [];
  const { start, end } = withFoldedBlocks(state, state.selection);
  const nodes = state.getNodesInSelection({ start, end });
  const copies = new Map<Node, Node>();
  const whole = new Set<Node>();
  const topmost: Node[] = [];
  nodes.forEach((node, index) => {
    if (whole.has(node.parent!)) {
      whole.add(node);
      return;
    }
    const isKnown = state.blockTypes.of(node) !== null;
    if (!isKnown) whole.add(node);
    const from = index === 0 ? start.offset : 0;
    const to = index === nodes.length - 1 ? end.offset : undefined;
    const delta = node.delta?.slice(from, to).toJson();
    const copy = node.copyWith({
      ...(isKnown && { children: [] }),
      ...(delta && { attributes: { ...node.attributes, delta } }),
    });
    copies.set(node, copy);
    const above = copies.get(node.parent!);
    if (above) above.insert(copy);
    else topmost.push(copy);
  });
  return topmost;
}
