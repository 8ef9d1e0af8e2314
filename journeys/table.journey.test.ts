/*
 * One long journey follows a single table in a text, driven by taps and the on-screen tools of a
 * phone. The steps share their state: each starts from the table and the caret that the step
 * before left behind, so none can be moved or dropped alone. Changes go through `act`, which works
 * on the row or column of the caret, and `rows` reads the whole table back for comparison. Polling
 * bridges the time until a change is drawn, and a reload in the middle shows what was stored.
 */
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { Finger } from './finger.ts';
import type { Phone } from './phone.ts';
import { phoneWriting } from './phone_writing.ts';
import { settled } from './settled.ts';

let phone: Phone;
let page: Page;
beforeEach(async () => {
  phone = await phoneWriting();
  page = phone.page;
});
afterEach(() => phone.throwAway());

const button = (name: string) => page.getByRole('button', { name, exact: true });
/** Also beneath an open sheet, where no screen reader sees it. */
const cell = (text: string) => page.locator('[role="cell"]').filter({ hasText: new RegExp(`^${text}$`) });
/**
 * Computed colours come back as `rgb()` or `rgba()`, however the colour was chosen, so the tests
 * compare with that form.
 */
const colorOf = (text: string) => cell(text).evaluate((element) => getComputedStyle(element).backgroundColor);

/** The words row by row. */
const rows = () =>
  page
    .getByRole('row')
    .evaluateAll((all) => all.map((row) => [...row.children].map((one) => one.textContent).join(', ')));

/** Chooses in the menu of the caret's row or column. */
async function act(line: 'Row' | 'Column', name: string): Promise<void> {
  await button(`${line} actions`).tap();
  const sheet = page.getByRole('dialog', { name: 'Actions' });
  await sheet.getByRole('button', { name, exact: true }).tap();
  // Without this wait the next tap could meet the sheet that is still closing.
  await sheet.waitFor({ state: 'detached' });
}

test('a thumb makes a table, fills it, and changes its rows, columns, colours and widths', async () => {
  await button('Add').tap();
  await button('Simple table').tap();
  await page.getByRole('dialog', { name: 'Add' }).waitFor({ state: 'detached' });
  await page.keyboard.type('Box');
  for (const [at, text] of ['Room', 'Lamps', 'North'].entries()) {
    // Cell 0 already holds “Box”, typed where the caret stood when the table was made, so the
    // words go into cells 1 to 3.
    await page
      .getByRole('cell')
      .nth(at + 1)
      .tap();
    await page.keyboard.type(text);
  }
  expect(await rows()).toEqual(['Box, Room', 'Lamps, North']);

  await button('Add row after').tap();
  await button('Add column after').tap();
  await expect.poll(rows).toEqual(['Box, Room, ', 'Lamps, North, ', ', , ']);
  // The caret is still in the cell of “North”, so column 2 is doubled and the new row lands above
  // “Lamps”.
  await act('Column', 'Duplicate');
  await act('Row', 'Add before');
  await expect.poll(rows).toEqual(['Box, Room, Room, ', ', , , ', 'Lamps, North, North, ', ', , , ']);
  // Only one of the two equal columns is emptied, which shows that the copy has cells of its own.
  await act('Column', 'Clear content');
  await expect.poll(rows).toEqual(['Box, , Room, ', ', , , ', 'Lamps, , North, ', ', , , ']);
  await act('Column', 'Delete');
  // The column with the caret was just deleted, so the caret is set anew before the row is
  // changed.
  await cell('North').tap();
  // Doubling a row and deleting one of the two leaves the table as it was.
  await act('Row', 'Duplicate');
  await act('Row', 'Delete');
  const filled = ['Box, Room, ', ', , ', 'Lamps, North, ', ', , '];
  await expect.poll(rows).toEqual(filled);

  const widthOf = async (text: string) => Math.round((await cell(text).boundingBox())!.width);
  const narrow = await widthOf('North');
  await act('Column', 'Width of column 2');
  // One step back and two forth make one step wider, 20 pixels in all.
  await button('Narrower').tap();
  await button('Wider').tap();
  await button('Wider').tap();
  await expect.poll(() => widthOf('North')).toBe(narrow + 20);
  await button('Close').tap();
  await page.getByRole('dialog').waitFor({ state: 'detached' });

  await act('Row', 'Background color');
  await page.getByRole('radio', { name: 'Lime' }).tap();
  await expect.poll(() => colorOf('Lamps')).toBe('rgb(245, 255, 220)');
  await button('Back').tap();
  await page.getByRole('dialog', { name: 'Actions' }).getByRole('button', { name: 'Background color' }).tap();
  await page.getByLabel('Hex value').fill('FF0000');
  await page.getByLabel('Opacity').fill('50');
  await page.keyboard.press('Enter');
  // Half of 255 is 127.5. An alpha of 127 in 255 is written as 0.498, so 0.5 would not match here.
  const red = 'rgba(255, 0, 0, 0.498)';
  await expect.poll(() => colorOf('Lamps')).toBe(red);
  await page.keyboard.press('Escape');
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  // The keyboard comes back, and may move the table.
  await settled(page);

  const width = async () => Math.round((await cell('North').boundingBox())!.width);
  const before = await width();
  const finger = await Finger.on(page);
  await finger.swipe(page.locator('[data-handle="width"]'), 30);
  await expect.poll(width).toBe(before + 30);

  await settled(page);
  await page.reload();
  await expect.poll(rows).toEqual(filled);
  expect(await colorOf('Lamps')).toBe(red);
  expect(await width()).toBe(before + 30);

  await cell('Room').tap();
  await act('Row', 'Delete');
  // “Room” is in the first row, so all rows but that one remain.
  await expect.poll(rows).toEqual(filled.slice(1));
  await button('Undo').tap();
  await expect.poll(rows).toEqual(filled);
  await button('Actions').tap();
  await page.getByRole('dialog', { name: 'Actions' }).getByRole('button', { name: 'Delete' }).tap();
  await expect.poll(rows).toEqual([]);
});
