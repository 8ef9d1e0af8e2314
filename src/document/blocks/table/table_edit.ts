import type { Attributes } from '~/editor/core/attributes.ts';
import type { CellPlace, CellRows } from '~/editor/core/block_type.ts';
import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import { mapPath } from '~/editor/core/operation_mapping.ts';
import { type Path, pathNext } from '~/editor/core/path.ts';
import { caretAt } from '~/editor/core/selection.ts';
import type { Transaction } from '~/editor/core/transaction.ts';
import { firstSelectable } from '~/editor/services/blocks/block_rules.ts';
import { deleteTextlessBlock } from '~/editor/services/input/delete_selection.ts';
import { isInDocument } from '../../block_actions/run_block_action.ts';
import { cellsToStore, gridOf, newCell, sharedLooks } from './table_grid.ts';

export type TableDirection = 'row' | 'col';

/** A row or a column, counted from 0. */
export type TableLine = { readonly direction: TableDirection; readonly index: number };

/**
 * What can be done with whole rows and columns. Each is one transaction and one step to undo, and adds the cells that
 * a stored table lacks. The caret stays in its cell.
 */
export const TableEdit = {
  /** An empty one at the index; at the count it comes last. */
  add(state: EditorState, table: Node, { direction, index }: TableLine): void {
    edit(state, table, (rows) => {
      if (direction === 'row') return rows.toSpliced(index, 0, emptyRow(rows));
      // It is as wide as the one that makes room for it.
      const { width } = sharedLooks(
        'col',
        rows.map((cells) => cells[index] ?? null),
      );
      return rows.map((cells) =>
        cells.toSpliced(
          index,
          0,
          newCell({ ...sharedLooks('row', cells), ...(width !== undefined && { width }) }),
        ),
      );
    });
  },

  /** With the last one goes the table. */
  remove(state: EditorState, table: Node, { direction, index }: TableLine): void {
    edit(state, table, (rows) =>
      direction === 'row' ? rows.toSpliced(index, 1) : rows.map((cells) => cells.toSpliced(index, 1)),
    );
  },

  /** The copy stands right behind it. */
  duplicate(state: EditorState, table: Node, { direction, index }: TableLine): void {
    const copy = (cell: Node | null | undefined) => cell?.copyWith() ?? null;
    edit(state, table, (rows) =>
      direction === 'row'
        ? rows.toSpliced(index + 1, 0, rows[index]!.map(copy))
        : rows.map((cells) => cells.toSpliced(index + 1, 0, copy(cells[index]))),
    );
  },

  /** Its cells make room for new ones: nothing of what stood there is left in the document. */
  clearContent(state: EditorState, table: Node, line: TableLine): void {
    edit(state, table, (rows) => {
      const cleared = new Set(cellsIn(rows, line));
      return rows.map((cells) =>
        cells.map((cell) => (cell && cleared.has(cell) ? newCell(cell.attributes) : cell)),
      );
    });
  },

  /** An empty text is no colour. */
  setBackgroundColor(state: EditorState, table: Node, line: TableLine, color: string): void {
    const looks = { [colorKeys[line.direction]]: color };
    edit(state, table, undefined, (place) => (place[line.direction] === line.index ? looks : {}));
  },

  /** One for each column. */
  setColumnWidths(state: EditorState, table: Node, widths: readonly number[]): void {
    edit(state, table, undefined, ({ col }) => (col in widths ? { width: widths[col] } : {}));
  },

  /** Adds the cells that the stored table lacks, and puts the caret into one. */
  writeIn(state: EditorState, table: Node, { column, row }: CellPlace): void {
    edit(state, table);
    const cell = gridOf(table).rows[row]?.[column];
    if (cell) void state.updateSelectionWithReason(caretAt([...cell.path, 0]), { reason: 'uiEvent' });
  },
};

export const colorKeys = { row: 'rowBackgroundColor', col: 'colBackgroundColor' } as const;

const emptyRow = (rows: CellRows): null[] => rows[0]!.map(() => null);

export const cellsIn = (rows: CellRows, { direction, index }: TableLine): Node[] =>
  (direction === 'row' ? (rows[index] ?? []) : rows.map((cells) => cells[index] ?? null)).filter(
    (cell) => cell !== null,
  );

type Looks = (place: { readonly [direction in TableDirection]: number }) => Attributes;

/** Puts the cells into new rows and columns, and gives them new looks. */
function edit(
  state: EditorState,
  table: Node,
  arrange: (rows: CellRows) => CellRows = (rows) => rows,
  looks: Looks = () => ({}),
): void {
  const { rows, isSound } = gridOf(table);
  if (!isSound || !isInDocument(state, table)) return;
  const arranged = arrange(rows);
  const transaction = createTransaction(state);
  if (arranged[0]?.length) {
    arrangeCells(transaction, table, arranged, looks);
    keepCaret(state, transaction, table, arranged);
  } else {
    deleteTextlessBlock(transaction, table);
  }
  if (transaction.operations.length === 0) return;
  // However fast they follow each other, each is taken back alone.
  state.undoManager.seal();
  state.apply(transaction);
  state.undoManager.seal();
}

