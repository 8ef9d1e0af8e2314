import type { EditorState } from '~/editor/core/editor_state.ts';
import { boundaryAfter } from '~/editor/core/graphemes.ts';
import type { Node } from '~/editor/core/node.ts';
import { lastWithin, nextBeyond, nodesBetween } from '~/editor/core/node_iterator.ts';
import { pathIsAncestor } from '~/editor/core/path.ts';
import { cellsInOrder } from '~/editor/core/selected_nodes.ts';
import type { Position, Selection } from '~/editor/core/selection.ts';
import { cellOf, isFoldedAway, isMultiline, isSelectable } from '../services/blocks/block_rules.ts';
import { EditorServiceKeys } from '../services/editor_service_keys.ts';
import { endOf, startOf } from '../services/geometry/block_edges.ts';
import { lineEdge } from './line_edges.ts';
import { nodesAfter, nodesBefore } from './reading_order.ts';
import { type Towards, wordFrom } from './word_steps.ts';

/** How far a step leads. */
export type Step = 'character' | 'word';

/** Selects as the user's own key does: the keyboard, the handles and the screen follow. */
export function select(state: EditorState, selection: Selection): void {
  void state.updateSelectionWithReason(selection, { reason: 'uiEvent' });
}

/** The place one step away: in the block or, from its edge, in the next one. Null at the document's end. */
export function stepFrom(
  state: EditorState,
  { path, offset }: Position,
  towards: Towards,
  step: Step = 'character',
): Position | null {
  const node = state.getNodeAtPath(path);
  if (!node) return null;
  const edge = towards === 'start' ? startOf(node) : endOf(node);
  const isAtEdge = towards === 'start' ? offset <= edge.offset : offset >= edge.offset;
  if (isAtEdge) return besideBlock(state, node, towards);
  if (!node.delta) return edge;
  if (step === 'word') return { path, offset: wordFrom(node, offset, towards) };
  const { delta } = node;
  return {
    path,
    offset: towards === 'start' ? delta.prevRunePosition(offset) : delta.nextRunePosition(offset),
  };
}

/**
 * Where the line around the place begins or ends: all of a block's text, however the screen breaks it; in code a
 * line ends with its line break. There is a block at the place.
 */
export function edgeOfLine(state: EditorState, { path, offset }: Position, towards: Towards): Position {
  const node = state.getNodeAtPath(path)!;
  if (!node.delta || !isMultiline(state, node)) return towards === 'start' ? startOf(node) : endOf(node);
  return { path, offset: lineEdge(node.delta.toPlainText(), offset, towards) };
}

/** The end of the block before, or the start of the one behind. */
function besideBlock(state: EditorState, node: Node, towards: Towards): Position | null {
  for (const other of blocksBeside(state, node, towards)) {
    if (!isSelectable(state, other) || isFoldedAway(state, other)) continue;
    return towards === 'start' ? endOf(other) : startOf(other);
  }
  return null;
}

/** The nearest first. Out of a cell one comes into the next one of its row, or of the next row. */
function* blocksBeside(
  state: EditorState,
  node: Node,
  towards: Towards,
  others = towards === 'start' ? nodesBefore(node) : nodesAfter(node),
): Generator<Node> {
  const cell = cellOf(state, node);
  for (const other of others) {
    if (cell && !pathIsAncestor(cell.path, other.path)) break;
    yield other;
  }
  if (!cell) return;
  const { before, after } = cellsInOrder(state.blockTypes, cell);
  const next = towards === 'start' ? before.at(-1) : after[0];
  const inNext = next ? [...nodesBetween(next, lastWithin(next))] : [];
  yield* towards === 'start' ? inNext.reverse() : inNext;
  // The table may itself stand in a cell.
  const table = cell.parent!;
  const behind = nextBeyond(table);
  if (towards === 'start') yield* blocksBeside(state, table, towards);
  else if (behind) yield* blocksBeside(state, table, towards, nodesBetween(behind));
}

/**
 * One character to the side on the screen, in a text with words that run to the left and words that run to
 * the right. Null for any other text, where the next letter stands beside the caret.
 */
export function stepOnScreen(
  state: EditorState,
  place: Position,
  side: 'left' | 'right',
  towards: Towards,
): Position | null {
  const { path } = place;
  const text = state.getNodeAtPath(path)?.delta?.toPlainText();
  if (!text || !runsBothWays(text)) return null;
  const geometry = state.services.get(EditorServiceKeys.geometry);
  const line = geometry?.lineAround(place);
  const caret = geometry?.caretRect(place);
  if (!geometry || !line || !caret) return null;

  const [start, end] = [line.start.offset, line.end.offset];
  let nearest: number | null = null;
  let distance = Number.POSITIVE_INFINITY;
  for (let offset = start; offset <= end; offset = offset < end ? boundaryAfter(text, offset) : end + 1) {
    const away = (geometry.caretRect({ path, offset })!.left - caret.left) * (side === 'right' ? 1 : -1);
    if (away > 0.1 && away < distance) [nearest, distance] = [offset, away];
  }
  if (nearest !== null) return { path, offset: nearest };
  // From the edge of the line it goes on with the next one.
  return stepFrom(state, { path, offset: towards === 'start' ? start : end }, towards);
}

const toTheLeft = ['Hebrew', 'Arabic', 'Syriac', 'Thaana'].map((script) => `\\p{Script=${script}}`).join('');
const leftward = new RegExp(`[${toTheLeft}]`, 'u');
const rightward = new RegExp(`\\d|[^\\P{Letter}${toTheLeft}]`, 'u');

const runsBothWays = (text: string): boolean => leftward.test(text) && rightward.test(text);
