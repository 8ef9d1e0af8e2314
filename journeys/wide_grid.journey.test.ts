import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, inject, test } from 'vitest';
import { type Phone, wideWindow } from './phone.ts';
import { phoneAtHome } from './phone_at_home.ts';
import { settled } from './settled.ts';

let phone: Phone;
let page: Page;
beforeEach(async () => {
  phone = await phoneAtHome(wideWindow);
  page = phone.page;
  await page.goto(inject('address'));
});
afterEach(() => phone.throwAway());

const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
const cellAt = (row: number, column: number) =>
  page.locator(`[aria-rowindex="${row + 1}"] > [aria-colindex="${column}"]`);

test('with a mouse, options and dates are chosen beside their cells, and tell so after a reload', async () => {
  await button('Add a page inside').click();
  await button('Grid').click();
  await page.getByRole('grid').waitFor();
  const width = await page
    .getByRole('main')
    .last()
    .evaluate((main) => main.clientWidth);
  expect(width).toBe(wideWindow.viewport.width);

  const status = page.getByRole('dialog', { name: 'Status' });
  await cellAt(1, 2).click();
  const [cell, popover] = [await cellAt(1, 2).boundingBox(), await status.boundingBox()];
  expect(popover!.y - cell!.y - cell!.height).toBeLessThan(8);
  await page.keyboard.type('Waiting');
  await page.keyboard.press('Enter');
  await status.getByRole('checkbox', { name: 'Waiting' }).waitFor();
  await button('Edit: Waiting').click();
  await page.getByRole('radio', { name: 'Green' }).click();
  await page.keyboard.press('Escape');
  await page.keyboard.press('Escape');
  await status.waitFor({ state: 'detached' });

  await cellAt(2, 3).click();
  const date = page.getByRole('dialog', { name: 'Date' });
  await date.getByRole('switch', { name: 'Include time' }).click();
  await date.locator(':not([inert]) > [aria-current="date"]').click();
  const time = date.getByRole('textbox');
  await time.fill('9 pm');
  await time.press('Enter');
  await page.keyboard.press('Escape');
  await expect.poll(() => cellAt(2, 3).textContent()).toContain('09:00 PM');

  await settled(page);
  await page.reload();
  await expect.poll(() => cellAt(1, 2).textContent()).toBe('Waiting');
  await expect.poll(() => cellAt(2, 3).textContent()).toContain('09:00 PM');
});
