/*
 * Tests the checklist's sheet in a real browser, over a database in memory. Before each test a
 * table gets a checklist field and the sheet opens on its first row. The tests then type and tap
 * as a user would, and compare what the core has stored, mostly by polling, as changes arrive
 * there some time after the key or tap.
 */
import { fromBinary } from '@bufbuild/protobuf';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { send } from '~/bridge/dispatch.ts';
import { takeUpText } from '~/bridge/unsaved/take_up_text.ts';
import { leaveUnsaved, takeUpUnsaved } from '~/bridge/unsaved/unsaved.ts';
import { showInTest } from '~/ui_kit/stack/show_in_test.tsx';
import { type ChecklistCellDataPB, ChecklistCellDataPBSchema } from '~proto/cell_pb.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { FieldType } from '~proto/field_pb.ts';
import { answerOf, DatabaseInMemory } from '../../testing/database_in_memory.ts';
import { openChecklistSheet } from './mobile_checklist_cell_editor.tsx';

let core: DatabaseInMemory['core'];
let cell: { viewId: string; rowId: string; fieldId: string };
let hide = () => {};
beforeEach(async () => {
  const table = await DatabaseInMemory.start();
  const { grid } = table;
  core = table.core;
  const { viewId } = grid;
  const { id: fieldId } = answerOf(await send('CreateField', { viewId, fieldType: FieldType.Checklist }));
  // The answer to CreateField can come before the grid's state has the new field. It is the fourth
  // one, which is why the sheet is opened with fields[3].
  await expect.poll(() => grid.state.fields.length).toBe(4);
  const row = grid.state.rows[0]!;
  cell = { viewId, fieldId, rowId: row.rowId };
  hide = showInTest(<p>Beneath</p>);
  await expect.element(page.getByText('Beneath')).toBeVisible();
  // The promise isn't awaited, because the sheet stays open for the test.
  void openChecklistSheet({ database: grid, field: grid.state.fields[3]!, row });
});
afterEach(() => hide());

/**
 * Reads from the core and not from the screen, so the tests check what is stored.
 */
const read = async (): Promise<ChecklistCellDataPB> =>
  fromBinary(ChecklistCellDataPBSchema, answerOf(await send('GetCell', cell)).data);
const names = async () => (await read()).options.map(({ name }) => name);
const done = async () => (await read()).selectedOptions.map(({ name }) => name);

/**
 * Waits for the new list item before it types. The item with the button is counted, too, which
 * doesn't matter, as only the difference of one is compared.
 */
async function add(name: string): Promise<void> {
  const count = page.getByRole('listitem').elements().length;
  await page.getByRole('button', { name: 'Add a task' }).click();
  await expect.poll(() => page.getByRole('listitem').elements().length).toBe(count + 1);
  await userEvent.keyboard(name);
}

test('whoever writes a task goes on writing it, whatever becomes of the others', async () => {
  for (const name of ['Measure', 'Compare', 'Order']) await add(name);
  await expect.poll(names).toEqual(['Measure', 'Compare', 'Order']);
  await page.getByRole('checkbox', { name: 'Compare' }).click();
  await expect.poll(done).toEqual(['Compare']);
  await page.getByRole('button', { name: 'More: Measure' }).click();
  await page.getByRole('button', { name: 'Delete' }).click();
  await expect.element(page.getByRole('checkbox', { name: 'Measure' })).not.toBeInTheDocument();
  // Nothing is clicked before this: the words reach 'Order' only if the focus is back in its field
  // after the menu has closed.
  await userEvent.keyboard(' lamps');
  await expect.poll(names).toEqual(['Compare', 'Order lamps']);
  // Somebody else deletes one, too.
  await send('UpdateChecklistCell', { ...cell, deleteOptionIds: [(await read()).options[0]!.id] });
  await userEvent.keyboard('!');
  await expect.poll(names).toEqual(['Order lamps!']);
});

test('Enter begins the next task, and in one without a name it ends the writing', async () => {
  await add('Measure');
  // A locator looks its elements up anew at each call, so at(-1) is the last field of that moment.
  const field = page.getByRole('textbox');
  for (const name of ['Compare', 'Order']) {
    await userEvent.keyboard('{Enter}');
    await expect.poll(() => field.elements().at(-1)).toBe(document.activeElement);
    await expect.poll(() => (document.activeElement as HTMLInputElement).value).toBe('');
    await userEvent.keyboard(name);
  }
  await userEvent.keyboard('{Enter}');
  // The third Enter has made a fourth, unnamed task. The next Enter leaves its field, and leaving
  // a blank one deletes it, so three names remain.
  await expect.poll(() => field.elements().length).toBe(4);
  await expect.poll(() => field.elements().at(-1)).toBe(document.activeElement);
  await userEvent.keyboard('{Enter}');
  await expect.poll(names).toEqual(['Measure', 'Compare', 'Order']);
  expect(document.activeElement).not.toBeInstanceOf(HTMLInputElement);
});

test('a task that nobody has named goes when its sheet closes', async () => {
  await add('Measure');
  await userEvent.keyboard('{Enter}');
  await expect.poll(() => (document.activeElement as HTMLInputElement).value).toBe('');
  // The last task still waits for its name, so this tap adds no third one.
  await page.getByRole('button', { name: 'Add a task' }).click();
  await expect.poll(names).toEqual(['Measure', '']);
  await page.getByRole('button', { name: 'Close' }).click();
  await expect.poll(names).toEqual(['Measure']);
});

test('each line of a pasted list is a task', async () => {
  await add('My ');
  const clipboardData = new DataTransfer();
  // The text has both kinds of line ends, an empty line, a space after a word and a line end at
  // its close. None of these may become a task or part of a name, and the first line joins the 'My
  // ' that is there already.
  clipboardData.setData('text/plain', 'milk\r\n\neggs \nbread\n');
  const pasted = new ClipboardEvent('paste', { bubbles: true, cancelable: true, clipboardData });
  document.activeElement!.dispatchEvent(pasted);
  await expect.poll(names).toEqual(['My milk', 'eggs', 'bread']);
});

test('what was typed for a task that couldn’t be added is one at the next start', async () => {
  core.refuse('UpdateChecklistCell', ErrorCode.Internal);
  // A click from the script runs at once, and the text follows without an await between them, so
  // it is typed before the refusal can arrive.
  (page.getByRole('button', { name: 'Add a task' }).element() as HTMLElement).click();
  document.execCommand('insertText', false, 'Fold napkins');
  await expect.element(page.getByRole('status')).toBeVisible();
  // These steps play the next start: the unsaved text is left, the core accepts changes again, and
  // what was kept is taken up.
  leaveUnsaved();
  core.allow('UpdateChecklistCell');
  await takeUpUnsaved((unsaved) => takeUpText(unsaved as never, () => {}));
  expect(await names()).toEqual(['Fold napkins']);
});
