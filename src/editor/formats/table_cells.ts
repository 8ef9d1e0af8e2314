import { attributeOf } from '~/editor/core/attributes.ts';
import { Node } from '~/editor/core/node.ts';
import { paragraphNode } from '~/editor/core/node_builders.ts';

/** The cells of a table row by row, wherever they stand in it; null where one is missing. */
export function cellsOf(table: Node): (Node | null)[][] {
  const placeOf = ({ attributes }: Node, key: string): number => Number(attributeOf(attributes, key)) || 0;
  const placesOf = (key: string) => {
    const places = new Set(table.children.map((cell) => placeOf(cell, key)));
    return [...places].sort((a, b) => a - b);
  };
  const columns = placesOf('colPosition');
  return placesOf('rowPosition').map((row) => {
    const cells = table.children.filter((cell) => placeOf(cell, 'rowPosition') === row);
    return columns.map((column) => cells.find((cell) => placeOf(cell, 'colPosition') === column) ?? null);
  });
}

/** A table has so many cells at most when it comes from elsewhere: a few long lines could ask for billions. */
const mostCells = 20_000;

/** Makes a table of what stands in its cells, row by row. Where cells are missing it gets empty ones. */
export function tableOf(rows: readonly (readonly Node[])[][]): Node | null {
  const colsLen = rows.reduce((most, row) => Math.max(most, row.length), 0);
  if (colsLen === 0 || colsLen * rows.length > mostCells) return null;
  const cells: Node[] = [];
  for (let colPosition = 0; colPosition < colsLen; colPosition++) {
    rows.forEach((row, rowPosition) => {
      const inside = row[colPosition] ?? [];
      const children = inside.length > 0 ? inside : [paragraphNode()];
      cells.push(new Node({ type: 'table/cell', attributes: { colPosition, rowPosition }, children }));
    });
  }
  const sizes = { colDefaultWidth: 80, rowDefaultHeight: 40, colMinimumWidth: 40 };
  return new Node({
    type: 'table',
    attributes: { colsLen, rowsLen: rows.length, ...sizes },
    children: cells,
  });
}
