import { recordFrom } from './json_shape.ts';
import { type Path, pathEquals, pathFromJson } from './path.ts';

/** A place in a text: its node, and how many UTF-16 code units lie before it. */
export type Position = { readonly path: Path; readonly offset: number };

/** From where the user began to where they are now; `end` may lie before `start`. */
export type Selection = { readonly start: Position; readonly end: Position };

export const position = (path: Path, offset = 0): Position => ({ path, offset });

/** The selection that is a mere caret. */
export const caretAt = (path: Path, offset = 0): Selection => collapsedAt({ path, offset });

export const collapsedAt = (place: Position): Selection => ({ start: place, end: place });

/** A selection inside one node. */
export const selectionIn = (path: Path, startOffset: number, endOffset: number): Selection => ({
  start: { path, offset: startOffset },
  end: { path, offset: endOffset },
});

const positionEquals = (a: Position, b: Position): boolean =>
  a.offset === b.offset && pathEquals(a.path, b.path);

export const selectionEquals = (a: Selection | null, b: Selection | null): boolean =>
  a === b || (!!a && !!b && positionEquals(a.start, b.start) && positionEquals(a.end, b.end));

export const isCollapsed = ({ start, end }: Selection): boolean => positionEquals(start, end);

/** The caret at one of the selection's ends. */
export const collapse = ({ start, end }: Selection, { atStart }: { atStart: boolean }): Selection =>
  collapsedAt(atStart ? start : end);

function positionFromJson(json: unknown): Position {
  const { path, offset = 0 } = recordFrom(json, 'A position');
  if (!Number.isSafeInteger(offset)) throw new TypeError('The offset of a position must be a whole number');
  return { path: pathFromJson(path), offset: offset as number };
}

export function selectionFromJson(json: unknown): Selection {
  const { start, end } = recordFrom(json, 'A selection');
  return { start: positionFromJson(start), end: positionFromJson(end) };
}
