import { makeSuccess } from '~/base/result.ts';
import { type CoreResult, sendAndRead } from '~/bridge/dispatch.ts';
import { keepRefused, keptWords } from '~/ui_kit/draft_text_field/draft.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { type KeptContent, keepContent } from '../../cells/cell_contents.ts';
import type { StoredCell } from '../../cells/cell_kind.ts';
import { comparableText } from '../../cells/comparable_text.ts';
import { textPlaceOf } from '../../cells/ids_of_cell.ts';
import type { CellData } from '../../core/cells/cell_data.ts';
import { type CellContext, readCell } from '../../core/cells/cell_mem_cache.ts';
import type { DatabaseController } from '../../core/database_controller.ts';

/** What a cell holds at some moment. Undefined for one that is gone. */
type Reading = { readonly data: CellData; readonly content: KeptContent } | undefined;

/** A cell with what it held when it was kept. */
export interface KeptCell {
  readonly at: CellContext;
  readonly held: Promise<CoreResult<Reading>>;
  /** Words that the core had refused, and that still stood there. */
  readonly refused: string | undefined;
}

/** Asks the core at once: what is sent to it from now on comes later. */
export const keepCell = (database: DatabaseController, at: CellContext, replaced?: string): KeptCell => ({
  at,
  held: readHeld(database, at),
  refused: replaced ?? refusedIn(findCell(database, at)),
});

function refusedIn(cell: StoredCell | undefined): string | undefined {
  const words = cell && keptWords(textPlaceOf(cell));
  return words?.isRefused ? words.left : undefined;
}

/**
 * Lets refused words stand in their cell again. That has got back what it held, but may still show what it held until now.
 * Answers whether there were any.
 */
export async function giveBackRefused(
  database: DatabaseController,
  { at, held, refused }: KeptCell,
  until: KeptCell | undefined,
): Promise<boolean> {
  const readings = await Promise.all([held, until?.held]);
  const cell = findCell(database, at);
  if (refused === undefined || !cell) return false;
  const stored = readings.flatMap((read) =>
    read?.kind === 'success' && read.value ? comparableText(read.value.data, cell.field) : [],
  );
  keepRefused(textPlaceOf(cell), stored, refused);
  return true;
}

async function readHeld(database: DatabaseController, at: CellContext): Promise<CoreResult<Reading>> {
  const answer = await sendAndRead(readCell, 'GetCell', { viewId: database.viewId, ...at });
  const cell = findCell(database, at);
  if (answer.kind === 'failure') {
    return answer.failure.code === ErrorCode.RecordNotFound ? makeSuccess(undefined) : answer;
  }
  return makeSuccess(cell && { data: answer.value, content: keepContent(cell, answer.value) });
}

export function findCell(
  database: DatabaseController,
  { rowId, fieldId }: CellContext,
): StoredCell | undefined {
  const field = database.state.fields.find(({ field }) => field.id === fieldId);
  return field && { database, field, row: { rowId } };
}
