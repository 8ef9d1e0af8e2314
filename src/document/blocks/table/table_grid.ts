import { type Attributes, attributeOf } from '~/editor/core/attributes.ts';
import type { CellRows } from '~/editor/core/block_type.ts';
import { Node } from '~/editor/core/node.ts';
import { paragraphNode } from '~/editor/core/node_builders.ts';

/** What a stored table says of its cells. */
type TableGrid = {
  readonly rows: CellRows;
  /** Whether each cell has a place of its own. Any other table is left as it is stored. */
  readonly isSound: boolean;
};

/** So many empty cells are shown at most in place of missing ones: a few stored letters could ask for billions. */
const mostMissing = 20_000;

const known = new WeakMap<Node, { readonly version: string; readonly grid: TableGrid }>();

/** The cells row by row, wherever they stand among the children; null where one is missing. */
export function gridOf(table: Node): TableGrid {
  // A cell that moves tells nobody but those who listen to it.
  const moves = table.children.reduce((sum, cell) => sum + cell.version, 0);
  const version = `${table.version} ${moves}`;
  const last = known.get(table);
  if (last?.version === version) return last.grid;
  const grid = readGrid(table);
  known.set(table, { version, grid });
  return grid;
}

function readGrid({ attributes, children }: Node): TableGrid {
  const places = children.map((cell) => ({
    cell,
    column: wholeNumber(cell.attributes, 'colPosition'),
    row: wholeNumber(cell.attributes, 'rowPosition'),
  }));
  const counts = [wholeNumber(attributes, 'colsLen'), wholeNumber(attributes, 'rowsLen')];
  // No cell is left out because the count is wrong.
  const width = places.reduce((most, { column }) => Math.max(most, column + 1), counts[0]!);
  const height = places.reduce((most, { row }) => Math.max(most, row + 1), counts[1]!);
  const isSound =
    counts.every((count) => count > 0) &&
    width * height - children.length <= mostMissing &&
    places.every(({ cell, column, row }) => cell.type === 'table/cell' && column >= 0 && row >= 0);
  if (!isSound) return { rows: children.map((cell) => [cell]), isSound };

  const rows: (Node | null)[][] = Array.from({ length: height }, () => Array(width).fill(null));
  for (const { cell, column, row } of places) {
    if (rows[row]![column]) return { rows: children.map((other) => [other]), isSound: false };
    // Nobody can write in a cell that holds no block: it counts as missing.
    if (cell.childAt(0)) rows[row]![column] = cell;
  }
  return { rows, isSound };
}

/** -1 where there is none. Other programs store 2 as 2.0, or as a text. */
function wholeNumber(attributes: Attributes, key: string): number {
  const value = numberIn(attributes, key);
  return value !== null && Number.isSafeInteger(value) && value >= 0 ? value : -1;
}

export function numberIn(attributes: Attributes, key: string): number | null {
  const stored = attributeOf(attributes, key);
  const value = typeof stored === 'string' && stored.trim() ? Number(stored) : stored;
  return typeof value === 'number' && Number.isFinite(value) ? value : null;
}

/** A cell is new where it stands in no document yet. */
type PlacedCell = { readonly cell: Node; readonly col: number; readonly row: number };

/** The cells in the order in which they are stored: column by column. Where one is missing there is a new one. */
export const cellsToStore = (rows: CellRows): PlacedCell[] =>
  (rows[0] ?? []).flatMap((_, col) =>
    rows.map((cells, row) => ({ cell: cells[col] ?? emptyCell(rows, col, row), col, row })),
  );

const emptyCell = (rows: CellRows, column: number, row: number): Node =>
  newCell({
    ...sharedLooks('row', rows[row]!),
    ...sharedLooks(
      'col',
      rows.map((cells) => cells[column] ?? null),
    ),
  });

const sharedKeys = { row: ['rowBackgroundColor', 'height'], col: ['colBackgroundColor', 'width'] };

/** What all cells of a row or a column have in common, and a new one takes over. */
export function sharedLooks(direction: 'row' | 'col', cells: readonly (Node | null)[]): Attributes {
  const first = cells.find((cell) => cell !== null);
  const looks = sharedKeys[direction].map((key) => [key, attributeOf(first?.attributes, key)] as const);
  return Object.fromEntries(looks.filter(([, value]) => value !== null));
}

export const newCell = (attributes: Attributes = {}): Node =>
  new Node({ type: 'table/cell', attributes, children: [paragraphNode()] });

/** A table of its own that looks like the given one. */
export function tableWithRows(table: Node, rows: CellRows): Node {
  return table.copyWith({
    attributes: { ...table.attributes, colsLen: rows[0]?.length ?? 0, rowsLen: rows.length },
    children: cellsToStore(rows).map(({ cell, col, row }) =>
      cell.copyWith({ attributes: { ...cell.attributes, colPosition: col, rowPosition: row } }),
    ),
  });
}

/** The width that people have given to each column; null where they have not. */
export const columnWidthsOf = (table: Node): (number | null)[] => {
  const { rows } = gridOf(table);
  return (rows[0] ?? []).map((_, column) => {
    for (const cells of rows) {
      const width = numberIn(cells[column]?.attributes ?? {}, 'width');
      if (width !== null) return width;
    }
    return null;
  });
};
