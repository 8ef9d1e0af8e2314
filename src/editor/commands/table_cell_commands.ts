/*
 * Makes keys treat a table as a grid: arrows and tab go from cell to cell, enter goes down a row
 * or out of the table, and backspace stops at the start of a cell. A handler starts from the
 * caret's block, cell and table, looks up the neighbour by the column and row in its attributes,
 * and selects a place in its text. Where the caret is in no cell, the key is ignored, so that
 * later commands can take it.
 */
import { attributeOf } from '~/editor/core/attributes.ts';
import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import { paragraphNode } from '~/editor/core/node_builders.ts';
import { pathNext } from '~/editor/core/path.ts';
import { caretAt, isCollapsed } from '~/editor/core/selection.ts';
import { cellOf } from '../services/blocks/block_rules.ts';
import { CommandShortcutEvent, type KeyEventResult } from '../services/keyboard/command_shortcut_event.ts';
import { select } from './caret_steps.ts';

/**
 * Keys in a table. They stand before the general ones of the same names, so that no text ever leaves its
 * cell, or goes into a second block that the cell wouldn't show.
 */

/** The caret in a cell. */
type InCell = { readonly block: Node; readonly offset: number; readonly cell: Node; readonly table: Node };

/**
 * A selection that is not collapsed gives null, and so does a block that doesn't stand directly
 * beneath a cell.
 */
function caretInCell(state: EditorState): InCell | null {
  const { selection } = state;
  const block = selection && isCollapsed(selection) ? state.getNodeAtPath(selection.start.path) : null;
  const cell = block?.parent;
  const table = cell?.type === 'table/cell' ? cell.parent : null;
  return block && cell && table ? { block, offset: selection!.start.offset, cell, table } : null;
}

/**
 * A node without the attribute counts as standing in column or row 0.
 */
const numberOf = (node: Node, key: string): number => Number(attributeOf(node.attributes, key) ?? 0);

export const tableCellAt = (table: Node, column: number, row: number): Node | null =>
  table.children.find(
    (cell) => numberOf(cell, 'colPosition') === column && numberOf(cell, 'rowPosition') === row,
  ) ?? null;

/**
 * The text of the cell some columns and rows away; beyond the end of a row the next one goes on. Null
 * outside of the table, and for a cell without text.
 */
function textOfNeighbour({ cell, table }: InCell, columns: number, rows: number): Node | null {
  // Taken from the last child, so that one has to stand in the last column.
  const width = numberOf(table.children.at(-1)!, 'colPosition') + 1;
  const column = numberOf(cell, 'colPosition') + columns;
  // The floor carries a step over into another row. With 3 columns, one step right of column 2 in
  // row 0 gives column 3, hence row 1; one step left of column 0 in row 1 gives column -1, hence
  // row 0.
  const row = numberOf(cell, 'rowPosition') + rows + Math.floor(column / width);
  // The added width keeps the remainder from being negative: with 3 columns, -1 becomes 2. Before
  // the first row and behind the last no cell matches, and the result is null.
  const text = tableCellAt(table, (column + width) % width, row)?.childAt(0);
  return text?.delta ? text : null;
}

type Handler = (caret: InCell, state: EditorState) => KeyEventResult;

const inCell = (key: string, command: string, handler: Handler, description = key) =>
  new CommandShortcutEvent({
    key,
    command,
    description,
    handler: (state) => {
      const caret = caretInCell(state);
      return caret ? handler(caret, state) : 'ignored';
    },
  });

/** Puts the caret into another cell. Without one it stays, and the key goes no further. */
function enterCell(state: EditorState, text: Node | null, offset = 0): KeyEventResult {
  // An offset beyond the text is cut to its length, so infinity means the end.
  if (text) select(state, caretAt(text.path, Math.min(offset, text.delta!.length)));
  return 'handled';
}

const enterCommand = new CommandShortcutEvent({
  key: "Don't add new line in table cell",
  command: 'enter',
  description: 'Table: add line break',
  handler: (state) => {
    const { selection } = state;
    if (!selection || !state.getNodesInSelection(selection).some(cellOf)) return 'ignored';
    const caret = caretInCell(state);
    if (!caret) return 'handled';
    const { cell, table } = caret;
    if (tableCellAt(table, numberOf(cell, 'colPosition'), numberOf(cell, 'rowPosition') + 1)) {
      return enterCell(state, textOfNeighbour(caret, 0, 1));
    }
    // No cell stands below, so the key leads out: with the table at [2], a new paragraph is put at
    // [3] and takes the caret.
    const transaction = createTransaction(state);
    const path = pathNext(table.path);
    transaction.insertNode(path, paragraphNode());
    transaction.afterSelection = caretAt(path);
    state.apply(transaction);
    return 'handled';
  },
});

/**
 * Left and right are ignored within a text, which leaves them to the general commands, and change
 * cells at its ends. Up and down do so from any offset, cut to the length of the other text. Tab
 * lands at the start of the text in both directions.
 */
export const tableCellCommands = [
  enterCommand,
  inCell('Move to left cell if its at start of current cell', 'arrow left', (caret, state) =>
    caret.offset > 0 ? 'ignored' : enterCell(state, textOfNeighbour(caret, -1, 0), Number.POSITIVE_INFINITY),
  ),
  inCell('Move to right cell if its at the end of current cell', 'arrow right', (caret, state) =>
    caret.offset < (caret.block.delta?.length ?? 0)
      ? 'ignored'
      : enterCell(state, textOfNeighbour(caret, 1, 0)),
  ),
  inCell('Move to up cell at same offset', 'arrow up', (caret, state) =>
    enterCell(state, textOfNeighbour(caret, 0, -1), caret.offset),
  ),
  inCell('Move to down cell at same offset', 'arrow down', (caret, state) =>
    enterCell(state, textOfNeighbour(caret, 0, 1), caret.offset),
  ),
  inCell('Navigate around the cells at same offset', 'tab', (caret, state) =>
    enterCell(state, textOfNeighbour(caret, 1, 0)),
  ),
  inCell('Navigate around the cells at same offset in reverse', 'shift+tab', (caret, state) =>
    enterCell(state, textOfNeighbour(caret, -1, 0)),
  ),
  inCell('Stop at the beginning of the cell', 'backspace', ({ block, offset }) =>
    block.delta && offset === 0 ? 'handled' : 'ignored',
  ),
];
