import type { EditorState } from './editor_state.ts';
import { pathEquals, pathIsBefore } from './path.ts';
import type { Position, Selection } from './selection.ts';

/**
 * Which end of a selection comes first as people read: in a table row by row, though its cells are stored column by
 * column.
 */

type Read = Pick<EditorState, 'document' | 'blockTypes'>;

/** A caret is neither forward nor backward. */
export const isForward = (state: Read, { start, end }: Selection): boolean => comesBefore(state, start, end);
export const isBackward = (state: Read, { start, end }: Selection): boolean => comesBefore(state, end, start);

/** The same stretch in reading order. */
export const normalized = (state: Read, selection: Selection): Selection =>
  isBackward(state, selection) ? { start: selection.end, end: selection.start } : selection;

function comesBefore({ document, blockTypes }: Read, a: Position, b: Position): boolean {
  if (pathEquals(a.path, b.path)) return a.offset < b.offset;
  const level = a.path.findIndex((index, at) => index !== b.path[at]);
  const parent = document.nodeAtPath(a.path.slice(0, level));
  const grid = parent && blockTypes.named(parent.type)?.grid;
  if (grid) {
    const cells = grid.rowsOf(parent).flat();
    const [one, other] = [a, b].map(({ path }) => cells.findIndex((cell) => cell?.index === path[level]));
    if (one !== other) return one! < other!;
  }
  return pathIsBefore(a.path, b.path);
}
