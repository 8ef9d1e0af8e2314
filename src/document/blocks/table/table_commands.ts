/*
 * Moves the caret between the cells of a table by key, and adds a row or a paragraph where the
 * table ends. Each press starts with caretInCell, which finds the caret's cell, column and row in
 * the grid that gridOf reads. The arrow and tab handlers reckon a target place from these and pass
 * it to enterCell, which selects text there or has TableEdit fill in a missing cell. A handler
 * that returns 'ignored' leaves the key to what it does in any text, while 'handled' ends it here.
 */
import { select } from '~/editor/commands/caret_steps.ts';
import { caretColumn, moveInColumn } from '~/editor/commands/vertical_caret_commands.ts';
import { type Caret, caretIn } from '~/editor/core/caret.ts';
import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import type { KeyCommand, KeyEventResult } from '~/editor/core/key_command.ts';
import type { Node } from '~/editor/core/node.ts';
import { paragraphNode } from '~/editor/core/node_builders.ts';
import { lastWithin } from '~/editor/core/node_iterator.ts';
import { pathIsAncestor, pathNext } from '~/editor/core/path.ts';
import { caretAt, collapsedAt } from '~/editor/core/selection.ts';
import { firstSelectable, isFoldedAway } from '~/editor/services/blocks/block_rules.ts';
import { EditorServiceKeys } from '~/editor/services/editor_service_keys.ts';
import { TableEdit } from './table_edit.ts';
import { gridOf } from './table_grid.ts';

/** Keys in a table. No text ever leaves its cell. */

/** The caret in a cell. */
type InCell = Caret & {
  readonly state: EditorState;
  readonly cell: Node;
  readonly table: Node;
  readonly column: number;
  readonly row: number;
};

/**
 * Null where the selection gives no caret or the caret stands outside a cell. In a table that
 * isn't sound gridOf gives each cell a row of its own, so the column is 0 and the row is the
 * cell's index among the children.
 */
function caretInCell(state: EditorState): InCell | null {
  const caret = caretIn(state);
  const cell = caret && state.blockTypes.cellOf(caret.node);
  if (!cell) return null;
  const table = cell.parent!;
  const { rows } = gridOf(table);
  const row = rows.findIndex((cells) => cells.includes(cell));
  return { ...caret, state, cell, table, column: rows[row]!.indexOf(cell), row };
}

type Handler = (caret: InCell) => KeyEventResult;

const inCell = (key: string, command: string, handler: Handler, description = key): KeyCommand => ({
  key,
  command,
  description,
  handler: (state) => {
    // Looked up anew at each press, since an edit in between may have moved the cell to another
    // row or column.
    const caret = caretInCell(state);
    return caret ? handler(caret) : 'ignored';
  },
});

/** Puts the caret into another cell, coming from before or behind it. Beyond the table the key does what it does in any text. */
function enterCell(
  { state, table }: InCell,
  column: number,
  row: number,
  isBack = false,
  placeIn: (text: Node) => void = (text) => select(state, caretAt(text.path)),
): KeyEventResult {
  // Row -1 and the row behind the last are both undefined here, which is how callers learn that
  // the table has ended.
  const cells = gridOf(table).rows[row];
  if (!cells) return 'ignored';
  const cell = cells[column];
  const text = cell && (isBack ? lastInSight(state, cell) : firstSelectable(state, cell));
  if (text) placeIn(text);
  else TableEdit.writeIn(state, table, { column, row });
  // A missing cell is null in the grid. Then writeIn stores it first and sets the caret itself, so
  // placeIn isn't called.
  return 'handled';
}

function lastInSight(state: EditorState, cell: Node): Node {
  // The deepest last block may lie in something folded, so this climbs to the nearest ancestor
  // that is shown.
  let last = lastWithin(cell);
  while (isFoldedAway(state, last)) last = last.parent!;
  return last;
}

/** Beyond the end of a row the next one goes on. */
function enterNext(caret: InCell, step: 1 | -1, atEnd = false): KeyEventResult {
  const width = gridOf(caret.table).rows[0]!.length;
  // Cells are numbered row by row. With three columns, a step back from row 1, column 0 gives
  // place 2, which is row 0, column 2. A step back from the first cell gives -1: adding the width
  // keeps the remainder positive, and the row becomes -1, where enterCell ignores the key.
  const place = caret.row * width + caret.column + step;
  return enterCell(caret, (place + width) % width, Math.floor(place / width), atEnd, (text) =>
    select(caret.state, caretAt(text.path, atEnd ? text.delta?.length : 0)),
  );
}

