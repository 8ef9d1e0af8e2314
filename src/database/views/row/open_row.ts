import { send } from '~/bridge/dispatch.ts';
import type { NewRowPlace } from '~/bridge/unsaved/stored_texts.ts';
import { holdFirstText, holdWhile } from '~/bridge/unsaved/unsaved_text.ts';
import { callKeyboard, type KeyboardCall } from '~/platform/call_keyboard.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { type Address, addressOf } from '~/ui_kit/stack/address.ts';
import { pushForResult } from '~/ui_kit/stack/navigation.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { cellTurns } from '../../core/cells/cell_turns.ts';
import type { DatabaseController } from '../../core/database_controller.ts';
import { historyOf } from '../history/table_history.ts';

/** Names a row as one view of its database shows it. */
export interface RowPlace {
  readonly viewId: string;
  readonly rowId: string;
}

export const rowAddress = ({ viewId, rowId }: RowPlace): Address =>
  addressOf('/MobileRowDetailPage', { viewId, rowId });

/** Opens a row's own page, from which people swipe to the view's other rows. Resolves when it is closed. */
export const openRow = (row: RowPlace): Promise<void> => pushForResult<void>(rowAddress(row));

/** Makes a row and opens its page, with the caret in its name. Call it inside the tap's handler. */
export async function openNewRow(database: DatabaseController, row?: NewRowPlace): Promise<void> {
  const { viewId, state } = database;
  const fieldId = state.fields.find(({ field }) => field.isPrimary)!.field.id;
  const place = { kind: 'newRow', viewId, fieldId, row } as const;
  const call = callKeyboard(t('grid.row.titlePlaceholder'));
  const release = holdFirstText(place, call.words);
  const created = await runCommand(historyOf(database).createRow(row));
  if (created.kind === 'success') {
    release();
    return openToName({ viewId, rowId: created.value.id, fieldId }, call);
  }
  // With a name, the next start makes the row. Where only that brings the store back, one can type until then.
  if (created.failure.code === ErrorCode.RocksdbIOError) return;
  release();
  const typed = call();
  holdFirstText(place, () => typed);
}

/** Opens a row that has no name yet, with the caret there. Call it inside the tap's handler. */
export const openUnnamedRow = (name: NameCell): Promise<void> =>
  openToName(name, callKeyboard(t('grid.row.titlePlaceholder')));

/** The cell that holds a row's name. */
interface NameCell extends RowPlace {
  readonly fieldId: string;
}

async function openToName(cell: NameCell, call: KeyboardCall): Promise<void> {
  const place = { kind: 'cell', ...cell } as const;
  const release = holdFirstText(place, call.words);
  await openRow(cell);
  release();
  const typed = call();
  // What was typed when the page was left before its field for the name was there.
  if (!typed) return;
  const named = cellTurns().change(cell, () => send('UpdateCell', { ...cell, cellChangeset: typed }));
  await runCommand(holdWhile(named, place, '', typed));
}
