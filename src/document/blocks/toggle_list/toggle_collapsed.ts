import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import { pathIsAncestor } from '~/editor/core/path.ts';
import { collapsedAt } from '~/editor/core/selection.ts';
import { isFolded } from '~/editor/services/blocks/block_rules.ts';
import { endOf } from '~/editor/services/geometry/block_edges.ts';

/** Folds away what the list holds, or shows it. A caret in there goes to the heading: nobody writes unseen. */
export function toggleCollapsed(state: EditorState, node: Node): void {
  const collapsed = !isFolded(state, node);
  const transaction = createTransaction(state);
  transaction.updateNode(node, { collapsed });
  const { selection } = state;
  const isInside =
    collapsed &&
    !!selection &&
    [selection.start, selection.end].some(({ path }) => pathIsAncestor(node.path, path));
  if (isInside) transaction.afterSelection = collapsedAt(endOf(node));
  state.apply(transaction, { updateSelection: isInside, isLook: true });
}