/** Goes on in the text, or from its edge into the cell on that side. */
const toTheSide =
  (side: 'left' | 'right'): Handler =>
  (caret) => {
    const { state, node, offset, cell } = caret;
    const isRightToLeft = state.services.get(EditorServiceKeys.geometry)?.textDirection(node) === 'rtl';
    // Left goes back in text that runs left to right, and onwards in text that runs right to left.
    // Without geometry the text counts as left to right.
    const isBack = (side === 'left') !== isRightToLeft;
    const edge = isBack ? 0 : (node.delta?.length ?? 0);
    const isOutermost = node === (isBack ? cell.childAt(0) : lastWithin(cell));
    // Both must hold: at the edge of a block in the middle of the cell, the key still has text to
    // go to within the cell.
    return offset === edge && isOutermost ? enterNext(caret, isBack ? -1 : 1, isBack) : 'ignored';
  };

/** Goes on through the lines of the cell, and from its edge into the next one. */
const toLine =
  (direction: 'up' | 'down'): Handler =>
  (caret) => {
    const { state, node, offset, cell, column, row } = caret;
    const geometry = state.services.get(EditorServiceKeys.geometry);
    const x = caretColumn(state);
    const beside = geometry?.besideLine({ path: node.path, offset }, direction, x);
    const besideNode = beside && state.getNodeAtPath(beside.path);
    // The line above or below still belongs to this cell, so the key moves there as in any text.
    // Without geometry no such line is known, and the key leaves the cell at once.
    if (besideNode && pathIsAncestor(cell.path, besideNode.path)) return 'ignored';
    return enterCell(caret, column, direction === 'up' ? row - 1 : row + 1, direction === 'up', (text) => {
      const place =
        x === undefined ? null : geometry?.placeInLine(text, direction === 'up' ? 'last' : 'first', x);
      // Used where no place can be measured. The offset is cut to the text: from offset 7 into a
      // text of 3 letters it becomes 3.
      const sameOffset = caretAt(text.path, Math.min(offset, text.delta?.length ?? 0));
      moveInColumn(state, place ? collapsedAt(place) : sameOffset, x);
    });
  };

const enterCommand: KeyCommand = {
  key: "Don't add new line in table cell",
  command: 'enter',
  description: 'Table: add line break',
  handler: (state) => {
    const { selection } = state;
    const isInTable = (node: Node) => state.blockTypes.cellOf(node) !== null;
    // Asks about the whole selection, not just the caret, which is why this command isn't built
    // with inCell.
    if (!selection || !state.getNodesInSelection(selection).some(isInTable)) return 'ignored';
    const caret = caretInCell(state);
    // A selection that touches a cell but gives no caret in one takes the key without changing
    // anything.
    if (!caret) return 'handled';
    const { table, column, row } = caret;
    if (row + 1 < gridOf(table).rows.length) return enterCell(caret, column, row + 1);
    const transaction = createTransaction(state);
    // Below the last row, writing goes on behind the table: for a table at [2] the new paragraph
    // stands at [3].
    const path = pathNext(table.path);
    transaction.insertNode(path, paragraphNode());
    transaction.afterSelection = caretAt(path);
    state.apply(transaction);
    return 'handled';
  },
};

export const tableCommands: readonly KeyCommand[] = [
  enterCommand,
  inCell('Move to left cell if its at start of current cell', 'arrow left', toTheSide('left')),
  inCell('Move to right cell if its at the end of current cell', 'arrow right', toTheSide('right')),
  inCell('Move to up cell at same offset', 'arrow up', toLine('up')),
  inCell('Move to down cell at same offset', 'arrow down', toLine('down')),
  inCell('Navigate around the cells at same offset', 'tab', (caret) => {
    const { state, table, column, row } = caret;
    const { rows } = gridOf(table);
    // Whoever fills a table goes on with a new row.
    if (row === rows.length - 1 && column === rows[0]!.length - 1) {
      // The index equals the count of rows, so the new row comes last and the caret keeps its row
      // and column.
      TableEdit.add(state, table, { direction: 'row', index: rows.length });
    }
    // Reads the grid again, so it finds a row just added: in a table of two by two, place 1 * 2 +
    // 1 + 1 = 4 is column 0 of row 2.
    return enterNext(caret, 1);
  }),
  inCell('Navigate around the cells at same offset in reverse', 'shift+tab', (caret) => {
    // The result is dropped on purpose: in the first cell it is 'ignored', yet the key must not go
    // further.
    enterNext(caret, -1);
    return 'handled';
  }),
  inCell('Stop at the beginning of the cell', 'backspace', ({ state, node, offset, cell }) => {
    // A block of such a type first loses its type, so the key is left to whatever does that. Any
    // other first block stops it here, or its text would be joined to what stands before the cell.
    const becomesParagraph = state.blockTypes.named(node.type)?.backspaceMakesParagraph;
    const isAtStart = node.delta && offset === 0 && node === cell.childAt(0);
    return isAtStart && !becomesParagraph ? 'handled' : 'ignored';
  }),
];
