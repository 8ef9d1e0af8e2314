import { createTransaction, type EditorState } from '~/editor/core/editor_state.ts';
import { caretAt } from '~/editor/core/selection.ts';
import { normalized } from '~/editor/core/selection_order.ts';
import type { CopiedBlocks } from '~/editor/formats/copied_blocks.ts';
import { cellOf } from '../blocks/block_rules.ts';

/**
 * Cells that come back into their own table take the place of others there, from the caret's cell on. False for whatever
 * else is pasted, and where there are too few cells. The `target` is the document in `state`, or a copy of it.
 */
export function fillCells(
  state: EditorState,
  target: EditorState,
  { blocks: [copy], cellsOf }: CopiedBlocks,
): boolean {
  const node = target.selection && target.getNodeAtPath(normalized(target, target.selection).start.path);
  const cell = node && cellOf(target, node);
  const table = cell?.parent;
  if (!copy || !table || !cellsOf || state.getNodeAtPath(table.path)?.id !== cellsOf) return false;
  const { rowsOf } = target.blockTypes.named(table.type)!.grid!;
  const rows = rowsOf(table);
  const top = rows.findIndex((cells) => cells.includes(cell));
  const left = rows[top]?.indexOf(cell) ?? -1;
  const pairs = rowsOf(copy).flatMap((cells, row) =>
    cells.map((from, column) => ({ from, to: rows[top + row]?.[left + column] })),
  );
  if (!pairs.every(({ from, to }) => from && to)) return false;

  const transaction = createTransaction(target);
  for (const { from, to } of pairs) {
    const path = [...to!.path, 0];
    // No cell moves, and there may be thousands.
    transaction.add({ op: 'delete', path, nodes: to!.children }, false);
    transaction.add({ op: 'insert', path, nodes: from!.children.map((child) => child.copyWith()) }, false);
  }
  const { from, to } = pairs.at(-1)!;
  const last = from!.children.at(-1)!;
  transaction.afterSelection = caretAt([...to!.path, last.index], last.delta?.length ?? 0);
  target.apply(transaction);
  return true;
}
