/*
 * Builds a page from a ticked task, a picture and a table, then checks two ways out of the app:
 * pasted into a bare editable page, and as it would be printed. The first blocks are pasted, the
 * table is made and filled with keys, and both checks read the same page. The phone has the dark
 * scheme, so that the light one on paper is a change that shows.
 */
import { afterEach, beforeEach, expect, inject, test } from 'vitest';
import { pasteBlocks } from './paste_blocks.ts';
import { type Phone, wholeBrowser, wideWindow } from './phone.ts';
import { phoneAtHome } from './phone_at_home.ts';
import { blockOf, textOf } from './screens/every_block.ts';

let phone: Phone;
beforeEach(async () => {
  phone = await phoneAtHome({ ...wideWindow, ...wholeBrowser, colorScheme: 'dark' });
});
afterEach(() => phone.throwAway());

test('a page with a task, a picture and a table is whole in another program, and on paper', async () => {
  const { page } = phone;
  const { keyboard } = page;
  await page.goto(inject('address'));
  await page.getByRole('button', { name: 'New page', exact: true }).click();
  await page.getByRole('textbox', { name: 'Text' }).and(page.locator(':focus')).waitFor();
  // A canvas without a size of its own is 300 by 150 pixels, whatever is drawn on it; hence the
  // width of 300 that the pasted picture must have.
  const url = await page.evaluate(() => {
    const canvas = document.createElement('canvas');
    canvas.getContext('2d')!.fillRect(0, 0, 99, 99);
    return canvas.toDataURL();
  });
  await page.evaluate(pasteBlocks, [
    textOf('todo_list', 'Boil water', { checked: true }),
    blockOf('image', { url }),
    textOf('paragraph', 'Leaves:'),
  ]);
  await page.getByRole('img', { name: 'Image' }).waitFor();
  await keyboard.press('Enter');
  await keyboard.type('/grid');
  await page.getByRole('option', { name: 'New grid', selected: true }).waitFor();
  await keyboard.press('Enter');
  await page.getByRole('gridcell').first().click();
  await keyboard.type('Assam');
  await keyboard.press('Enter');

  // The last keys went into the table. This click brings the focus back to the text, so that
  // Control+a takes the page's blocks and not the words of a cell.
  await page.getByRole('article').getByText('Boil water').click();
  await keyboard.press('Control+a');
  await keyboard.press('Control+c');
  const other = await page.context().newPage();
  await other.setContent('<body contenteditable></body>');
  const pasted = other.locator('body');
  await expect
    .poll(async () => {
      // Emptied before each try: a second paste on top of the first could leave two pictures, and
      // the count would never come back to 1.
      await pasted.fill('');
      await pasted.press('Control+v');
      return pasted.locator('img').count();
    })
    .toBe(1);
  // An image that could not be loaded has a natural width of 0, so this tells a real picture from
  // a broken one.
  expect(await pasted.locator('img').evaluate((image: HTMLImageElement) => image.naturalWidth)).toBe(300);
  expect(await pasted.getByRole('checkbox').isChecked()).toBe(true);
  // The cells of a row are run together, so three heads read `NameStatusDate`. The empty strings
  // are the table's two rows without words.
  expect(await pasted.getByRole('row').allTextContents()).toEqual(['NameStatusDate', 'Assam', '', '']);
  await other.close();

  await page.emulateMedia({ media: 'print' });
  const paper = await page.evaluate(() => {
    // Emulating print media changes the styles but sends no print events, so they are sent by
    // hand, and the page is read between them.
    window.dispatchEvent(new Event('beforeprint'));
    // biome-ignore lint/performance/useDomNodeTextContent: only what shows is on paper
    const { innerText } = document.body;
    window.dispatchEvent(new Event('afterprint'));
    return [innerText.replace(/\s+/g, ' ').trim(), getComputedStyle(document.body).colorScheme];
  });
  expect(paper).toEqual(['Boil water Leaves: Name Status Date Assam', 'light']);
});
