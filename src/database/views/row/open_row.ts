import { send } from '~/bridge/dispatch.ts';
import { callKeyboard } from '~/platform/call_keyboard.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { type Address, addressOf } from '~/ui_kit/stack/address.ts';
import { pushForResult } from '~/ui_kit/stack/navigation.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { cellTurns } from '../../core/cells/cell_turns.ts';
import type { DatabaseController } from '../../core/database_controller.ts';
import { historyOf, type NewRowPlace } from '../history/table_history.ts';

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
  const { viewId } = database;
  const endCall = callKeyboard(t('grid.row.titlePlaceholder'));
  const created = await runCommand(historyOf(database).createRow(row));
  if (created.kind === 'success') await openToName({ viewId, rowId: created.value.id }, endCall);
  else endCall();
}

/** Opens a row that has no name yet, with the caret there. Call it inside the tap's handler. */
export const openUnnamedRow = (row: RowPlace): Promise<void> =>
  openToName(row, callKeyboard(t('grid.row.titlePlaceholder')));

async function openToName(row: RowPlace, endCall: () => string): Promise<void> {
  await openRow(row);
  const typed = endCall();
  // What was typed when the page was left before its field for the name was there.
  if (typed) await nameRow(row, typed);
}

async function nameRow({ viewId, rowId }: RowPlace, name: string): Promise<void> {
  const fields = await runCommand(send('GetFields', { viewId }));
  if (fields.kind === 'failure') return;
  const { id: fieldId } = fields.value.items.find(({ isPrimary }) => isPrimary)!;
  const cell = { viewId, rowId, fieldId };
  await runCommand(cellTurns().change(cell, () => send('UpdateCell', { ...cell, cellChangeset: name })));
}
