import { makeSuccess } from '~/base/result.ts';
import { type CoreResult, sendAndRead } from '~/bridge/dispatch.ts';
import { clarifyColumn } from '~/bridge/protocol/clarify_column.ts';
import { mayWorkLater } from '~/bridge/unsaved/take_up_text.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { currentWriting } from '~/ui_kit/translations/index.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import type { FieldType } from '~proto/field_pb.ts';
import { emptyIn, fillCell, putIntoCell } from '../../../cells/cell_contents.ts';
import type { StoredCell } from '../../../cells/cell_kind.ts';
import { idsOf } from '../../../cells/ids_of_cell.ts';
import { isSelect } from '../../../cells/select_option/change_options.ts';
import { makeNamed } from '../../../cells/select_option/make_named.ts';
import { type CellContext, readCell } from '../../../core/cells/cell_mem_cache.ts';
import type { Turns } from '../../../core/cells/cell_turns.ts';
import type { DatabaseController } from '../../../core/database_controller.ts';
import { type FieldInfo, isVisible } from '../../../core/fields/field_info.ts';
import { historyOf } from '../../history/table_history.ts';
import type { CellTexts } from './pasted_texts.ts';

/** What has become of texts that were put into cells. */
export interface Filled {
  /** Undefined when there was nothing to put in, or no place for it. */
  readonly first?: CellContext | undefined;
  /** So many cells couldn't read theirs, and are empty. */
  readonly unread: number;
  /** So many texts had no cell, or one that only the core writes. */
  readonly leftOut: number;
  /** Resolves when it is undone, which may never be. */
  readonly undone?: Promise<void>;
}
const nothingFilled: Filled = { unread: 0, leftOut: 0 };

/**
 * Puts texts into the cells from this one on, row by row, each as if it were typed there, but the days and numbers of a
 * column in one way. Where there are no more rows, or `at` names none, new ones are made. The texts are asked for with the
 * types of the columns that they go into. All that is done in these turns is one step of the table's history.
 */
export async function fillCells(
  database: DatabaseController,
  at: Partial<CellContext>,
  textsFor: (types: readonly FieldType[]) => CellTexts,
  turns: Turns,
): Promise<Filled> {
  const { rows, fields } = database.state;
  const shown = fields.filter(isVisible);
  const firstRow = at.rowId ? rows.findIndex(({ rowId }) => rowId === at.rowId) : rows.length;
  const firstColumn = at.fieldId ? shown.findIndex(({ field }) => field.id === at.fieldId) : 0;
  if (firstRow < 0 || firstColumn < 0) return nothingFilled;
  const columns = shown.slice(firstColumn);
  const texts = textsFor(columns.map(({ field }) => field.fieldType));
  // A picture, or nothing.
  if (!texts.flat().some((text) => text.trim())) return nothingFilled;

  const history = historyOf(database);
  const known = rows.slice(firstRow, firstRow + texts.length).map(({ rowId }) => rowId);
  const rowIds = [...known, ...(await history.createRows(texts.length - known.length, turns))];
  // People were told why there aren't more rows.
  const wanted = clarifyTexts(texts.slice(0, rowIds.length), columns).flatMap((line, row) =>
    line.map((text, column): Wanted => {
      const field = columns[column];
      return { text, cell: field && { database, field, row: { rowId: rowIds[row]! } } };
    }),
  );
  const counts = await emptyUnread(wanted, await putAll(wanted, turns), turns);
  const first = wanted[0]?.cell;
  return {
    ...counts,
    first: first && { rowId: first.row.rowId, fieldId: first.field.field.id },
    undone: history.whenUndone(turns),
  };
}

/** Writes the days and numbers of a column so that all are read in one way. */
function clarifyTexts(texts: CellTexts, columns: readonly FieldInfo[]): CellTexts {
  const clarify = columns.map(({ field }, column) =>
    clarifyColumn(field, () => texts.map((line) => line[column] ?? ''), currentWriting()),
  );
  return texts.map((line) => line.map((text, column) => clarify[column]?.(text) ?? text));
}

/** A text, and the cell that it is for. */
interface Wanted {
  readonly text: string;
  readonly cell: StoredCell | undefined;
}

/** Undefined where no text can go. */
type Put = CoreResult<unknown> | undefined;

/** All at once. The options that a sheet names are there before. */
async function putAll(wanted: readonly Wanted[], turns: Turns): Promise<Put[]> {
  const held = await Promise.all(
    wanted.map(({ cell }) => cell && sendAndRead(readCell, 'GetCell', idsOf(cell))),
  );
  const isSheet = wanted.length > 1;
  // A sheet takes the place of what was there. A single text is added to a checklist.
  const putText = isSheet ? fillCell : putIntoCell;
  const columns = isSheet ? await makeOptions(wanted) : undefined;
  return Promise.all(
    wanted.map(({ text, cell }, index) => {
      const now = held[index];
      if (!cell || !now) return undefined;
      if (now.kind === 'failure') return now.failure.code === ErrorCode.RecordNotFound ? undefined : now;
      const column = columns?.get(cell.field) ?? makeSuccess(cell.field);
      if (column.kind === 'failure') return column;
      return putText({ ...cell, field: column.value }, text, now.value, turns.beside());
    }),
  );
}

/** The columns of choices, with the options that their texts bring. */
async function makeOptions(
  wanted: readonly Wanted[],
): Promise<ReadonlyMap<FieldInfo, CoreResult<FieldInfo>>> {
  const texts = new Map<FieldInfo, { readonly cell: StoredCell; readonly texts: string[] }>();
  for (const { text, cell } of wanted) {
    if (!cell || !isSelect(cell.field)) continue;
    const column = texts.get(cell.field) ?? { cell, texts: [] };
    column.texts.push(text);
    texts.set(cell.field, column);
  }
  const made = [...texts].map(
    async ([field, { cell, texts }]) => [field, await makeNamed(cell, texts)] as const,
  );
  return new Map(await Promise.all(made));
}

/**
 * Empties the cells that couldn't read their texts: what they held before would stand among what is new. But all keep what
 * they hold where the store takes nothing at the moment, and so does a single one. People are told why, then.
 */
async function emptyUnread(
  wanted: readonly Wanted[],
  results: readonly Put[],
  turns: Turns,
): Promise<Pick<Filled, 'unread' | 'leftOut'>> {
  const reason = results.find(
    (result) => result?.kind === 'failure' && (wanted.length === 1 || mayWorkLater(result.failure.code)),
  );
  if (reason) {
    await runCommand(Promise.resolve(reason));
    return nothingFilled;
  }
  const unread = wanted.flatMap(({ cell }, index) =>
    cell && results[index]?.kind === 'failure' ? cell : [],
  );
  await Promise.all(unread.map((cell) => emptyIn(cell, turns.beside())));
  const leftOut = wanted.filter(({ text }, index) => text.trim() && !results[index]);
  return { unread: unread.length, leftOut: leftOut.length };
}
