import type { CellPlace } from '~/editor/core/block_type.ts';
import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import { pathNext } from '~/editor/core/path.ts';
import { placeOf } from '~/editor/core/selected_nodes.ts';
import { mostCells } from '~/editor/formats/table_cells.ts';
import { isMultiline } from '../blocks/block_rules.ts';

/**
 * Cells that are pasted into a table take the place of others there: from the caret's cell on, or from the corner of those
 * that are selected. The table grows with them. What was copied below them, such as their footnotes, comes below the table.
 * False for whatever else is pasted, and wherever else.
 */
export function fillCells(
  state: EditorState,
  copy: Node | null | undefined,
  below: readonly Node[],
): boolean {
  const cells = (copy && state.blockTypes.named(copy.type)?.grid?.rowsOf(copy)) ?? [];
  const [height, width] = [cells.length, cells[0]?.length ?? 0];
  const target = height * width > 1 ? selectedCells(state) : null;
  if (!target) return false;
  const { table, place } = target;
  const { rowsOf, putCells } = state.blockTypes.named(table.type)!.grid!;
  const rows = rowsOf(table);
  const size = Math.max(rows.length, place.row + height) * Math.max(rows[0]!.length, place.column + width);
  if (size > Math.max(mostCells, table.children.length)) return false;
  const transaction = createTransaction(state);
  transaction.insertNodes(pathNext(table.path), below);
  putCells(transaction, table, place, cells);
  state.apply(transaction);
  return true;
}

/** The table in which all that is selected stands, and the corner where that begins. Code in a cell takes no cells. */
function selectedCells(state: EditorState): { table: Node; place: CellPlace } | null {
  const { selection, blockTypes } = state;
  const ends = selection ? [selection.start, selection.end] : [];
  const nodes = ends.flatMap(({ path }) => state.getNodeAtPath(path) ?? []);
  const [one, other] = nodes.map((node) => (isMultiline(state, node) ? null : blockTypes.cellOf(node)));
  const table = one?.parent;
  if (!table || other?.parent !== table || !blockTypes.of(table)) return null;
  const [first, last] = [placeOf(blockTypes, one), placeOf(blockTypes, other)];
  return {
    table,
    place: { row: Math.min(first.row, last.row), column: Math.min(first.column, last.column) },
  };
}
