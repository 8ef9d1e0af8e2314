import type { DatabaseController } from '../../core/database_controller.ts';
import { giveContent, hasOtherType, readCells } from './changed_cells.ts';
import { deleteRows, moveRow, restoreRows, rowsThatMayGo } from './changed_rows.ts';
import type { KeptCell } from './kept_cells.ts';
import { keyOf, type NewRow, Step } from './step.ts';

/** What has become of a step. */
export type Turned =
  /**
   * `back` leads here again. It is empty when there was nothing to turn back any more. Where it is incomplete, people were
   * told of a row that doesn't come back, or have kept one.
   */
  | { readonly type: 'done'; readonly back: Step; readonly isIncomplete: boolean }
  /** Nothing has changed, and people were told why. */
  | { readonly type: 'stays' };

/** Gives back what was there before a step, all of it or nothing. */
export async function turnBack(database: DatabaseController, step: Step): Promise<Turned> {
  const going = await rowsThatMayGo(database, step);
  const back = new Step();
  if (await turn(database, step, going, back)) {
    keepOrder(back.cells, step.cells);
    const isIncomplete = going.length < step.came.size || back.came.size < step.went.length;
    return { type: 'done', back, isIncomplete };
  }
  await turn(database, back, [...back.came.values()], new Step());
  return { type: 'stays' };
}

/** Puts the cells into the step's order, whichever the core has answered first: the screen shows the first one. */
function keepOrder(cells: Map<string, KeptCell>, order: ReadonlyMap<string, KeptCell>): void {
  for (const key of order.keys()) {
    const cell = cells.get(key);
    cells.delete(key);
    if (cell) cells.set(key, cell);
  }
}

/** Notes in `back` what is done. Answers false when something can't be, once people were told. */
async function turn(
  database: DatabaseController,
  { cells, went, moved }: Step,
  going: readonly NewRow[],
  back: Step,
): Promise<boolean> {
  const changed = await readCells(database, [...cells.values()]);
  if (!changed) return false;
  const give = async (cell: (typeof changed)[number]) => {
    const given = await giveContent(database, cell);
    const hasWords = cell.kept.refused !== cell.present.refused;
    if (given === 'given' || hasWords) back.cells.set(keyOf(cell.kept.at), cell.present);
    return given !== 'refused';
  };
  // A column that has another type by now may not take them.
  for (const cell of changed.filter(hasOtherType)) if (!(await give(cell))) return false;
  const others = changed.filter((cell) => !hasOtherType(cell));
  return (
    (await Promise.all(others.map(give))).every(Boolean) &&
    (await restoreRows(database, went, back)) &&
    (await deleteRows(database, going, back)) &&
    (!moved || (await moveRow(database, moved, back)))
  );
}
