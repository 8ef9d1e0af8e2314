/*
 * Adds three columns to a grid, fills their cells in the first row by touch, and reads them back
 * after a reload and in a second view. `fields` ties names to column numbers, `cell` finds a cell
 * by them, and `values` reads the three cells that the test fills. Each part builds on what the
 * one before has left, and the last compares all of it with one list.
 */
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, inject, test } from 'vitest';
import { Finger } from './finger.ts';
import type { Phone } from './phone.ts';
import { phoneAtHome } from './phone_at_home.ts';
import { settled } from './settled.ts';
import { giveSoftKeyboard, keyboardHeight } from './soft_keyboard.ts';

let phone: Phone;
let page: Page;
beforeEach(async () => {
  phone = await phoneAtHome();
  page = phone.page;
  await giveSoftKeyboard(page);
  await page.goto(inject('address'));
  await button('Add a page inside').tap();
  await button('Grid').tap();
});
afterEach(() => phone.throwAway());

const button = (name: string) => page.getByRole('button', { name, exact: true });
/** In the first row. Columns far from sight aren't drawn, but keep their numbers. */
const cell = (field: string) =>
  page.locator(`[aria-rowindex="2"] > [aria-colindex="${fields.indexOf(field) + 1}"]`);
/**
 * In the order of the grid's columns, which `cell` relies on: 'Multiselect' has index 3 and so
 * column number 4. The test adds the columns from index 3 on, and a name serves as the type's
 * name, too.
 */
const fields = ['Name', 'Status', 'Date', 'Multiselect', 'Checklist', 'URL'];
/**
 * Checklist is the middle one of the three, so with it in sight its neighbours are drawn as well.
 */
const values = async () => {
  await cell('Checklist').scrollIntoViewIfNeeded();
  return Promise.all(fields.slice(3).map((field) => cell(field).textContent()));
};

/**
 * Writes at the caret of the focused field and replaces nothing, so '/lamps' is added to the link
 * that is there.
 */
async function write(text: string): Promise<void> {
  await page.locator(':is(input, textarea):focus').waitFor();
  await page.keyboard.type(text);
}

test('options, tasks and links are made in a cell, and every view of the table shows them', async () => {
  for (const type of fields.slice(3)) {
    await button('New property').tap();
    await button(type).tap();
    await button('Save').tap();
    await page.getByRole('columnheader', { name: type }).waitFor();
  }

  await cell('Multiselect').tap();
  await page.getByRole('textbox').tap();
  await write('Studio');
  // Enter makes an option of what was typed, as the button 'Create Light' does for the next one.
  await page.keyboard.press('Enter');
  await write('Light');
  await button('Create Light').tap();
  // The list then shows all options again.
  await page.getByRole('checkbox', { name: 'Light', checked: true }).waitFor();
  await settled(page);
  await button('Edit: Studio').tap();
  await page.getByRole('textbox', { name: 'Name' }).fill('Workshop');
  await page.getByRole('radio', { name: 'Green' }).tap();
  await button('Back').last().tap();
  await page.getByRole('checkbox', { name: 'Workshop', checked: true }).waitFor();
  await button('Edit: Light').tap();
  await button('Delete').tap();
  await page
    .getByRole('dialog', { name: /^Delete “Light”/ })
    .getByRole('button', { name: 'Delete' })
    .tap();
  await page.getByRole('checkbox', { name: 'Light' }).waitFor({ state: 'detached' });
  await button('Close').tap();

  await cell('Checklist').tap();
  for (let task = 1; task <= 9; task++) {
    await button('Add a task').tap();
    // `nth` counts from zero: task 1 waits for a second list item, task 9 for a tenth. Without the
    // wait the text could go to the field before.
    await page.getByRole('listitem').nth(task).waitFor();
    await write(`Task ${task}`);
  }
  const lowerEnd = async () => {
    const { y, height } = (await page.locator(':is(input, textarea):focus').boundingBox())!;
    return y + height;
  };
  // The field being written in has to end above the soft keyboard, even with nine tasks in the
  // list.
  await expect.poll(lowerEnd).toBeLessThan(844 - keyboardHeight);
  await page.getByRole('checkbox', { name: 'Task 9' }).tap();
  await button('More: Task 8').tap();
  await button('Delete').tap();
  await page.getByRole('checkbox', { name: 'Task 8' }).waitFor({ state: 'detached' });
  // With Task 8 deleted, the caret is in Task 9, which gets these words.
  await write(', at last');
  await page.getByRole('checkbox', { name: 'Task 9, at last' }).waitFor();
  await button('Close').tap();

  await cell('URL').tap();
  await write('example.com');
  await page.keyboard.press('Enter');
  // Answers in place of the network, and has to be set before the link is tapped.
  await phone.context.route('http://example.com/**', (route) => route.fulfill({ body: 'Elsewhere' }));
  // The waiting starts before the tap, or the new page could open unnoticed.
  const opened = phone.context.waitForEvent('page');
  await cell('URL').getByText('example.com').tap();
  await (await opened).getByText('Elsewhere').waitFor();
  await (await opened).close();
  const finger = await Finger.on(page);
  // A tap on the text opens the link. Pressed and let go on the same cell, it offers 'Edit link'
  // instead.
  await finger.drag(cell('URL'), cell('URL'));
  await button('Edit link').tap();
  await write('/lamps');

  // The page goes at once, with the last letter.
  await page.reload();
  // Light was deleted, which leaves Workshop. Of nine tasks one was deleted and one is ticked: 1
  // of 8 is 12.5%, shown as 13%.
  const expected = ['Workshop', '13%', 'example.com/lamps'];
  await expect.poll(values).toEqual(expected);
  await button('Grid').last().tap();
  await button('New view').tap();
  await write('Again');
  await button('Done').last().tap();
  await button('Again').tap();
  await button('Done').tap();
  await expect.poll(values).toEqual(expected);
});
