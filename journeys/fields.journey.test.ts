/*
 * Makes a table for a budget by tapping and typing, then changes its fields and checks that names,
 * options, formats and values survive. The table grows through one long test, so each step builds
 * on the fields made before it. Reloads in the middle of a form and a refused change of type are
 * the places where something could get lost. `makeField` and `cell` carry the steps that recur,
 * and both work on the `page` set before the test.
 */
import type { Locator, Page } from 'playwright-core';
import { afterEach, beforeEach, expect, inject, test } from 'vitest';
import type { Phone } from './phone.ts';
import { phoneAtHome } from './phone_at_home.ts';
import { makeCoreRefusable, refuse } from './refusing_core.ts';
import { settled } from './settled.ts';
import { giveSoftKeyboard } from './soft_keyboard.ts';

let phone: Phone;
let page: Page;
beforeEach(async () => {
  phone = await phoneAtHome();
  page = phone.page;
  await giveSoftKeyboard(page);
  await makeCoreRefusable(page);
  await page.goto(inject('address'));
});
afterEach(() => phone.throwAway());

const button = (name: string) => page.getByRole('button', { name, exact: true });
const field = (name: string) => page.getByRole('columnheader', { name, exact: true });
/** The first row's cell, once the table is scrolled to it. */
async function cell(name: string): Promise<Locator> {
  // The column's number is read from its header and then used to find the cell. Row 2 is the first
  // with data, since the header counts as row 1. A header with aria-colindex 3 leads to the cell
  // with 3 in that row.
  await field(name).scrollIntoViewIfNeeded();
  const column = await field(name).getAttribute('aria-colindex');
  return page.locator(`[aria-rowindex="2"] [aria-colindex="${column}"]`);
}

async function makeField(type: string, name: string, set = async () => {}): Promise<void> {
  await button('New property').tap();
  await button(type).tap();
  await page.getByRole('textbox', { name: 'Name' }).tap();
  await page.keyboard.type(name);
  // `set` runs while the new field is named but not yet saved, so it can choose a format or add
  // options in the open form.
  await set();
  await button('Save').tap();
  await field(name).waitFor();
}

test('a budget is made with the thumb alone, and its fields are changed without losing anything', async () => {
  await button('Add a page inside').first().tap();
  await button('Grid').tap();
  await makeField('Numbers', 'Cost', async () => {
    await button('Number format').tap();
    await page.getByRole('textbox', { name: 'Search' }).fill('eur');
    await page.getByRole('radio', { name: 'Euro' }).tap();
  });
  await makeField('Checkbox', 'Paid');
  await makeField('Select', 'Kind', async () => {
    for (const option of ['Food', 'Rent']) {
      await button('Add option').tap();
      await page.keyboard.type(option);
    }
    // The phone throws the page away while somebody looks for the next one.
    await settled(page);
    // The form isn't saved yet, but `makeField` goes on to tap "Save" in it. Name and options must
    // therefore come back after the reload.
    await page.reload();
  });
  await (await cell('Cost')).tap();
  await page.locator('input:focus').waitFor();
  // The comma is typed as a decimal sign: 1200,50 has to become €1,200.50 and not €120,050.
  await page.keyboard.type('1200,50');
  await page.keyboard.press('Enter');
  await settled(page);
  await page.reload();
  await (await cell('Cost')).getByText('€1,200.50').waitFor();

  await field('Kind').tap();
  await button('Edit property').tap();
  await page.getByRole('textbox', { name: 'Rent' }).fill('Home');
  await settled(page);
  await page.reload();
  // The same page is open again, and below it the table.
  await page.getByRole('textbox', { name: 'Home' }).waitFor();
  // The change of type fails this time. A message must appear, and the option "Food" must still be
  // there.
  await refuse(page, 'UpdateFieldType');
  await button('Property type').tap();
  await button('Date').tap();
  await page.getByRole('status').getByText(/\w/).waitFor();
  await page.getByRole('textbox', { name: 'Food' }).waitFor();
  await button('Back').tap();

  await field('Cost').tap();
  await button('Edit property').tap();
  await refuse(page);
  await button('Property type').tap();
  await button('Text').tap();
  // Waiting until the number format is gone makes sure that the field really became text before it
  // is turned back.
  await expect.poll(() => button('Number format').count()).toBe(0);
  await button('Property type').tap();
  await button('Numbers').tap();
  // The format has to be remembered through the time as text, and not fall back to a plain number.
  await page.getByText('Euro').waitFor();
  await button('Hide').tap();
  await page.keyboard.press('Escape');
  await button('Properties').tap();
  await page.getByRole('switch', { name: 'Cost' }).tap();
  await button('Back').last().tap();
  // The amount has now been through text, back to a number, and through hiding, and must read as
  // it did at first.
  await (await cell('Cost')).getByText('€1,200.50').waitFor();
});
