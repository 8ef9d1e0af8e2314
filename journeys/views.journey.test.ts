/*
 * A single journey gives one table a second view, removes that view again, and then shows the
 * table inside a text. Through all of it the number of rows is the measure: a row added in one
 * place must count in the others, and deleting a view must cost none. The core can be told to
 * refuse a request, which lets the test see a failed deletion before one that works.
 */
import type { Locator, Page } from 'playwright-core';
import { afterEach, beforeEach, expect, inject, test } from 'vitest';
import type { Phone } from './phone.ts';
import { phoneAtHome } from './phone_at_home.ts';
import { makeCoreRefusable, refuse } from './refusing_core.ts';
import { settled } from './settled.ts';
import { giveSoftKeyboard } from './soft_keyboard.ts';

const address = inject('address');
let phone: Phone;
let page: Page;
beforeEach(async () => {
  phone = await phoneAtHome();
  page = phone.page;
  await giveSoftKeyboard(page);
  await makeCoreRefusable(page);
  await page.goto(address);
});
afterEach(() => phone.throwAway());

const button = (name: string, within: Page | Locator = page) =>
  within.getByRole('button', { name, exact: true });
const sheet = (name: string) => page.getByRole('dialog', { name, exact: true });
const grid = () => page.getByRole('grid');
/**
 * The header is part of `aria-rowcount`, so a count of 5 means 4 rows.
 */
const countRows = async () => Number(await grid().getAttribute('aria-rowcount')) - 1;

test('a table gets a second view of its rows, and shows them in a text', async () => {
  await button('Add a page inside', page.getByRole('treeitem')).tap();
  await button('Grid').tap();
  // A card on the home screen has the same name.
  await grid().waitFor();
  await button('Grid').last().tap();
  await button('New view').tap();
  await page.keyboard.type('By room');
  await button('Done', sheet('New view')).tap();
  await button('By room').waitFor();
  await grid().getByRole('columnheader', { name: 'Status' }).waitFor();
  await button('New row').tap();
  await button('Close').tap();
  // A new table has three rows, and the one just made is the fourth.
  await expect.poll(countRows).toBe(4);

  await settled(page);
  await page.reload();
  await button('By room').tap();
  // Until this is lifted, deleting a view fails. The app must then say so and still list two
  // views, or the second `deleteView` would not find its sheet.
  await refuse(page, 'DeleteView');
  const deleteView = async () => {
    await button('More', sheet('2 views')).last().tap();
    await button('Delete').tap();
  };
  await deleteView();
  await page.getByRole('status').getByText(/\w/).waitFor();
  // Without a name nothing is refused any longer.
  await refuse(page);
  await deleteView();
  await page.getByRole('heading', { name: '1 view' }).waitFor();
  await button('Done').tap();
  await expect.poll(countRows).toBe(4);

  await button('Back').tap();
  await button('New page').tap();
  await page.getByRole('toolbar').waitFor();
  await button('Add').tap();
  await button('Linked grid').tap();
  await button('Grid', sheet('Linked grid')).tap();
  await expect.poll(countRows).toBe(4);
  // These words are typed without a tap, so the caret must stand in the text after the table was
  // put in.
  await page.keyboard.type('Below');
  await button('New row').tap();
  await button('Close').tap();
  // The row was made inside the text, and is the fifth of the same table.
  await expect.poll(countRows).toBe(5);
  await settled(page);
  await page.reload();
  await page.getByRole('article').getByText('Below').waitFor();
  await expect.poll(countRows).toBe(5);
  await button('Open menu').tap();
  await button('Open as a page').tap();
  await page.getByRole('heading', { name: 'View of Grid' }).waitFor();
});
