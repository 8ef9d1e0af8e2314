import { textUnder } from '~/editor/core/attributes.ts';
import { Delta } from '~/editor/core/delta.ts';
import { Node } from '~/editor/core/node.ts';
import { paragraphNode } from '~/editor/core/node_builders.ts';
import { append, makeInsert, type TextOperation } from '~/editor/core/text_operation.ts';
import { isTabbedList } from './list_signs.ts';
import { cellsInText } from './tabbed_text.ts';

/** A table has so many cells at most when it comes from elsewhere: a few long lines could ask for billions. */
export const mostCells = 20_000;

/** What stands in the cells, row by row. */
export type CellBlocks = readonly (readonly Node[])[][];

/** Makes a table. Where cells are missing it gets empty ones. Null when there would be too many. */
export function tableOf(rows: CellBlocks): Node | null {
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

/** The rows of a spreadsheet as a table: it parts their cells by tabs. Null for any other text, as a list with tabs. */
export function tableInText(text: string): Node | null {
  const rows = cellsInText(text);
  const width = rows[0]!.length;
  // A line that begins with a tab is an indented one.
  const isTable =
    rows.length > 1 &&
    width > 1 &&
    rows[0]![0] !== '' &&
    rows.every((cells) => cells.length === width) &&
    !(width === 2 && isTabbedList(rows.map((cells) => cells.join('\t'))));
  return isTable ? tableOf(rows.map((cells) => cells.map((cell) => [paragraphNode({ text: cell })]))) : null;
}

/**
 * What a cell gets of blocks from elsewhere: a single one to write in, with all their words as its lines, and pictures
 * and the like beneath it. Each word comes once.
 */
function asOneBlock(blocks: readonly Node[]): Node {
  const [only] = blocks;
  if (only && blocks.length === 1 && !only.childAt(0) && !ofLines.has(only.type)) return only;
  return inLines(blocks);
}

/** The words of the blocks as the lines of one, with pictures and the like beneath it. */
export const inLines = (blocks: readonly Node[]): Node =>
  textBlock(join(blocks.flatMap(linesIn), '\n'), blocks);

/** A row as a line of text, for a table that is too large to be one. */
export const rowAsLine = (cells: readonly (readonly Node[])[]): Node =>
  textBlock(join(cells.map(inOneLine), '\t'), cells.flat());

/** Kinds of block in which Enter begins another one, or a line that stays in it. */
const ofLines = new Set(['bulleted_list', 'numbered_list', 'toggle_list', 'code', 'table', 'divider']);

type Line = readonly TextOperation[];

/** With what can't be written as text, such as the pictures in the blocks. */
function textBlock(text: Line, blocks: readonly Node[]): Node {
  const others = (node: Node): Node[] => (isText(node) ? node.children.flatMap(others) : [node.copyWith()]);
  return paragraphNode({ delta: new Delta(text), children: blocks.flatMap(others) });
}

const isText = (node: Node): boolean =>
  node.delta !== null || /^(table|table\/cell|divider)$/.test(node.type);

function linesIn(node: Node): Line[] {
  if (!isText(node)) return [];
  if (node.type === 'table') return rowsIn(node).map((cells) => join(cells.map(inOneLine), '\t'));
  return [...(node.delta ? [node.delta.operations] : []), ...node.children.flatMap(linesIn)];
}

const inOneLine = (blocks: readonly Node[]): Line => join(blocks.flatMap(linesIn), ' ');

/** What stands in the cells, row by row, in whatever order they are stored. */
function rowsIn(table: Node): (readonly Node[])[][] {
  const rows = new Map<number, Node[]>();
  const place = (cell: Node, key: string) => Number(textUnder(cell.attributes, key)) || 0;
  for (const cell of table.children) {
    const row = place(cell, 'rowPosition');
    if (!rows.has(row)) rows.set(row, []);
    rows.get(row)!.push(cell);
  }
  return [...rows]
    .sort(([one], [other]) => one - other)
    .map(([, cells]) =>
      cells
        .sort((one, other) => place(one, 'colPosition') - place(other, 'colPosition'))
        .map(({ children }) => children),
    );
}

function join(lines: readonly Line[], sign: string): Line {
  const text: TextOperation[] = [];
  lines.forEach((line, index) => {
    if (index > 0) append(text, makeInsert(sign));
    for (const operation of line) append(text, operation);
  });
  return text;
}
