import type { Node } from '~/editor/core/node.ts';
import type { Position, Selection } from '~/editor/core/selection.ts';
import type { TextDirection } from '../blocks/text_direction.ts';

/** Points and boxes count in CSS pixels from the window's top left, as in `getBoundingClientRect`. */
export type Point = { readonly x: number; readonly y: number };

/**
 * Where the text stands on the screen. It answers for the document as it was last drawn: after an edit,
 * ask in the next frame. Blocks of a long page that aren't drawn yet are drawn for the answer.
 */
export interface EditorGeometry {
  /** The caret's place, without width and one line high; null where no caret can stand. */
  caretRect(position: Position): DOMRect | null;
  /** The place in the text nearest to the point; null in a document without blocks. */
  positionAt(point: Point): Position | null;
  /** What of the selection is near the screen: a box a line, from the top down. The caret's box for a caret. */
  selectionRects(selection: Selection): DOMRect[];
  /** Where the line on which the position stands begins and ends, as the screen breaks the text. */
  lineAround(position: Position): Selection | null;
  /** The caret's place before the line's first letter or behind its last one. It then stays on this line. */
  edgeOfLine(position: Position, edge: 'start' | 'end'): Position | null;
  /**
   * The place one line up or down, in the same block or in the one beside it. `x` is the column to keep,
   * by default that of the position. Null beyond the document's first and last line.
   */
  besideLine(position: Position, direction: 'up' | 'down', x?: number): Position | null;
  /** The place in a block's first or last line that is nearest to the column `x`; null where no caret can stand. */
  placeInLine(node: Node, line: 'first' | 'last', x: number): Position | null;
  /** Which way the text of a block runs. */
  textDirection(node: Node): TextDirection;
}
