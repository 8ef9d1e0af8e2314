import { type CoreResult, send } from '~/bridge/dispatch.ts';
import { mayWorkLater } from '~/bridge/unsaved/take_up_text.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { giveBack, type KeptContent } from '../../cells/cell_contents.ts';
import type { CellData } from '../../core/cells/cell_data.ts';
import { Turns } from '../../core/cells/cell_turns.ts';
import type { DatabaseController } from '../../core/database_controller.ts';
import { fieldTypeDisplayName } from '../fields/field_types.ts';
import { hasRow } from '../row/has_row.ts';
import { mayDelete } from '../row/may_delete.ts';
import { findCell, type KeptCell, keepCell } from './kept_cells.ts';
import { keyOf, type NewRow, type RowMove, Step } from './step.ts';

/** What has become of a step. */
export type Turned =
  /** `back` leads here again. It is empty when there was nothing to turn back any more. */
  | { readonly type: 'done'; readonly back: Step; readonly areRowsLeft: boolean }
  /** Nothing has changed, and people were told why. */
  | { readonly type: 'stays' };

/** Gives back what was there before a step, all of it or nothing. */
export async function turnBack(database: DatabaseController, step: Step): Promise<Turned> {
  const going = await rowsThatMayGo(database, step);
  const back = new Step();
  if (await turn(database, step, going, back)) {
    return { type: 'done', back, areRowsLeft: going.length < step.came.length };
  }
  await turn(database, back, back.came, new Step());
  return { type: 'stays' };
}

/** What is done of it is noted in `back`. Answers false where it can't be done as a whole, once people were told. */
async function turn(
  database: DatabaseController,
  step: Step,
  going: readonly NewRow[],
  back: Step,
): Promise<boolean> {
  const cells = await readCells(database, [...step.cells.values()]);
  if (!cells) return false;
  const give = async (cell: ChangedCell) => {
    const given = await giveContent(database, cell);
    if (given === 'given') back.cells.set(keyOf(cell.kept.at), cell.present);
    return given !== 'refused';
  };
  // A column of another type may not take them.
  for (const cell of cells.filter(hasOtherType)) if (!(await give(cell))) return false;
  const others = await Promise.all(cells.filter((cell) => !hasOtherType(cell)).map(give));
  return (
    others.every(Boolean) &&
    (await restoreRows(database, step.went, back)) &&
    (await deleteRows(database, going, back)) &&
    (!step.moved || (await moveRow(database, step.moved, back)))
  );
}

interface ChangedCell {
  readonly kept: KeptCell;
  readonly present: KeptCell;
  readonly before: KeptContent;
  readonly now: CellData;
}

const hasOtherType = ({ before, now }: ChangedCell) => before.fieldType !== now.fieldType;

/** Those that are still there. Undefined when the core can't tell. */
async function readCells(
  database: DatabaseController,
  cells: readonly KeptCell[],
): Promise<ChangedCell[] | undefined> {
  const read = await Promise.all(
    cells.map(async (kept) => {
      const present = keepCell(database, kept.at);
      return { kept, present, before: await kept.held, now: await present.held };
    }),
  );
  const unreadable = read.find(({ now }) => now.kind === 'failure');
  if (unreadable) {
    await runCommand(Promise.resolve(unreadable.now));
    return undefined;
  }
  return read.flatMap(({ kept, present, before, now }) =>
    before.kind === 'success' && before.value && now.kind === 'success' && now.value
      ? { kept, present, before: before.value.content, now: now.value.data }
      : [],
  );
}

async function giveContent(
  database: DatabaseController,
  { kept, before, now }: ChangedCell,
): Promise<'given' | 'same' | 'refused'> {
  const cell = findCell(database, kept.at);
  const sent = cell && giveBack(cell, before, now, new Turns());
  if (!sent) return 'same';
  const result = await sent;
  if (result.kind === 'success') return 'given';
  const isUnfit = before.fieldType !== now.fieldType && !mayWorkLater(result.failure.code);
  if (isUnfit) {
    const { name } = cell.field.field;
    showMessage(t('grid.undo.needsType', { name, type: fieldTypeDisplayName(before.fieldType) }), {
      lines: 4,
    });
  } else await runCommand(Promise.resolve(result));
  return 'refused';
}

/** The last one went when the others were gone. */
async function restoreRows(database: DatabaseController, rowIds: readonly string[], back: Step) {
  const { viewId } = database;
  const sent = rowIds.toReversed().map(async (rowId) => {
    const restored = await send('RestoreRow', { viewId, rowId });
    if (restored.kind === 'success') back.came.push({ rowId, hasNotes: !restored.value.isDocumentEmpty });
    return restored;
  });
  const failures = await toldOnce(sent);
  const last = back.came.at(-1);
  if (last) await hasRow(database, last.rowId);
  // What isn't kept any more never comes back.
  return failures.every(({ code }) => code === ErrorCode.RecordNotFound);
}

async function deleteRows(database: DatabaseController, rows: readonly NewRow[], back: Step) {
  const { viewId } = database;
  const sent = rows.map(async ({ rowId }) => {
    const deleted = await send('DeleteRow', { viewId, rowId });
    if (deleted.kind === 'success') back.went.push(rowId);
    return deleted;
  });
  return (await toldOnce(sent)).length === 0;
}

async function moveRow(database: DatabaseController, move: RowMove, back: Step): Promise<boolean> {
  const wayBack = wayBackOf(database, move);
  // One of the rows is gone.
  if (!wayBack) return true;
  const isMoved = (await database.moveRow(move.rowId, move.toRowId)).kind === 'success';
  if (isMoved) back.moved = wayBack;
  return isMoved;
}

/** What puts a row back after this move. */
export function wayBackOf({ state }: DatabaseController, { rowId, toRowId }: RowMove): RowMove | undefined {
  const indexOf = (id: string) => state.rows.findIndex((row) => row.rowId === id);
  const [from, to] = [indexOf(rowId), indexOf(toRowId)];
  const neighbour = from < 0 || to < 0 ? undefined : state.rows[from + Math.sign(to - from)];
  return neighbour && from !== to ? { rowId, toRowId: neighbour.rowId } : undefined;
}

/**
 * Who undoes a row that came may have forgotten what they have written in its notes since. Of a single one they are asked,
 * as of any row that they delete; among several such rows stay.
 */
async function rowsThatMayGo(
  database: DatabaseController,
  { cells, came }: Step,
): Promise<readonly NewRow[]> {
  const { viewId } = database;
  const isOne = cells.size === 0 && came.length === 1;
  const mayGo = await Promise.all(
    came.map(async ({ rowId, hasNotes }) => {
      if (hasNotes) return true;
      const meta = await send('GetRowMeta', { viewId, rowId });
      const isUntouched = meta.kind === 'failure' || meta.value.isDocumentEmpty;
      return isUntouched || (isOne && (await mayDelete(database, rowId, true)));
    }),
  );
  return came.filter((_, index) => mayGo[index]);
}

/** Answers with the failures. Where there are several, people hear of the first. */
export async function toldOnce(sent: readonly Promise<CoreResult<unknown>>[]) {
  const failed = (await Promise.all(sent)).flatMap((result) => (result.kind === 'failure' ? result : []));
  if (failed[0]) await runCommand(Promise.resolve(failed[0]));
  return failed.map(({ failure }) => failure);
}
