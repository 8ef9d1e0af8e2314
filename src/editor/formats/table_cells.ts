import { Delta } from '~/editor/core/delta.ts';
import { Node } from '~/editor/core/node.ts';
import { paragraphNode } from '~/editor/core/node_builders.ts';
import { lastWithin, nodesBetween } from '~/editor/core/node_iterator.ts';

/** A table has so many cells at most when it comes from elsewhere: a few long lines could ask for billions. */
const mostCells = 20_000;

/** Makes a table of what stands in its cells, row by row. Where cells are missing it gets empty ones. */
export function tableOf(rows: readonly (readonly Node[])[][]): Node | null {
  const colsLen = rows.reduce((most, row) => Math.max(most, row.length), 0);
  if (colsLen === 0 || colsLen * rows.length > mostCells) return null;
  const cells: Node[] = [];
  for (let colPosition = 0; colPosition < colsLen; colPosition++) {
    rows.forEach((row, rowPosition) => {
      const children = [asOneBlock(row[colPosition] ?? [])];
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

/** The rows of a spreadsheet as a table: it parts their cells by tabs. Null for any other text. */
export function tableInText(text: string): Node | null {
  const rows = text
    .replace(/\n$/, '')
    .split('\n')
    .map((line) => line.split('\t'));
  const width = rows[0]!.length;
  // A line that begins with a tab is an indented one.
  const isTable =
    rows.length > 1 && width > 1 && rows[0]![0] !== '' && rows.every((cells) => cells.length === width);
  return isTable ? tableOf(rows.map((cells) => cells.map((cell) => [paragraphNode({ text: cell })]))) : null;
}

/** A cell shows a single block: several become the lines of one, with pictures and the like beneath it. */
export function asOneBlock(blocks: readonly Node[]): Node {
  if (blocks.length < 2) return blocks[0] ?? paragraphNode();
  const nodes = blocks.flatMap((block) => [...nodesBetween(block, lastWithin(block))]);
  const text = new Delta();
  nodes
    .flatMap(({ delta }) => delta ?? [])
    .forEach((line, index) => {
      if (index > 0) text.insert('\n');
      text.addAll(line);
    });
  const others = nodes.filter(({ type, delta }) => !delta && type !== 'divider');
  return paragraphNode({ delta: text, children: others.map((node) => node.copyWith()) });
}
