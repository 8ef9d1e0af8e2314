/*
 * These tests move tables between pages by cutting, copying and pasting, and check whose rows a
 * pasted table shows. Before each test a page is made with a line of text, a table with “Milk” in
 * its first row, and the line “Behind Milk”. The helpers look up `page` at each call, so a test
 * that assigns another tab to it sends all of them there. The lines behind the tables matter:
 * `goBehind` uses them to bring the caret out of a table and back into the text.
 */
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, inject, test } from 'vitest';
import { type Phone, wideWindow } from './phone.ts';
import { phoneAtHome } from './phone_at_home.ts';
import { settled } from './settled.ts';

let phone: Phone;
let page: Page;
beforeEach(async () => {
  phone = await phoneAtHome({ ...wideWindow, permissions: ['clipboard-read', 'clipboard-write'] });
  page = phone.page;
  await page.goto(inject('address'));
  await newPage();
  await page.keyboard.type('The list');
  await press('Enter');
  await newGrid('Milk');
});
afterEach(() => phone.throwAway());

const press = async (...keys: string[]) => {
  for (const key of keys) await page.keyboard.press(key);
};
const button = (name: string) => page.getByRole('button', { name, exact: true });
const article = () => page.getByRole('article');
const grid = () => article().getByRole('grid');
/**
 * Keys go to whatever has the focus, so typing must wait until the text itself has it.
 */
const inText = () => page.getByRole('textbox', { name: 'Text' }).and(page.locator(':focus')).waitFor();

async function newPage(): Promise<void> {
  await button('New page').click();
  await inText();
}

/** Adds a table where the caret is, with a word in its first cell and a line behind it. */
async function newGrid(word: string): Promise<void> {
  await page.keyboard.type('/grid');
  // Enter takes the selected option, so it is pressed only once the list has come to this one.
  await page.getByRole('option', { name: /New grid/, selected: true }).waitFor();
  await press('Enter');
  await grid().waitFor();
  await inText();
  await page.keyboard.type(`Behind ${word}`);
  await write(0, word);
}

async function write(row: number, word: string): Promise<void> {
  // Row 0 on the screen is the header, so `write(1, …)` clicks the third row, the second with
  // data.
  await grid()
    .getByRole('row')
    .nth(row + 1)
    .getByRole('gridcell')
    .first()
    .click();
  await page.keyboard.type(word);
  await press('Enter', 'Escape');
  await grid().getByText(word, { exact: true }).waitFor();
}

async function goBehind(word: string): Promise<void> {
  await article().getByText(`Behind ${word}`, { exact: true }).click();
  await inText();
}

const pages = () => page.getByRole('tree').getByRole('treeitem');

test('a table that was cut lives on when the row and the page that it came from are gone', async () => {
  await grid().getByRole('gridcell').first().hover();
  await button('Open').click();
  await page.getByRole('article', { name: 'Notes' }).click();
  await inText();
  await newGrid('Oats');
  await goBehind('Oats');
  await press('Control+a', 'Control+x');

  // From here on all helpers work in the new tab, which gets the table from the clipboard alone.
  page = await phone.context.newPage();
  await page.goto(inject('address'));
  await button('Open here').click();
  await newPage();
  await press('Control+v');
  await grid().getByText('Oats', { exact: true }).waitFor();

  await button('Back').click();
  // The newest page is first in the tree. The second is the one that holds “Milk”, and with it the
  // row in whose notes “Oats” was made.
  await pages().nth(1).getByRole('button', { name: 'More actions' }).click();
  await button('Delete').click();
  await button('Trash').click();
  await button('Delete all').click();
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click();
  await page.getByText('The trash is empty').waitFor();
  await button('Back').click();
  await pages().first().click();
  await grid().getByText('Oats', { exact: true }).waitFor();
});

test('a copy has rows of its own, also when it was undone and done again', async () => {
  await goBehind('Milk');
  await press('Control+a', 'Control+c');
  await button('Back').click();
  await newPage();
  await press('Control+v');
  await grid().getByText('Milk', { exact: true }).waitFor();
  await write(1, 'Bread');
  await goBehind('Milk');
  // One undo must take away the whole pasted table, although “Bread” was written into it later.
  await press('Control+z');
  await grid().waitFor({ state: 'detached' });
  // Redo has to bring back the same copy. A fresh one made from the clipboard would lack “Bread”.
  await press('Control+Shift+z');
  await grid().getByText('Bread', { exact: true }).waitFor();
  await settled(page);
  await page.reload();
  await grid().getByText('Bread', { exact: true }).waitFor();

  await button('Back').click();
  await pages().nth(1).click();
  await grid().getByText('Milk', { exact: true }).waitFor();
  // `count` doesn't wait, so it is asked only after “Milk” shows that the table is drawn.
  expect(await grid().getByText('Bread', { exact: true }).count()).toBe(0);
});
