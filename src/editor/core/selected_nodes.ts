import type { CellPlace } from './block_type.ts';
import type { BlockTypes } from './block_types.ts';
import type { Node } from './node.ts';
import { lastWithin, nextBeyond, nodesBetween } from './node_iterator.ts';

/**
 * The nodes that a selection from one to another touches, the two at the ends. From cell to cell of one table these
 * are the cells in the rectangle between them. A selection that comes into a table or leaves it goes by the rows, as
 * people read.
 */
export function* selectedNodes(types: BlockTypes, first: Node, last: Node): Generator<Node> {
  const [around, aroundLast] = [cellsAround(types, first), cellsAround(types, last)];
  const left = around.filter((cell) => !aroundLast.includes(cell));
  const entered = aroundLast.filter((cell) => !around.includes(cell)).reverse();
  const [from, to] = [left.at(-1), entered[0]];
  let next: Node | null = first;
  for (const cell of left) {
    // What stands behind a table in a cell belongs to that.
    if (next && types.cellOf(next) === cell) yield* nodesBetween(next, lastWithin(cell));
    if (cell === from && cell.parent === to?.parent) yield* allWithin(cellsBetween(types, cell, to));
    else yield* allWithin(cellsInOrder(types, cell).after);
    next = nextBeyond(cell.parent!);
  }
  if (to && to.parent === from?.parent) next = null;
  for (const cell of entered) {
    if (next) {
      yield* nodesBetween(next, cell.parent!);
      yield* allWithin(cellsInOrder(types, cell).before);
    }
    next = cell;
  }
  if (next) yield* nodesBetween(next, last);
}

/** The cells that the node stands in, the innermost one first: a cell may hold another table. */
export function cellsAround(types: BlockTypes, node: Node): Node[] {
  const cells: Node[] = [];
  for (let cell = types.cellOf(node); cell; cell = types.cellOf(cell.parent!)) cells.push(cell);
  return cells;
}

function* allWithin(cells: readonly Node[]): Generator<Node> {
  for (const cell of cells) yield* nodesBetween(cell, lastWithin(cell));
}

const rowsAround = (types: BlockTypes, cell: Node) =>
  types.named(cell.parent!.type)!.grid!.rowsOf(cell.parent!);

export function placeOf(types: BlockTypes, cell: Node): CellPlace {
  const rows = rowsAround(types, cell);
  const row = rows.findIndex((cells) => cells.includes(cell));
  return { row, column: rows[row]?.indexOf(cell) ?? -1 };
}

/** Without the two themselves. */
function cellsBetween(types: BlockTypes, one: Node, other: Node): Node[] {
  const rows = rowsAround(types, one);
  const places = [one, other].map((cell) => placeOf(types, cell));
  const [top, bottom] = places.map(({ row }) => row).sort((a, b) => a - b);
  const [start, end] = places.map(({ column }) => column).sort((a, b) => a - b);
  return rows
    .slice(top, bottom! + 1)
    .flatMap((cells) => cells.slice(start, end! + 1))
    .filter((cell) => cell !== null && cell !== one && cell !== other) as Node[];
}

/** The other cells as people read them, row by row. */
export function cellsInOrder(types: BlockTypes, cell: Node): { before: Node[]; after: Node[] } {
  const cells = rowsAround(types, cell)
    .flat()
    .filter((other) => other !== null);
  const at = cells.indexOf(cell);
  return { before: cells.slice(0, at), after: cells.slice(at + 1) };
}
