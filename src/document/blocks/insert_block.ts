import type { Attributes } from '~/editor/core/attributes.ts';
import type { BlockType } from '~/editor/core/block_type.ts';
import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import { Node } from '~/editor/core/node.ts';
import { isEmptyLine, paragraphNode } from '~/editor/core/node_builders.ts';
import { type Path, pathNext } from '~/editor/core/path.ts';
import { caretAt } from '~/editor/core/selection.ts';
import { normalized } from '~/editor/core/selection_order.ts';
import { cellOf, placeBehind } from '~/editor/services/blocks/block_rules.ts';

/**
 * Puts a new block behind the selected one, or in its place where that is an empty line, and the caret into it.
 * Where the new one has no text, and none in what it `holds`, one writes on in the line below. Answers with the new
 * block.
 */
export function insertBlock(
  state: EditorState,
  { type, hasText, takesChildren, variedBy }: BlockType,
  attributes: Attributes = {},
  holds: readonly Node[] = [],
): Node | null {
  const { selection } = state;
  const selected = selection && state.getNodeAtPath(normalized(state, selection).end.path);
  if (!selected) return null;
  // A table cell mostly holds a single block.
  const table = cellOf(state, selected)?.parent;
  const beside = table ?? selected;
  const isSame = selected.type === type && !variedBy;
  const behind = placeBehind(state, beside, type);
  const isBeneath = behind.length > beside.path.length;
  const isReplaced = !table && !isSame && !isBeneath && selected.delta?.length === 0;

  const { textDirection } = selected.attributes;
  const children = isReplaced ? selected.children.map((child) => child.copyWith()) : [];
  const block = new Node({
    type,
    attributes: {
      ...(hasText && { delta: [] }),
      ...(hasText && textDirection !== undefined && { textDirection }),
      ...attributes,
    },
    children: takesChildren ? children : holds,
  });
  const following = takesChildren ? [] : children;
  const hasLineBelow = hasText || (following.length === 0 && isEmptyLine(beside.next));
  const place = isReplaced ? beside.path : behind;
  const isBetweenSteps = isBeneath && beside.next?.type === beside.type;
  const lineBelow = hasLineBelow || isBetweenSteps ? [] : [paragraphNode()];
  const below = pathNext(isBeneath ? beside.path : place);

  const transaction = createTransaction(state);
  transaction.insertNodes(place, isBeneath ? [block] : [block, ...lineBelow, ...following]);
  if (isBeneath) transaction.insertNodes(below, lineBelow);
  if (isReplaced) transaction.deleteNode(beside);
  transaction.afterSelection = caretAt(firstLineIn(block, place) ?? (isBetweenSteps ? place : below));
  state.apply(transaction);
  return state.getNodeAtPath(place);
}

/** Where one can write in a block that stands, or will stand, at the path. */
function firstLineIn(block: Node, path: Path): Path | null {
  if (block.delta) return path;
  const first = block.childAt(0);
  return first && firstLineIn(first, [...path, 0]);
}
