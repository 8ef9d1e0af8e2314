import type { BlockTypes } from './block_types.ts';
import type { Node } from './node.ts';
import { lastWithin, nextBeyond, nodesBetween } from './node_iterator.ts';

/**
 * The nodes that a selection from one to another touches, the two at the ends. From cell to cell of one table these
 * are the cells in the rectangle between them. A selection that comes into a table or leaves it goes by the rows, as
 * people read.
 */
export function* selectedNodes(types: BlockTypes, first: Node, last: Node): Generator<Node> {
  const [from, to] = [types.cellOf(first), types.cellOf(last)];
  if (from === to) {
    yield* nodesBetween(first, last);
    return;
  }
  let next: Node | null = first;
  if (from) {
    yield* nodesBetween(first, lastWithin(from));
    next = nextBeyond(from.parent!);
  }
  if (from && from.parent === to?.parent) {
    yield* allWithin(cellsBetween(types, from, to));
  } else {
    if (from) yield* allWithin(cellsInOrder(types, from).after);
    if (next) yield* nodesBetween(next, to ? to.parent! : last);
    if (to) yield* allWithin(cellsInOrder(types, to).before);
  }
  if (to) yield* nodesBetween(to, last);
}

function* allWithin(cells: readonly Node[]): Generator<Node> {
  for (const cell of cells) yield* nodesBetween(cell, lastWithin(cell));
}

const rowsAround = (types: BlockTypes, cell: Node) =>
  types.named(cell.parent!.type)!.grid!.rowsOf(cell.parent!);

/** Without the two themselves. */
function cellsBetween(types: BlockTypes, one: Node, other: Node): Node[] {
  const rows = rowsAround(types, one);
  const places = [one, other].map((cell) => {
    const row = rows.findIndex((cells) => cells.includes(cell));
    return { row, column: rows[row]?.indexOf(cell) ?? -1 };
  });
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
