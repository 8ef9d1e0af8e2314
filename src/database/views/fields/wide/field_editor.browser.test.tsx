/*
 * Opens the editor of a field in a browser page over a database in memory, drives it with keys and
 * clicks, and compares the fields in the grid's state with what was done. Before each test a fresh
 * database starts and a button is shown, below which the popover opens. The fields are then Name,
 * Status and Date, so that the indexes 0, 1 and 2 stand for these until a test inserts, moves or
 * deletes one. Some tests also send requests past the editor, as another person's change would
 * arrive.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { send } from '~/bridge/dispatch.ts';
import { readTypeOption } from '~/bridge/protocol/type_options.ts';
import { showInTest } from '~/ui_kit/stack/show_in_test.tsx';
import { FieldType } from '~proto/field_pb.ts';
import { NumberFormatPB, SelectOptionColorPB } from '~proto/type_option_pb.ts';
import { isVisible } from '../../../core/fields/field_info.ts';
import { answerOf, DatabaseInMemory } from '../../../testing/database_in_memory.ts';
import { openFieldPopover } from './open_field_popover.tsx';

let table: DatabaseInMemory;
/**
 * Does nothing at first, so that the clean-up can run even when the start fails before anything is
 * shown.
 */
let hide = () => {};
beforeEach(async () => {
  table = await DatabaseInMemory.start();
  hide = showInTest(<button type="button">Header</button>);
  await expect.element(page.getByText('Header')).toBeVisible();
});
afterEach(() => hide());

/**
 * Reads the state anew at each call, which is what lets `expect.poll` see later changes. An index
 * counts hidden fields too.
 */
const fields = () => table.grid.state.fields;
const names = () => fields().map(({ field }) => field.name);
/**
 * Without `exact`, a name would match as a part of others: "Date" would find "Date format" as
 * well.
 */
const row = (name: string) => page.getByRole('button', { name, exact: true });
const popover = () => page.getByRole('dialog').first();
/**
 * The promise settles when the popover closes, with what it was closed with. Tests that leave the
 * popover open must not await it.
 */
const open = (index: number, opened = {}) =>
  openFieldPopover({
    database: table.grid,
    fieldId: fields()[index]!.field.id,
    target: page.getByText('Header').element(),
    page: 'actions',
    isNew: false,
    ...opened,
  });

test('with keys alone a field gets another name, type and format', async () => {
  void open(2);
  await expect.element(page.getByRole('textbox', { name: 'Name' })).toHaveFocus();
  // The name isn't selected for a field that has one, so the words go behind "Date". Tab and Enter
  // then choose the first row, "Edit property".
  await userEvent.keyboard(' of sale{Tab}{Enter}');
  // The first row is gone; one goes on from the name.
  await expect.element(row('Time format')).toBeVisible();
  await userEvent.keyboard('{Tab}{Enter}');
  await expect.element(page.getByRole('radio', { name: 'Date' })).toHaveFocus();
  // The list has the order of the enum, in which Number stands right before the date.
  await userEvent.keyboard('{ArrowUp}{Enter}');
  await expect.element(row('Number format, Number')).toBeVisible();
  await expect.element(row('Numbers')).toHaveFocus();
  // The search field has the focus once the list is open. "eur" narrows the list, Tab goes on into
  // it, and Enter takes the format.
  await userEvent.keyboard('{Tab}{Enter}eur{Tab}{Enter}');
  await expect.element(row('Number format, Euro')).toHaveFocus();
  const { field } = fields()[2]!;
  expect(field.name).toBe('Date of sale');
  await expect
    .poll(() => readTypeOption(fields()[2]!.field, FieldType.Number)?.format)
    .toBe(NumberFormatPB.EUR);
});

test('options are made, changed and deleted, and those that others make meanwhile stay', async () => {
  const place = { viewId: table.grid.viewId, fieldId: fields()[1]!.field.id };
  const options = () => readTypeOption(fields()[1]!.field, FieldType.SingleSelect)!.options;
  const optionNames = () => options().map(({ name }) => name);
  void open(1, { page: 'details' });
  await row('Add an option').click();
  // A name that there is already makes no further option.
  await userEvent.keyboard('Later{Enter}done{Enter}Never');
  // "Never" was typed without Enter. This click takes the focus away, and leaving the field saves
  // it too. "done" differs from "Done" only in case and adds nothing.
  await row('To do').click();
  await expect.poll(optionNames).toEqual(['To do', 'In progress', 'Done', 'Later', 'Never']);
  // Arrives while the panel of "To do" is about to change its own option. Were the whole list
  // saved from there, this option would be lost.
  answerOf(await send('InsertOrUpdateSelectOption', { ...place, items: [{ name: 'From elsewhere' }] }));
  const panel = page.getByRole('dialog', { name: 'To do' });
  await panel.getByRole('radio', { name: 'Blue' }).click();
  await userEvent.fill(panel.getByRole('textbox'), 'To be done');
  await userEvent.keyboard('{Escape}');
  await expect
    .poll(() => options()[0])
    .toMatchObject({ name: 'To be done', color: SelectOptionColorPB.Blue });
  await row('Never').click();
  await page.getByRole('dialog', { name: 'Never' }).getByRole('button', { name: 'Delete' }).click();
  await page
    .getByRole('dialog', { name: /^Delete “/ })
    .getByRole('button', { name: 'Delete' })
    .click();
  // The renamed option keeps its place, and only "Never" is gone.
  await expect.poll(optionNames).toEqual(['To be done', 'In progress', 'Done', 'Later', 'From elsewhere']);
});

