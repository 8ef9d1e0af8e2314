/*
 * Follows one row opened as a page: its name, icon, a new property, a status, the order of its
 * properties and its notes. Several texts are typed while the window changes its width, so focus
 * and caret have to survive the change of layout. After a reload the same things are read again,
 * and at the end an ordinary page gets the same treatment.
 */
import { afterEach, beforeEach, expect, inject, test } from 'vitest';
import { type Phone, wideWindow } from './phone.ts';
import { phoneAtHome } from './phone_at_home.ts';
import { settled } from './settled.ts';

let phone: Phone;
beforeEach(async () => {
  phone = await phoneAtHome(wideWindow);
});
afterEach(() => phone.throwAway());

test('on a computer a row gets a name, an icon and its own order, while the window becomes narrow and wide', async () => {
  const { page } = phone;
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  const property = (name: string) => page.getByRole('group', { name, exact: true });
  // The labels are read in the order of the document, so this is the order in which the properties
  // stand.
  const order = () =>
    page
      .getByRole('listitem')
      .getByRole('group')
      .evaluateAll((all) => all.map((group) => group.ariaLabel));
  const title = () => page.getByRole('heading').getByRole('textbox');
  const notes = () => page.getByRole('article');
  /** What opens beside a thing begins with its text field. */
  const hasFocus = () => page.getByRole('dialog').getByRole('textbox').and(page.locator(':focus')).waitFor();
  /** The window becomes narrow in the middle of the word, and wide again. */
  const type = async (word: string) => {
    // "Lamps" goes in as "La" wide, "mp" narrow and "s" wide again. Nothing is clicked in between,
    // so a lost focus shows as missing letters.
    await page.keyboard.type(word.slice(0, 2));
    await page.setViewportSize({ width: 600, height: 800 });
    await page.keyboard.type(word.slice(2, 4));
    await page.setViewportSize(wideWindow.viewport);
    await page.keyboard.type(word.slice(4));
  };

  await page.goto(inject('address'));
  await button('Add a page inside').click();
  await button('Grid').click();
  await page.getByRole('gridcell').first().hover();
  await button('Open').click();
  await page.locator('h1 :focus').waitFor();
  await page.waitForURL('**/MobileRowDetailPage?*');
  // Kept to compare later: turning narrow and wide must not lead to another address.
  const address = page.url();
  await type('Lamps');
  await expect.poll(() => title().inputValue()).toBe('Lamps');

  await button('Add icon').click();
  await hasFocus();
  await page.keyboard.type('light bulb');
  await button('light bulb').click();
  await button('Page icon 💡').waitFor();

  await button('New property').click();
  await hasFocus();
  await page.keyboard.type('Shop');
  await page.keyboard.press('Enter');
  await property('Shop').getByRole('textbox').click();
  await type('Lindt');
  await expect.poll(() => property('Shop').getByRole('textbox').inputValue()).toBe('Lindt');

  await property('Status').getByRole('button').last().click();
  await hasFocus();
  await page.keyboard.type('Soon');
  await page.keyboard.press('Enter');
  await page.keyboard.press('Escape');
  await property('Status').getByText('Soon').waitFor();

  await button('Shop').focus();
  // A new property comes last, so Shop starts at place 3 and one step up makes it 2: Status, Shop,
  // Date.
  for (const [key, heard] of [
    ['Space', 'Picked up Shop'],
    ['ArrowUp', 'Shop is now at place 2'],
    ['Space', 'Put down Shop'],
  ] as const) {
    await page.keyboard.press(key);
    // `attached` is enough, because a message meant for screen readers need not be visible.
    await page.getByText(heard).waitFor({ state: 'attached' });
  }
  await expect.poll(order).toEqual(['Status', 'Shop', 'Date']);

  await notes().click();
  await type('Six of them');
  await settled(page);
  expect(page.url()).toBe(address);
  await page.reload();
  await notes().getByText('Six of them', { exact: true }).waitFor();
  await button('Page icon 💡').waitFor();
  await expect.poll(() => title().inputValue()).toBe('Lamps');
  await expect.poll(order).toEqual(['Status', 'Shop', 'Date']);

  // Nothing is open above the row now, so Escape leaves the row itself and returns to the grid.
  await page.keyboard.press('Escape');
  await page.waitForURL('**/grid?*');
  await button('Back').click();
  await page.getByRole('treeitem', { name: 'Getting started' }).click();
  await page.getByRole('article').getByText('Welcome').first().click();
  // The click lands somewhere within the text; End takes the caret behind its last letter, so that
  // the blank and the word follow it.
  await page.keyboard.press('End');
  await type(' everyone');
  await page
    .getByRole('article')
    .getByText(/ everyone/)
    .waitFor();
});
