/*
 * Works in a new grid of three empty rows as on a computer: cells edited in popovers, rows added
 * by typing, moved, copied, deleted and undone. The hook makes the grid and sets `page`, which the
 * helpers read when called. Results are polled through what the cells say, since a change may be
 * drawn a moment after the key or click. Where a test reloads, it first waits for `settled`, then
 * reads the same cells again.
 */
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, inject, test } from 'vitest';
import { holdCoreLine, letCoreGoOn, makeCoreBusy } from './core_line.ts';
import { type Phone, wideWindow } from './phone.ts';
import { phoneAtHome } from './phone_at_home.ts';
import { settled } from './settled.ts';

let phone: Phone;
let page: Page;
beforeEach(async () => {
  phone = await phoneAtHome(wideWindow);
  page = phone.page;
  await holdCoreLine(page);
  await page.goto(inject('address'));
  await button('Add a page inside').click();
  await button('Grid').click();
  await page.getByRole('grid').waitFor();
});
afterEach(() => phone.throwAway());

const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
/**
 * Rows count from 1 without the header, which has `aria-rowindex` 1 itself: `cellAt(1, 2)` is the
 * second column of `aria-rowindex` 2.
 */
const cellAt = (row: number, column: number) =>
  page.locator(`[aria-rowindex="${row + 1}"] > [aria-colindex="${column}"]`);

test('with a mouse, options and dates are chosen beside their cells, and tell so after a reload', async () => {
  const width = await page
    .getByRole('main')
    .last()
    .evaluate((main) => main.clientWidth);
  expect(width).toBe(wideWindow.viewport.width);

  const status = page.getByRole('dialog', { name: 'Status' });
  await cellAt(1, 2).click();
  const [cell, popover] = [await cellAt(1, 2).boundingBox(), await status.boundingBox()];
  // From the lower edge of the cell to the upper edge of the popover. A cell at 100 that is 36
  // high, with a popover at 140, leaves a gap of 4.
  expect(popover!.y - cell!.y - cell!.height).toBeLessThan(8);
  await page.keyboard.type('Waiting');
  await page.keyboard.press('Enter');
  await status.waitFor({ state: 'detached' });
  await cellAt(1, 2).click();
  await button('Edit: Waiting').click();
  await page.getByRole('radio', { name: 'Green' }).click();
  // One Escape for the option's editor, which lies within the choice of a status, and one for that
  // choice.
  await page.keyboard.press('Escape');
  await page.keyboard.press('Escape');
  await status.waitFor({ state: 'detached' });

  await cellAt(2, 3).click();
  const date = page.getByRole('dialog', { name: 'Date' });
  await date.getByRole('switch', { name: 'Include time' }).click();
  // Months beside the one in sight are inert and can show today as well; a click needs a single
  // match.
  await date.locator(':not([inert]) > [aria-current="date"]').click();
  const time = date.getByRole('textbox', { name: 'hour' });
  await time.fill('9 pm');
  await time.press('Enter');
  await page.keyboard.press('Escape');
  await expect.poll(() => cellAt(2, 3).textContent()).toContain('09:00 PM');

  await settled(page);
  await page.reload();
  await expect.poll(() => cellAt(1, 2).textContent()).toBe('Waiting');
  await expect.poll(() => cellAt(2, 3).textContent()).toContain('09:00 PM');
});

/** What the first cells say, row by row. */
const rows = () =>
  page
    .locator('tr[aria-rowindex] > [aria-colindex="1"] > div')
    .evaluateAll((cells) => cells.map((cell) => cell.textContent));

test('a row is filled with keys alone, as fast as they come, however long the core takes', async () => {
  // The core is held before the row is asked for and let go after the last Tab. Whatever is typed
  // in between must find its cell without an answer from the core.
  await makeCoreBusy(page);
  await button('New row').click();
  // Each Tab goes one cell on: name, status, date. The third leaves the row and has to end in the
  // field for the next new row, where "Ben" is typed.
  for (const text of ['Anna', 'blue', '5/4/2031']) {
    await page.keyboard.type(text);
    await page.keyboard.press('Tab');
  }
  await letCoreGoOn(page);
  const newRow = page.getByRole('textbox', { name: 'New row' });
  await expect.poll(() => newRow.evaluate((field) => field === document.activeElement)).toBe(true);
  await page.keyboard.type('Ben');
  await page.keyboard.press('Enter');
  await expect.poll(rows).toEqual(['', '', '', 'Anna', 'Ben']);

  await settled(page);
  await page.reload();
  await expect.poll(rows).toEqual(['', '', '', 'Anna', 'Ben']);
  await expect.poll(() => cellAt(4, 2).textContent()).toBe('blue');
  // The month comes first in what was typed: 5/4 is the fourth of May.
  await expect.poll(() => cellAt(4, 3).textContent()).toBe('May 4, 2031');
});