test('what is done to a field closes its popover, and a new neighbour is told', async () => {
  const inserted = open(1);
  await row('Insert left').click();
  // The popover is closed with the promise of the new field, so that awaiting it gives the field's
  // id.
  const id = await inserted;
  await expect.poll(names).toEqual(['Name', 'Text', 'Status', 'Date']);
  expect(fields()[1]!.field).toMatchObject({ id, fieldType: FieldType.RichText });

  const copied = open(2);
  await row('Duplicate').click();
  await copied;
  await expect.poll(names).toEqual(['Name', 'Text', 'Status', 'Status', 'Date']);
  // The copy stands right behind its original, at index 3.
  const hidden = open(3);
  await row('Hide').click();
  await hidden;
  await expect.poll(() => fields().map(isVisible)).toEqual([true, true, true, false, true]);
  // Deleting asks first and leaves the popover open, so after "Cancel" its rows are still there,
  // with "Show" for the hidden field. After the second answer it closes because the field is gone.
  const deleted = open(3, { page: 'details' });
  await row('Delete').click();
  await row('Cancel').click();
  await expect.element(row('Show')).toBeVisible();
  await row('Delete').click();
  await page
    .getByRole('dialog', { name: /Delete this property/ })
    .getByRole('button', { name: 'Delete' })
    .click();
  await deleted;
  expect(names()).toEqual(['Name', 'Text', 'Status', 'Date']);
});

test('whoever can’t hold and drag puts a field in order by clicks', async () => {
  const closed = open(1);
  await row('Move').click();
  await closed;
  const place = page.getByRole('dialog', { name: 'Move' }).getByRole('status');
  // The first field keeps its place and isn't counted: of three fields two can move, and Status is
  // the first of them.
  await expect.element(place).toHaveTextContent('Status is now at place 1 of 2.');
  await row('Later').click();
  await expect.element(place).toHaveTextContent('Status is now at place 2 of 2.');
  expect(names()).toEqual(['Name', 'Date', 'Status']);
  await expect.element(row('Later')).toBeDisabled();
});

test('a new field is called like its type until somebody names it', async () => {
  void open(2, { page: 'details', isNew: true });
  // Waits until the row shows the new type, as the next step finds the row by that name.
  const choose = async (from: string, to: string) => {
    await row(from).click();
    await page.getByRole('radio', { name: to }).click();
    await expect.element(row(to)).toBeVisible();
  };
  await choose('Date', 'Created');
  await expect.poll(names).toEqual(['Name', 'Status', 'Created']);
  await page.getByRole('switch', { name: 'Include time' }).click();
  await expect.poll(() => readTypeOption(fields()[2]!.field, FieldType.CreatedTime)?.includeTime).toBe(false);
  await userEvent.fill(page.getByRole('textbox'), 'Born');
  // From "Born" on the field has a name of its own, so this change of type must leave it alone.
  await choose('Created', 'Last modified');
  await expect.poll(names).toEqual(['Name', 'Status', 'Born']);
});

test('a field that is deleted elsewhere closes its popover, and all that was opened there', async () => {
  const closed = open(2, { page: 'details' });
  await row('Date format').click();
  await expect.element(page.getByRole('radio', { name: 'Month/Day/Year' })).toBeVisible();
  const place = { viewId: table.grid.viewId, fieldId: fields()[2]!.field.id };
  answerOf(await send('DeleteField', place));
  await closed;
  // `popover` finds the first dialog on the page. That it finds none proves that the list of date
  // formats is closed as well.
  await expect.element(popover()).not.toBeInTheDocument();
});

test('nothing can be done to the first field but name it and stand one behind it', async () => {
  void open(0);
  await expect.element(row('Insert right')).toBeEnabled();
  for (const name of ['Insert left', 'Hide', 'Duplicate', 'Move', 'Delete']) {
    await expect.element(row(name)).toBeDisabled();
  }
  // Even on this page the first field has only its type, which can't be opened, and no row for an
  // action.
  await row('Edit property').click();
  await expect.element(row('Text')).toBeDisabled();
  await expect.element(row('Delete')).not.toBeInTheDocument();
});
