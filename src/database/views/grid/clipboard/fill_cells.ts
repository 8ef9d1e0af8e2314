import { type CoreResult, sendAndRead } from '~/bridge/dispatch.ts';
import { mayWorkLater } from '~/bridge/unsaved/take_up_text.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { currentWriting } from '~/ui_kit/translations/index.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { type FieldPB, FieldType } from '~proto/field_pb.ts';
import { putIntoCell } from '../../../cells/cell_contents.ts';
import type { StoredCell } from '../../../cells/cell_kind.ts';
import { idsOf } from '../../../cells/ids_of_cell.ts';
import { type CellContext, readCell } from '../../../core/cells/cell_mem_cache.ts';
import { cellTurns, type Turns } from '../../../core/cells/cell_turns.ts';
import type { DatabaseController } from '../../../core/database_controller.ts';
import { isVisible } from '../../../core/fields/field_info.ts';
import { historyOf } from '../../history/table_history.ts';
import type { CellTexts } from './pasted_texts.ts';

/** What has become of a paste. */
export interface Pasted {
  /** The first cell of those that were filled. */
  readonly first: CellContext | undefined;
  /** So many of them had to be left out. */
  readonly leftOut: number;
  /** Resolves when it is undone, which may never be. */
  readonly undone?: Promise<void>;
}

/**
 * Puts texts into the cells from this one on, row by row, each as if it were typed there, but the days and numbers of a
 * column in one way. Where there are no more rows, or `at` names none, new ones are made. The texts are asked for with the
 * types of the columns that they go into. It is one step of the table's history, since it holds the turn.
 */
export function fillCells(
  database: DatabaseController,
  at: Partial<CellContext>,
  textsFor: (types: readonly FieldType[]) => CellTexts | Promise<CellTexts>,
): Promise<Pasted> {
  return cellTurns().hold(async (turns) => {
    const { clarifyColumn } = await import('~/bridge/protocol/clarify_column.ts');
    const { rows, fields } = database.state;
    const columns = fields.filter(isVisible);
    const firstRow = at.rowId ? rows.findIndex(({ rowId }) => rowId === at.rowId) : rows.length;
    const firstColumn = at.fieldId ? columns.findIndex(({ field }) => field.id === at.fieldId) : 0;
    if (firstRow < 0 || firstColumn < 0) return { first: undefined, leftOut: 0 };
    const filled = columns.slice(firstColumn);
    const texts = await textsFor(filled.map(({ field }) => field.fieldType));
    // A picture, or nothing.
    if (!texts.flat().some((text) => text.trim())) return { first: undefined, leftOut: 0 };
    const known = rows.slice(firstRow, firstRow + texts.length).map(({ rowId }) => rowId);
    const history = historyOf(database);
    const rowIds = [...known, ...(await history.createRows(texts.length - known.length, turns))];
    const clarify = filled.map(({ field }, column) =>
      clarifyColumn(field, () => texts.map((line) => line[column] ?? ''), currentWriting()),
    );
    const wanted = texts.flatMap((line, row) =>
      line.map((written, column) => {
        const [rowId, field] = [rowIds[row], filled[column]];
        const text = clarify[column]?.(written) ?? written;
        return { text, cell: rowId && field ? { database, field, row: { rowId } } : undefined };
      }),
    );
    const isOne = wanted.length === 1;
    const results = await inOrderOfOptions(wanted, async ({ text, cell }) => {
      const sent = cell && (await put(cell, text, turns));
      return sent && isOne ? runCommand(Promise.resolve(sent)) : sent;
    });
    const taken = results.map((result) => result?.kind === 'success');
    // Nothing is wrong with the texts then.
    const unsaved = results.find((result) => result?.kind === 'failure' && mayWorkLater(result.failure.code));
    if (unsaved && !isOne) await runCommand(Promise.resolve(unsaved));
    const first = wanted[0]?.cell && idsOf(wanted[0].cell);
    return {
      undone: history.whenUndone(turns),
      first: first && { rowId: first.rowId, fieldId: first.fieldId },
      // People were told in the core's own words of a single one, and of a store that takes nothing.
      leftOut: isOne || unsaved ? 0 : wanted.filter(({ text }, index) => text.trim() && !taken[index]).length,
    };
  });
}

/** An option that one cell brings is there for the others that name it. */
function inOrderOfOptions<
  Wanted extends { readonly text: string; readonly cell: StoredCell | undefined },
  Done,
>(wanted: readonly Wanted[], put: (cell: Wanted) => Promise<Done>): Promise<Done[]> {
  const firstWith = new Map<string, Promise<Done>>();
  return Promise.all(
    wanted.map((cell) => {
      const key = `${cell.cell?.field.field.id} ${cell.text}`;
      const first = firstWith.get(key);
      const result = first ? first.then(() => put(cell)) : put(cell);
      if (!first) firstWith.set(key, result);
      return result;
    }),
  );
}

/** Undefined where no text can go. */
async function put(cell: StoredCell, text: string, turns: Turns): Promise<CoreResult<unknown> | undefined> {
  const now = await sendAndRead(readCell, 'GetCell', idsOf(cell));
  if (now.kind === 'failure') return now.failure.code === ErrorCode.RecordNotFound ? undefined : now;
  return putIntoCell(cell, text, now.value, makesOptions(cell.field.field) ? turns : turns.beside());
}

/** Then a cell may make what the next one names. All others are changed side by side. */
const makesOptions = ({ fieldType }: FieldPB): boolean =>
  fieldType === FieldType.SingleSelect || fieldType === FieldType.MultiSelect;
