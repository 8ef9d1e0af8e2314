import { type CoreResult, send } from '~/bridge/dispatch.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import type { DatabaseController } from '../../core/database_controller.ts';
import { hasRow } from '../row/has_row.ts';
import { mayDelete } from '../row/may_delete.ts';
import type { NewRow, RowMove, Step } from './step.ts';

/**
 * Which of its new rows an undo may delete. Somebody may have written notes in them since, and forgotten that. A single
 * row with such notes is only deleted after a question, as always; among several, such rows stay.
 */
export async function rowsThatMayGo(
  database: DatabaseController,
  { cells, came }: Step,
): Promise<readonly NewRow[]> {
  const { viewId } = database;
  const rows = [...came.values()];
  const isOne = cells.size === 0 && rows.length === 1;
  const mayGo = await Promise.all(
    rows.map(async ({ rowId, hasNotes }) => {
      if (hasNotes) return true;
      const meta = await send('GetRowMeta', { viewId, rowId });
      const isUntouched = meta.kind === 'failure' || meta.value.isDocumentEmpty;
      return isUntouched || (isOne && (await mayDelete(database, rowId, true)));
    }),
  );
  return rows.filter((_, index) => mayGo[index]);
}

/** Each of these notes in `back` what it did. False when the core can't do it all, after the person was told. */
export async function deleteRows(
  database: DatabaseController,
  rows: readonly NewRow[],
  back: Step,
): Promise<boolean> {
  const { viewId } = database;
  const sent = rows.map(async ({ rowId }) => {
    const deleted = await send('DeleteRow', { viewId, rowId });
    if (deleted.kind === 'success') back.went.push(rowId);
    return deleted;
  });
  const failed = (await Promise.all(sent)).filter((result) => !isMissing(result));
  return (await tellFirst(failed)) === 0;
}

export async function restoreRows(
  database: DatabaseController,
  rowIds: readonly string[],
  back: Step,
): Promise<boolean> {
  const { viewId } = database;
  // The last one went when the others were gone.
  const sent = rowIds.toReversed().map(async (rowId) => {
    const restored = await send('RestoreRow', { viewId, rowId });
    if (restored.kind === 'success') {
      back.came.set(rowId, { rowId, hasNotes: !restored.value.isDocumentEmpty });
    }
    return restored;
  });
  const results = await Promise.all(sent);
  await tellFirst(results);
  const last = [...back.came.keys()].at(-1);
  if (last) await hasRow(database, last);
  // A row that the core no longer keeps is no failure: it can never come back.
  return results.every((result) => result.kind === 'success' || isMissing(result));
}

export async function moveRow(database: DatabaseController, move: RowMove, back: Step): Promise<boolean> {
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

const isMissing = (result: CoreResult<unknown>): boolean =>
  result.kind === 'failure' && result.failure.code === ErrorCode.RecordNotFound;

/** Answers with the number of failures. People hear of the first. */
export async function tellFirst(results: readonly CoreResult<unknown>[]): Promise<number> {
  const failures = results.filter(({ kind }) => kind === 'failure');
  if (failures[0]) await runCommand(Promise.resolve(failures[0]));
  return failures.length;
}
