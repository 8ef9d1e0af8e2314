import type { Attributes } from '~/editor/core/attributes.ts';
import type { CellRows } from '~/editor/core/block_type.ts';
import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import { paragraphNode } from '~/editor/core/node_builders.ts';
import { mapPath } from '~/editor/core/operation_mapping.ts';
import { type Path, pathNext } from '~/editor/core/path.ts';
import { caretAt, type Position } from '~/editor/core/selection.ts';
import type { Transaction } from '~/editor/core/transaction.ts';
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

  /** Nothing of what stood in its cells is left in the document. */
  clearContent(state: EditorState, table: Node, line: TableLine): void {
    edit(state, table, undefined, (transaction, rows) => {
      for (const cell of cellsIn(rows, line)) {
        transaction.deleteNodesAtPath([...cell.path, 0], cell.children.length);
        transaction.insertNode([...cell.path, 0], paragraphNode());
      }
    });
  },

  /** An empty text is no colour. */
  setBackgroundColor(state: EditorState, table: Node, line: TableLine, color: string): void {
    const changes = { [colorKeys[line.direction]]: color };
    edit(state, table, undefined, (transaction, rows) => {
      for (const cell of cellsIn(rows, line)) transaction.updateNode(cell, changes);
    });
  },

  /** One for each column. */
  setColumnWidths(state: EditorState, table: Node, widths: readonly number[]): void {
    edit(state, table, undefined, (transaction, rows) => {
      widths.forEach((width, index) => {
        for (const cell of cellsIn(rows, { direction: 'col', index }))
          transaction.updateNode(cell, { width });
      });
    });
  },

  /** Adds the cells that the stored table lacks, and puts the caret into one. */
  writeIn(state: EditorState, table: Node, { column, row }: { column: number; row: number }): void {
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

/** Puts the cells into new rows and columns, and changes the old ones in place. */
function edit(
  state: EditorState,
  table: Node,
  arrange: (rows: CellRows) => CellRows = (rows) => rows,
  change: (transaction: Transaction, rows: CellRows) => void = () => {},
): void {
  const { rows, isSound } = gridOf(table);
  if (!isSound || !isInDocument(state, table)) return;
  const arranged = arrange(rows);
  const transaction = createTransaction(state);
  if (!arranged[0]?.length) {
    deleteTextlessBlock(transaction, table);
  } else {
    arrangeCells(transaction, table, arranged);
    change(transaction, rows);
    keepCaret(state, transaction, rows, arranged);
  }
  if (transaction.operations.length === 0) return;
  // However fast they follow each other, each is taken back alone.
  state.undoManager.seal();
  state.apply(transaction);
  state.undoManager.seal();
}

function arrangeCells(transaction: Transaction, table: Node, rows: CellRows): void {
  const cells = cellsToStore(rows);
  const stays = new Set(cells.map(({ cell }) => cell));
  for (const { cell, place } of cells) if (cell.parent) updateWhereNew(transaction, cell, place);
  for (const [first, count] of stretches(table.children, (cell) => !stays.has(cell))) {
    transaction.deleteNodesAtPath([...table.path, first], count);
  }
  let behind: Node | null = null;
  for (const [first, count] of stretches(cells, ({ cell }) => !cell.parent)) {
    behind = cells[first - 1]?.cell ?? null;
    const added = cells
      .slice(first, first + count)
      .map(({ cell, place }) => cell.copyWith({ attributes: { ...cell.attributes, ...place } }));
    transaction.insertNodes(behind ? pathNext(behind.path) : [...table.path, 0], added);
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
function keepCaret(state: EditorState, transaction: Transaction, rows: CellRows, arranged: CellRows): void {
  transaction.keepSelection();
  const { selection } = state;
  const isGone = ({ path }: Position) =>
    transaction.operations.reduce<Path | null>((at, operation) => at && mapPath(at, operation), path) ===
    null;
  if (!selection || !(isGone(selection.start) || isGone(selection.end))) return;
  const node = state.getNodeAtPath(selection.end.path)!;
  const cell = state.blockTypes.cellOf(node);
  const row = rows.findIndex((cells) => cells.includes(cell));
  const nearest = arranged[Math.min(row, arranged.length - 1)]?.filter((other) => other?.parent);
  const target = nearest?.[Math.min(rows[row]!.indexOf(cell), nearest.length - 1)];
  if (!target) return;
  transaction.keepSelection(caretAt(target.path));
  transaction.afterSelection = caretAt([...transaction.afterSelection!.end.path, 0]);
}
