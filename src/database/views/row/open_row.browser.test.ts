/*
 * Checks that words typed for a row aren't lost when the row can't be made, or when the app ends
 * before they are stored. Each test opens a row, types at once and then plays a new start, in
 * which what was left unsaved is taken up. What counts is what the core holds for a column after
 * that.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { send } from '~/bridge/dispatch.ts';
import { takeUpText } from '~/bridge/unsaved/take_up_text.ts';
import { leaveUnsaved, takeUpUnsaved } from '~/bridge/unsaved/unsaved.ts';
import { dismissMessages } from '~/ui_kit/message_bar/messages.ts';
import { settled } from '~/workspace/testing/workspace_in_memory.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { answerOf, DatabaseInMemory } from '../../testing/database_in_memory.ts';
import { openNewRow, openUnnamedRow } from './open_row.ts';

let table: DatabaseInMemory;
beforeEach(async () => {
  table = await DatabaseInMemory.start();
});
afterEach(() => {
  (document.activeElement as HTMLElement).blur();
  dismissMessages();
});

/**
 * Goes to whatever has the focus, as real typing does, so opening a row must already have put the
 * focus somewhere that takes words.
 */
const type = (words: string) => document.execCommand('insertText', false, words);

/** What the column holds once the app has started anew. */
async function atNextStart(column: number): Promise<Uint8Array[]> {
  // The order matters: the unsaved words are left behind first, and the core must make rows again
  // before they are taken up, or the row would be refused once more.
  leaveUnsaved();
  table.core.allow('CreateRow');
  await takeUpUnsaved((unsaved) => takeUpText(unsaved as never, () => {}));
  await settled();
  const { viewId, state } = table.grid;
  const fieldId = state.fields[column]!.field.id;
  const cells = state.rows.map(({ rowId }) => send('GetCell', { viewId, rowId, fieldId }));
  return (await Promise.all(cells)).map((cell) => answerOf(cell).data);
}
const namesAtNextStart = async () => (await atNextStart(0)).map((name) => new TextDecoder().decode(name));

test.each([
  ['was refused', ErrorCode.Internal],
  ['found no files any more', ErrorCode.RocksdbIOError],
  ['is made', undefined],
])('what was typed for a new row that %s is its name at the next start', async (_, refusal) => {
  if (refusal !== undefined) table.core.refuse('CreateRow', refusal);
  // Not awaited yet, so that the typing begins while the row is still being made.
  const made = openNewRow(table.grid);
  type('Aunt');
  if (refusal !== undefined) await made;
  else await settled();
  // After `Internal` nothing more is typed, so "Aunt" is the whole name. In the other two cases
  // the typing goes on, and both parts must arrive together as "Aunt Lu", in a fourth row after
  // the three empty ones.
  if (refusal !== ErrorCode.Internal) type(' Lu');
  expect(await namesAtNextStart()).toEqual(['', '', '', refusal === ErrorCode.Internal ? 'Aunt' : 'Aunt Lu']);
});

test('an event that couldn’t be made is on its day at the next start', async () => {
  table.core.refuse('CreateRow', ErrorCode.RocksdbIOError);
  const dateId = table.grid.state.fields[2]!.field.id;
  await openNewRow(table.grid, { data: { cellDataByFieldId: { [dateId]: '1800000000' } } });
  type('Cake');
  expect((await atNextStart(2)).map((date) => date.length > 0)).toEqual([false, false, false, true]);
});

test('what was typed for a row without a name, before its page was there, is its name at the next start', async () => {
  const { viewId, state } = table.grid;
  // Not awaited, as the words have to come before the page does. Row 1 is the second of three, so
  // only the middle name may change.
  void openUnnamedRow({ viewId, rowId: state.rows[1]!.rowId, fieldId: state.fields[0]!.field.id });
  type('Ben');
  expect(await namesAtNextStart()).toEqual(['', 'Ben', '']);
});
