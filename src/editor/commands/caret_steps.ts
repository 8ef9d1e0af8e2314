import type { EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import {
  collapsedAt,
  isCollapsed,
  normalized,
  type Position,
  type Selection,
} from '~/editor/core/selection.ts';
import { isSelectable } from '../services/blocks/block_rules.ts';
import { EditorServiceKeys } from '../services/editor_service_keys.ts';
import { endOf, startOf } from '../services/geometry/block_edges.ts';
import { nodesAfter, nodesBefore } from './reading_order.ts';
import { type Side, wordFrom, wordsFrom } from './word_steps.ts';

/**
 * How far a step leads. A word may take the blanks before it along; a line is all of a block's text, however
 * the screen breaks it.
 */
export type Step = 'character' | 'word' | 'wordWithBlanks' | 'line';

/** Selects as the user's own key does: the keyboard, the handles and the screen follow. */
export function select(state: EditorState, selection: Selection): void {
  void state.updateSelectionWithReason(selection, { reason: 'uiEvent' });
}

/** The place one step away: in the block or, from its edge, in the next one. Null at the document's end. */
export function stepFrom(
  state: EditorState,
  { path, offset }: Position,
  side: Side,
  step: Step,
): Position | null {
  const node = state.getNodeAtPath(path);
  if (!node) return null;
  const edge = side === 'left' ? startOf(node) : endOf(node);
  if (side === 'left' ? offset <= edge.offset : offset >= edge.offset) return besideBlock(state, node, side);
  if (!node.delta || step === 'line') return edge;
  if (step === 'word') return { path, offset: wordFrom(node, offset, side) };
  if (step === 'wordWithBlanks') return { path, offset: wordsFrom(node, offset, side) };
  const { delta } = node;
  return { path, offset: side === 'left' ? delta.prevRunePosition(offset) : delta.nextRunePosition(offset) };
}

/** Moves the caret. A selection shrinks to the end that the key points at, unless it asks for the line's end. */
export function moveCaret(state: EditorState, side: Side, step: Step): void {
  if (!state.selection) return;
  const { start, end } = normalized(state.selection);
  const from = side === 'left' ? start : end;
  const to = isCollapsed(state.selection) || step === 'line' ? stepFrom(state, from, side, step) : from;
  if (to) select(state, collapsedAt(to));
}

/** The end of the block before, or the start of the one behind. */
function besideBlock(state: EditorState, node: Node, side: Side): Position | null {
  const geometry = state.services.get(EditorServiceKeys.geometry);
  for (const other of side === 'left' ? nodesBefore(node) : nodesAfter(node)) {
    if (!isSelectable(state, other)) continue;
    const place = side === 'left' ? endOf(other) : startOf(other);
    // What is folded away has no place on the screen.
    if (!geometry || geometry.caretRect(place)) return place;
  }
  return null;
}
