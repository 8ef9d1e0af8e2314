/*
 * Takes one table through the life of its fields: inserted, named, given a type and a format,
 * copied, deleted and made anew, first by mouse and then by keys. It is a single long run in which
 * each part starts from the fields that the last one left, so the lists of headers in between show
 * where it went wrong. The reload at the end checks what was kept.
 */
import { afterEach, expect, inject, test } from 'vitest';
import { type Phone, wideWindow } from './phone.ts';
import { phoneAtHome } from './phone_at_home.ts';
import { settled } from './settled.ts';

let phone: Phone;
afterEach(() => phone.throwAway());

test('on a computer the fields of a table are set beside their names, with the mouse and with keys', async () => {
  phone = await phoneAtHome(wideWindow);
  const { page } = phone;
  const button = (name: string) => page.getByRole('button', { name, exact: true }).last();
  const field = (name: string) => page.getByRole('columnheader', { name, exact: true });
  const fields = () => page.getByRole('columnheader').allTextContents();
  await page.goto(inject('address'));
  await button('Add a page inside').click();
  await button('Grid').click();

  await field('Date').click();
  await button('Insert right').click();
  // The new one wants a name: the first letter takes the place of the one that it has.
  await page.getByRole('textbox', { name: 'Name' }).and(page.locator(':focus')).waitFor();
  await page.keyboard.type('Cos');
  // The window turns narrow and wide within one word. "Cos" and "ts" make "Costs" only if the same
  // field keeps both its focus and its text, without being marked again.
  await page.setViewportSize({ width: 600, height: 800 });
  await page.keyboard.type('ts');
  await page.setViewportSize(wideWindow.viewport);
  await button('Text').click();
  await page.getByRole('radio', { name: 'Numbers' }).click();
  await button('Number format, Number').click();
  await page.keyboard.type('eur');
  await page.getByRole('radio', { name: 'Euro' }).click();
  // The format is chosen before the copy is made, and two fields called "Costs" follow. That is
  // why the next step asks for the last one.
  await button('Duplicate').click();
  await expect.poll(fields).toEqual(['Name', 'Status', 'Date', 'Costs', 'Costs']);

  // From here on without the mouse.
  await field('Costs').last().focus();
  await page.keyboard.press('Enter');
  await page.getByRole('textbox', { name: 'Name' }).and(page.locator(':focus')).waitFor();
  await page.keyboard.type(' again');
  // The order of the controls matters here: four Tabs from the name must end on the one that
  // removes the field.
  for (const key of ['Tab', 'Tab', 'Tab', 'Tab', 'Enter']) await page.keyboard.press(key);
  await expect.poll(fields).toEqual(['Name', 'Status', 'Date', 'Costs']);
  await field('Status').focus();
  await page.keyboard.press('Enter');
  await button('Delete').focus();
  await page.keyboard.press('Enter');
  await page
    // The question has more behind "Status"; the field's editor is called just that.
    .getByRole('dialog', { name: /^Status ./ })
    .getByRole('button', { name: 'Delete' })
    .press('Enter');
  await expect.poll(fields).toEqual(['Name', 'Date', 'Costs']);
  await button('New property').press('Enter');
  await page.getByRole('textbox', { name: 'Name' }).and(page.locator(':focus')).waitFor();
  await page.keyboard.type('Shop');
  await page.keyboard.press('Enter');
  await field('Shop').and(page.locator(':focus')).waitFor();

  await settled(page);
  await page.reload();
  // A click needs exactly one match, so this also fails if the copy has come back.
  await field('Costs').click();
  await button('Edit property').click();
  await button('Number format, Euro').waitFor();
});
