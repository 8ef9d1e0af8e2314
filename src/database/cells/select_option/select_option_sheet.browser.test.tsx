/*
 * Tests the select option sheet in a real browser against a database in memory. Before each test a
 * fresh table is started, a plain page is shown and the sheet of the first row's cell is opened on
 * top of it. The tests act through roles and labels as a user would, then compare the field's
 * options and the cell's stored choice. Since a single choice closes the sheet, they wait for it
 * to be gone before they open it again.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { send } from '~/bridge/dispatch.ts';
import { readTypeOption } from '~/bridge/protocol/type_options.ts';
import { takeUpText } from '~/bridge/unsaved/take_up_text.ts';
import { leaveUnsaved, takeUpUnsaved } from '~/bridge/unsaved/unsaved.ts';
import { keepRefused } from '~/ui_kit/draft_text_field/draft.ts';
import { showInTest } from '~/ui_kit/stack/show_in_test.tsx';
import { FieldType } from '~proto/field_pb.ts';
import { SelectOptionColorPB } from '~proto/type_option_pb.ts';
import { answerOf, DatabaseInMemory } from '../../testing/database_in_memory.ts';
import { openSelectOptionSheet } from './mobile_select_option_editor.tsx';

let table: DatabaseInMemory;
/**
 * Does nothing at first, so that afterEach can call it even if the set-up fails before a page is
 * shown.
 */
let hide = () => {};
beforeEach(async () => {
  table = await DatabaseInMemory.start();
  hide = showInTest(<p>Beneath</p>);
  await expect.element(page.getByText('Beneath')).toBeVisible();
  open();
});
afterEach(() => hide());

const open = () => {
  // The rows and the field are read anew at each opening, so a reopened sheet starts from the
  // table's present state.
  const { rows } = table.grid.state;
  void openSelectOptionSheet({ database: table.grid, field: status(), row: rows[0]! });
};
/** The only choice ends the choosing. */
const isClosed = () => expect.element(search()).not.toBeInTheDocument();

/** Its options are "To do", "In progress" and "Done", and a row has one of them. */
const status = () => table.grid.state.fields[1]!;
const options = () => readTypeOption(status().field, FieldType.SingleSelect)!.options;
const names = () => options().map(({ name }) => name);
const option = (name: string) => page.getByRole('radio', { name, exact: true });
const search = () => page.getByRole('textbox', { name: /Search/ });
/**
 * Asks the database itself for the cell's data, so the result doesn't depend on what the sheet
 * draws.
 */
const chosen = async () => {
  const { viewId, state } = table.grid;
  const cell = { viewId, rowId: state.rows[0]!.rowId, fieldId: status().field.id };
  return answerOf(await send('GetSelectOptionCellData', cell)).selectOptions.map(({ name }) => name);
};

test('an option is found whatever its letters’ case, a new name makes one, blanks make none', async () => {
  const before = names();
  // The blanks around the word and its small letter must not matter: " done " leaves "Done" as the
  // one row, and Enter chooses it instead of making a second option.
  await userEvent.fill(search(), ' done ');
  await expect.element(page.getByRole('radio')).toHaveTextContent('Done');
  await userEvent.keyboard('{Enter}');
  await expect.poll(chosen).toEqual(['Done']);
  await isClosed();
  open();
  // Blanks name nothing, so Enter only clears the field. The sheet stays open, which is why the
  // next name can be typed without opening it again.
  await userEvent.fill(search(), '  ');
  await userEvent.keyboard('{Enter}');
  await expect.element(search()).toHaveValue('');
  await userEvent.fill(search(), ' Later ');
  await page.getByRole('button', { name: 'Create Later' }).click();
  await expect.poll(chosen).toEqual(['Later']);
  expect(names()).toEqual([...before, 'Later']);
  await isClosed();
  open();
  await expect.element(option('Later')).toBeChecked();
  // A single choice replaces the one before: "Later" gives way to "To do" and doesn't stay beside
  // it.
  await option('To do').click();
  await expect.poll(chosen).toEqual(['To do']);
  await isClosed();
  open();
  await expect.element(option('Later')).not.toBeChecked();
  // Sooner, a second tap on the same spot belongs to the first.
  await new Promise((resolve) => setTimeout(resolve, 500));
  // "To do" is chosen already, so this tap takes it away. The cell ends up empty, and the sheet
  // closes as it does after a choice.
  await option('To do').click();
  await expect.poll(chosen).toEqual([]);
  await isClosed();
});

test('an option has all that was changed of it, and a late letter doesn’t bring a deleted one back', async () => {
  const before = names();
  await page.getByRole('button', { name: 'Edit: Done' }).click();
  const name = page.getByRole('textbox', { name: 'Name' });
  await userEvent.fill(name, 'Ready');
  await page.getByRole('radio', { name: 'Green' }).click();
  const ready = { name: 'Ready', color: SelectOptionColorPB.Green };
  // "Done" is the last option, so the renamed one is looked for at the end. Name and colour must
  // both have arrived, though they were changed one after the other.
  await expect.poll(() => options().at(-1)).toMatchObject(ready);
  // This letter is typed just before the deletion, so its saving may come late. It must not store
  // the option again.
  await userEvent.type(name, '!');
  // A finger on an iPhone's screen leaves the focus where it is.
  (page.getByRole('button', { name: 'Delete' }).element() as HTMLElement).click();
  await page
    .getByRole('dialog', { name: /^Delete “/ })
    .getByRole('button', { name: 'Delete' })
    .click();
  await expect.poll(names).toEqual(before.slice(0, -1));
  await expect.element(name).not.toBeInTheDocument();
  // The names are compared once more after the grid has been opened again, to see that the option
  // is still gone.
  await table.grid.open();
  expect(names()).toEqual(before.slice(0, -1));
});

test('a name that was being typed when the phone threw the page away is there to go on with, once', async () => {
  await userEvent.fill(search(), 'Wait');
  // The words have to be put away while the sheet is still open and holds them; Escape closes it
  // only afterwards.
  leaveUnsaved();
  await userEvent.keyboard('{Escape}');
  await isClosed();
  // What was put away is handed to keepRefused, from where the next opening of the sheet can fetch
  // it.
  await takeUpUnsaved((unsaved) => takeUpText(unsaved as never, keepRefused));
  // The first opening finds "Wait" in the field, the second finds it empty, because the words were
  // used up by the first.
  for (const found of ['Wait', '']) {
    open();
    await expect.element(search()).toHaveValue(found);
    await userEvent.keyboard('{Escape}');
    await isClosed();
  }
  // Words that come back are only a search. They must not have chosen anything in the cell.
  expect(await chosen()).not.toContain('Wait');
});
