import { runCommand } from '~/ui_kit/command/run_command.ts';
import { FieldType } from '~proto/field_pb.ts';
import { textOfData } from '../../../cells/cell_contents.ts';
import type { CellProps } from '../../../cells/cell_kind.ts';
import { cellKinds } from '../../../cells/cell_kinds.ts';
import { idsOf } from '../../../cells/ids_of_cell.ts';
import type { CellContext } from '../../../core/cells/cell_mem_cache.ts';
import type { DatabaseController } from '../../../core/database_controller.ts';
import { isVisible } from '../../../core/fields/field_info.ts';
import { historyOf } from '../../history/table_history.ts';
import { hasRow } from '../../row/has_row.ts';
import { pasteInto } from '../clipboard/paste_cells.ts';
import { CellWriting } from './cell_writing.ts';

/**
 * Puts words into a cell that somebody has left before it could take them, as if they were typed there. Where Tab or Enter
 * was pressed among them, they go on in the next cell, or in the next row from the field `begun`.
 */
export async function putWords(
  database: DatabaseController,
  { rowId: firstRow, fieldId: firstField }: CellContext,
  words: string,
  begun: string,
): Promise<void> {
  let rowId: string | undefined = firstRow;
  let fieldId = firstField;
  for (const [, word = '', key] of words.matchAll(/([^\t\n]*)([\t\n]?)/g)) {
    if (word) {
      rowId ??= await makeRow(database);
      const { rows, fields } = database.state;
      const row = rows.find((row) => row.rowId === rowId);
      const field = fields.find(({ field }) => field.id === fieldId);
      // What can't be found any more was deleted meanwhile.
      if (!row || !field) return;
      await putWord({ database, row, field }, word);
    }
    if (!key) continue;
    const { rows, fields } = database.state;
    const columns = fields.filter(isVisible).map(({ field }) => field.id);
    const beside = key === '\t' ? columns[columns.indexOf(fieldId) + 1] : undefined;
    fieldId = beside ?? (key === '\t' ? columns[0]! : begun);
    // Behind the last row a new one is made for the next word.
    if (!beside && rowId) rowId = rows[rows.findIndex((row) => row.rowId === rowId) + 1]?.rowId;
  }
}

async function makeRow(database: DatabaseController): Promise<string | undefined> {
  const created = await runCommand(historyOf(database).createRow());
  if (created.kind === 'failure') return undefined;
  await hasRow(database, created.value.id);
  return created.value.id;
}

async function putWord(cell: CellProps, word: string): Promise<void> {
  const { database, field } = cell;
  const { fieldType } = field.field;
  const { written } = cellKinds[fieldType];
  if (written) {
    const writing = new CellWriting({ ...cell, written }, false);
    writing.write(word, false);
    return writing.leave();
  }
  if (fieldType === FieldType.DateTime) {
    const { leaveTypedDate } = await import('../../../cells/date/wide/date_in_words.ts');
    return leaveTypedDate(cell, word);
  }
  const ids = idsOf(cell);
  let text = word;
  if (fieldType === FieldType.MultiSelect) {
    // A further option is added to those that the cell has.
    await database.cells.read(ids);
    text = [textOfData(database.cells.get(ids), field), word].filter(Boolean).join(', ');
  }
  const clipboard = new DataTransfer();
  clipboard.setData('text/plain', text);
  await pasteInto(database, ids, clipboard);
}
