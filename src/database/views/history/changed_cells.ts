import { mayWorkLater } from '~/bridge/unsaved/take_up_text.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { giveBack, type KeptContent } from '../../cells/cell_contents.ts';
import type { CellData } from '../../core/cells/cell_data.ts';
import { Turns } from '../../core/cells/cell_turns.ts';
import type { DatabaseController } from '../../core/database_controller.ts';
import { fieldTypeDisplayName, unnamedFieldName } from '../fields/field_types.ts';
import { findCell, type KeptCell, keepCell } from './kept_cells.ts';

/** A cell that a step has changed. */
interface ChangedCell {
  /** As it was before the step. */
  readonly kept: KeptCell;
  readonly before: KeptContent;
  /** As it is at this moment. */
  readonly present: KeptCell;
  readonly now: CellData;
}

export const hasOtherType = ({ before, now }: ChangedCell): boolean => before.fieldType !== now.fieldType;

/** Reads the cells that are still there. Undefined when the core can't, which the person was then told. */
export async function readCells(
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

/** Gives a cell what it held, and tells people when it doesn't take it. */
export async function giveContent(
  database: DatabaseController,
  { kept, before, now }: ChangedCell,
): Promise<'given' | 'same' | 'refused'> {
  const cell = findCell(database, kept.at);
  const sent = cell && giveBack(cell, before, now, new Turns());
  if (!sent) return 'same';
  const result = await sent;
  if (result.kind === 'success') return 'given';
  if (before.fieldType === now.fieldType || mayWorkLater(result.failure.code)) {
    await runCommand(Promise.resolve(result));
  } else {
    const name = cell.field.field.name || unnamedFieldName(now.fieldType);
    const type = fieldTypeDisplayName(before.fieldType);
    showMessage(t('grid.undo.needsType', { name, type }), { lines: 4, isAtOnce: true });
  }
  return 'refused';
}