test('a mouse moves a row by its handle alone, keys go through its menu, and the last key is undone for every type', async () => {
  await cellAt(1, 1).click();
  for (const name of ['A', 'B', 'C']) {
    // Enter goes on to the cell below, so the three names fill the three rows; after the last one
    // it adds no row.
    await page.keyboard.type(name);
    await page.keyboard.press('Enter');
  }
  await expect.poll(rows).toEqual(['A', 'B', 'C']);
  const { x, y, height } = (await cellAt(1, 1).boundingBox())!;
  const drag = async (from: number) => {
    await page.mouse.move(from, y + height / 2);
    await page.locator('tr[aria-rowindex="2"] > td[aria-hidden]').waitFor();
    await page.mouse.down();
    // With rows of one height, 2.6 heights below the top of the first row is just past the middle
    // of the third, so the row lands behind it. At a height of 40 the mouse goes from 20 to 104,
    // and the third row's middle is at 100.
    await page.mouse.move(from, y + 2.6 * height, { steps: 10 });
    await page.mouse.up();
    await settled(page);
  };
  // Pressed inside the cell, the same movement must leave the order alone. Ten pixels left of the
  // cell is the handle, which the mouse has to bring out first.
  await drag(x + 60);
  expect(await rows()).toEqual(['A', 'B', 'C']);
  await drag(x - 10);
  await expect.poll(rows).toEqual(['B', 'C', 'A']);
  await cellAt(1, 1).click();
  await page.keyboard.press('Escape');
  await page.keyboard.press('Shift+F10');
  await button('Open').and(page.locator(':focus')).waitFor();
  await page.keyboard.press('ArrowDown');
  await button('Move').and(page.locator(':focus')).waitFor();
  // Enter picks the row up and puts it down. From B, C, A, the first row goes down twice and up
  // once, which is one place in all: C, B, A.
  for (const key of ['Enter', 'ArrowDown', 'ArrowDown', 'ArrowUp', 'Enter']) await page.keyboard.press(key);
  await expect.poll(rows).toEqual(['C', 'B', 'A']);

  await cellAt(1, 2).click();
  await page.getByRole('dialog', { name: 'Status' }).waitFor();
  await page.keyboard.type('red');
  await page.keyboard.press('Tab');
  await expect.poll(() => cellAt(1, 2).textContent()).toBe('red');
  // Tab has taken the choice and gone one cell to the right, so the way back comes before Delete.
  await page.keyboard.press('ArrowLeft');
  await page.keyboard.press('Delete');
  await expect.poll(() => cellAt(1, 2).textContent()).toBe('');
  await page.keyboard.press('Control+z');
  await expect.poll(() => cellAt(1, 2).textContent()).toBe('red');
});

test('"undo" takes back the row that was made, copied or deleted last, and nothing that was there before', async () => {
  await cellAt(1, 1).click();
  for (const name of ['A', 'B', 'C']) {
    await page.keyboard.type(name);
    await page.keyboard.press('Enter');
  }
  await expect.poll(rows).toEqual(['A', 'B', 'C']);
  // Pressed once for each change. A step too many would take back one of the names typed above,
  // and the list would no longer be A, B, C.
  const undo = async () => {
    // A menu that has just closed still gives back the focus.
    await settled(page);
    await page.keyboard.press('Control+z');
    await expect.poll(rows).toEqual(['A', 'B', 'C']);
    await settled(page);
  };
  await button('New row').click();
  await page.locator('tr[aria-rowindex="5"] :focus').waitFor();
  await undo();
  for (const [action, after] of [
    ['Duplicate', ['A', 'B', 'B', 'C']],
    ['Delete', ['A', 'C']],
  ] as const) {
    await cellAt(2, 1).click();
    await page.keyboard.press('Escape');
    await page.keyboard.press('Shift+F10');
    await button(action).click();
    const question = page.getByRole('dialog', { name: /^Delete “B”/ });
    // Deleting asks first and names the row; copying doesn't ask.
    if (action === 'Delete') await question.getByRole('button', { name: action }).click();
    await expect.poll(rows).toEqual(after);
    // The shortcut goes to whatever has the focus, so the grid must have it again before `undo`
    // presses the keys.
    await page.locator('tr[aria-rowindex] :focus').waitFor();
    await undo();
  }
});
