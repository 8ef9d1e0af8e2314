import { makeSuccess } from '~/base/result.ts';
import { services } from '~/base/services.ts';
import { type CoreResult, sendAndRead } from '~/bridge/dispatch.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { readCell } from '../core/cells/cell_mem_cache.ts';
import type { DatabaseController } from '../core/database_controller.ts';
import { type FieldInfo, isVisible } from '../core/fields/field_info.ts';
import { openDatabasesKey } from '../core/open_databases.ts';
import { opening } from '../core/opening.ts';
import { writtenCell } from './written_cell.ts';

/** So many rows are asked for at once. The core answers whoever else wants something in between. */
const atOnce = 50;

/**
 * Reads a view as it is written for others, whether or not a page shows it. `lines` gets one after the other, the
 * columns' names first, so that those can be used that have come when the time is over. The signal ends the reading.
 */
export async function readTable(
  viewId: string,
  lines: string[][],
  signal?: AbortSignal,
): Promise<CoreResult<void>> {
  const databases = services.get(openDatabasesKey);
  const release = databases.hold(viewId);
  try {
    const database = databases.get(viewId);
    const opened = await opening(database);
    if (opened.kind === 'failure') return opened;
    const { rows } = database.state;
    const fields = database.state.fields.filter(isVisible);
    lines.push(fields.map(({ field }) => field.name));
    for (let next = 0; next < rows.length && !signal?.aborted; next += atOnce) {
      const some = rows.slice(next, next + atOnce);
      const cells = await Promise.all(
        some.flatMap(({ rowId }) => fields.map((field) => readText(database, rowId, field))),
      );
      const texts: string[] = [];
      for (const cell of cells) {
        if (cell.kind === 'failure') return cell;
        texts.push(cell.value);
      }
      lines.push(...some.map((_, row) => texts.slice(row * fields.length, (row + 1) * fields.length)));
    }
    return makeSuccess(undefined);
  } finally {
    release();
  }
}

async function readText(
  { viewId, cells }: DatabaseController,
  rowId: string,
  field: FieldInfo,
): Promise<CoreResult<string>> {
  const cell = { rowId, fieldId: field.field.id };
  if (cells.isRead(cell)) return makeSuccess(writtenCell(cells.get(cell), field));
  const answer = await sendAndRead(readCell, 'GetCell', { viewId, ...cell });
  if (answer.kind === 'success') return makeSuccess(writtenCell(answer.value, field));
  // Somebody has deleted the row meanwhile.
  return answer.failure.code === ErrorCode.RecordNotFound ? makeSuccess('') : answer;
}