/** Fills cells with the contents of others. The looks of the table's own cells stay. */
export function putCells(transaction: Transaction, table: Node, place: CellPlace, cells: CellRows): void {
  const { rows } = gridOf(table);
  const height = Math.max(rows.length, place.row + cells.length);
  const width = Math.max(rows[0]!.length, place.column + cells[0]!.length);
  const grown = Array.from({ length: height }, (_, row) =>
    Array.from({ length: width }, (_, column) => rows[row]?.[column] ?? null),
  );
  let last: { readonly path: Path; readonly text: Node } | undefined;
  const filled = grown.map((own) => [...own]);
  cellsToStore(grown).forEach(({ cell, col, row }, index) => {
    const from = cells[row - place.row]?.[col - place.column];
    const children = from?.children.map((child) => child.copyWith()) ?? [];
    const text = children.at(-1);
    if (!text) return;
    filled[row]![col] = cell.copyWith({ children });
    last = { path: [...table.path, index, children.length - 1], text };
  });
  arrangeCells(transaction, table, filled);
  if (last) transaction.afterSelection = caretAt(last.path, last.text.delta?.length);
}

function arrangeCells(
  transaction: Transaction,
  table: Node,
  rows: CellRows,
  looks: Looks = () => ({}),
): void {
  const cells = cellsToStore(rows).map(({ cell, col, row }) => ({
    cell,
    attributes: { colPosition: col, rowPosition: row, ...looks({ col, row }) },
  }));
  const left = cells.filter(({ cell }) => cell.parent).map(({ cell }) => cell);
  const stays = new Set(left);
  // Cells that other programs have stored in another order are all put there anew.
  const isInOrder = table.children
    .filter((cell) => stays.has(cell))
    .every((cell, index) => cell === left[index]);
  if (!isInOrder) stays.clear();

  for (const { cell, attributes } of cells) {
    if (stays.has(cell)) updateWhereNew(transaction, cell, attributes);
  }
  for (const [first, count] of stretches(table.children, (cell) => !stays.has(cell))) {
    transaction.deleteNodesAtPath([...table.path, first], count);
  }
  for (const [first, count] of stretches(cells, ({ cell }) => !stays.has(cell))) {
    const before = cells[first - 1]?.cell;
    const added = cells
      .slice(first, first + count)
      .map(({ cell, attributes }) => cell.copyWith({ attributes: { ...cell.attributes, ...attributes } }));
    transaction.insertNodes(before ? pathNext(before.path) : [...table.path, 0], added);
  }
  updateWhereNew(transaction, table, { colsLen: rows[0]!.length, rowsLen: rows.length });
}

function updateWhereNew(transaction: Transaction, node: Node, attributes: Attributes): void {
  const isNew = Object.entries(attributes).some(([key, value]) => node.attributes[key] !== value);
  if (isNew) transaction.updateNode(node, attributes);
}

/** Where neighbours pass the test: the first one's index, and how many there are. */
function* stretches<Item>(
  items: readonly Item[],
  passes: (item: Item) => boolean,
): Generator<[number, number]> {
  for (let from = 0, to = 0; from < items.length; from = to + 1) {
    for (to = from; to < items.length && passes(items[to]!); to++);
    if (to > from) yield [from, to - from];
  }
}

/** Out of what goes, the caret moves to the start of the cell that then stands there, or nearest to it. */
function keepCaret(state: EditorState, transaction: Transaction, table: Node, rows: CellRows): void {
  transaction.keepSelection();
  const { selection } = state;
  const gone = [selection?.end, selection?.start].find(
    (place) =>
      place &&
      !transaction.operations.reduce<Path | null>((path, one) => path && mapPath(path, one), place.path),
  );
  // It may stand in a table within the cell.
  const cell = gone && table.children[gone.path[table.path.length]!];
  if (!cell) return;
  const before = gridOf(table).rows;
  const row = before.findIndex((cells) => cells.includes(cell));
  const column = Math.min(before[row]!.indexOf(cell), rows[0]!.length - 1);
  const index = column * rows.length + Math.min(row, rows.length - 1);
  const next = rows[Math.min(row, rows.length - 1)]?.[column];
  const text = next && firstSelectable(state, next);
  const within = text ? text.path.slice(next.path.length) : [0];
  transaction.afterSelection = caretAt([...table.path, index, ...within]);
}
