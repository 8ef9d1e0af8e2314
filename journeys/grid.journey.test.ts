/*
 * Works on a grid, a table whose rows are pages, with fingers, keys and a soft keyboard. Before
 * each test a fresh phone opens the app and makes a grid inside the page in the tree; it starts
 * with three nameless rows and the fields Name, Status and Date. Most tests act through the
 * helpers and then compare `lines()`, the table's text from top to bottom, polling where the
 * change takes time. `refuse` makes the core turn down one kind of request until it is called
 * again, with another name or with none.
 */
import type { Locator, Page } from 'playwright-core';
import { afterEach, beforeEach, expect, inject, test } from 'vitest';
import { Finger } from './finger.ts';
import type { Phone } from './phone.ts';
import { phoneAtHome } from './phone_at_home.ts';
import { makeCoreRefusable, refuse } from './refusing_core.ts';
import { pass, settled } from './settled.ts';
import { giveSoftKeyboard, keyboardHeight } from './soft_keyboard.ts';

const address = inject('address');
let phone: Phone;
let page: Page;
let finger: Finger;
beforeEach(async () => {
  phone = await phoneAtHome();
  page = phone.page;
  finger = await Finger.on(page);
  await giveSoftKeyboard(page);
  await makeCoreRefusable(page);
  await page.goto(address);
  await button('Add a page inside', page.getByRole('treeitem')).tap();
  await button('Grid').tap();
  await grid().waitFor();
});
afterEach(() => phone.throwAway());

const button = (name: string, within: Page | Locator = page) =>
  within.getByRole('button', { name, exact: true });
const grid = () => page.getByRole('grid');
const field = (name: string) => page.getByRole('columnheader', { name, exact: true });
const cell = (name: string) => page.getByRole('gridcell', { name, exact: true });
/**
 * Row 0 is the header, whose cells are column headers and not grid cells, so the rows of data
 * begin at 1. Column 0 holds the name.
 */
const cellAt = (row: number, column: number) =>
  page.getByRole('row').nth(row).getByRole('gridcell').nth(column);
const focused = () => page.evaluate(() => document.activeElement?.textContent);

/** What the table says, line by line from the top. */
const lines = () =>
  page.getByRole('row').evaluateAll((rows) =>
    rows
      .sort((a, b) => Number(a.ariaRowIndex) - Number(b.ariaRowIndex))
      .map((row) =>
        [...row.children]
          .map((cell) => cell.textContent)
          .join(' ')
          .trim(),
      ),
  );

async function write(text: string, into: Locator): Promise<void> {
  await into.tap();
  // The cell becomes a text field only after the tap; keys sent before it has the focus would be
  // lost.
  await page.locator('textarea:focus').waitFor();
  await page.keyboard.type(text);
  await page.keyboard.press('Enter');
}

/** Writes behind a row's name, which opens its page. */
async function editName(cell: Locator, text: string): Promise<void> {
  await cell.tap();
  await page.getByRole('heading').getByRole('textbox').focus();
  // Puts the caret behind the name that is there, so "!" makes "A!" of "A".
  await page.keyboard.press('End');
  await page.keyboard.type(text);
}

async function writeName(text: string, cell: Locator): Promise<void> {
  // Closing the row's page leads back to the grid, where the next step can go on.
  await editName(cell, text);
  await button('Close').tap();
  await grid().waitFor();
}

/** Names rows that have no name: the caret is there as soon as they open. */
async function nameRows(...names: string[]): Promise<void> {
  for (const [index, name] of names.entries()) {
    // The first name goes to row 1, below the header.
    await cellAt(index + 1, 0).tap();
    await page.getByRole('heading').locator('textarea:focus').waitFor();
    await page.keyboard.type(name);
    await button('Close').tap();
    await grid().waitFor();
  }
  // Compares the whole table, so there must be as many names as rows, three in a new grid. Empty
  // cells vanish in the trimming: a row with just a name reads "A".
  await expect.poll(lines).toEqual(['Name Status Date', ...names]);
}

/** Adds a property that holds a text. */
async function addText(): Promise<void> {
  await button('New property').tap();
  await button('Text').tap();
  await button('Save').tap();
  await field('Text').waitFor();
}

async function reload(): Promise<void> {
  // What was changed last must have settled before the page goes, or the reload would test
  // something else.
  await settled(page);
  await page.reload();
  await grid().waitFor();
}

test('rows are made, named and moved with a finger, and stay so', async () => {
  await nameRows('A', 'B', 'C');
  // A row that is dragged down lands behind the one it is dropped on: A, B, C becomes B, C, A.
  await finger.drag(cell('A'), cell('C'));
  await expect.poll(lines).toEqual(['Name Status Date', 'B', 'C', 'A']);
  await button('New row').tap();
  await page.keyboard.type('D');
  await button('Close').tap();
  await cell('D').waitFor();
  // A hasty thumb taps twice, and wants one row. The button comes down with the keyboard.
  await settled(page);
  await finger.doubleTap(button('Add a row'));
  await page.keyboard.type('E');
  await expect.poll(() => page.getByRole('heading').getByRole('textbox').inputValue()).toBe('E');
  await settled(page);
  await page.reload();
  // The reload comes back to the row that was open, so it has to be closed before the table can be
  // read. A second row from the double tap would show as one more line.
  await button('Close').tap();
  await expect.poll(lines).toEqual(['Name Status Date', 'B', 'C', 'A', 'D', 'E']);
});

test('fields are moved, hidden, made and named, and their cells follow', async () => {
  await writeName('text', cellAt(1, 0));
  await field('Date').scrollIntoViewIfNeeded();
  await settled(page);
  // Dropped on a field to its left, Date takes that field's place and Status moves behind it.
  await finger.drag(field('Date'), field('Status'));
  await expect.poll(lines).toMatchObject(['Name Date Status', 'text', '', '']);
  await field('Date').tap();
  await button('Hide').tap();
  await expect.poll(lines).toMatchObject(['Name Status', 'text', '', '']);
  await addText();
  // With Date hidden, the new field is the third column after Name and Status, hence 2.
  await write('note', cellAt(1, 2));
  await field('Text').tap();
  await page.getByRole('textbox').fill('Notes');
  await page.keyboard.press('Enter');
  await reload();
  // The two spaces are right: "text", an empty Status and "note" are joined by one space each.
  await expect.poll(lines).toMatchObject(['Name Status Notes', 'text  note', '', '']);
  await button('Properties').tap();
  await page.getByRole('switch', { name: 'Date' }).tap();
  await button('Back').tap();
  // The reload has left the table at its last column.
  await field('Name').scrollIntoViewIfNeeded();
  // The note is missing from its line on purpose: with four fields its cell isn't in the table
  // until its column is scrolled into sight, which the last two steps do.
  await expect.poll(lines).toMatchObject(['Name Date Status Notes', 'text', '', '']);
  await field('Notes').scrollIntoViewIfNeeded();
  await cell('note').waitFor();
});

test('a text that is left at once is kept', async () => {
  await editName(cellAt(1, 0), 'ab');
  await settled(page);
  // Typed after the rest has settled and left without waiting, so this letter is lost if closing
  // doesn't save it.
  await page.keyboard.type('c');
  await button('Close').tap();
  await button('Back').tap();
  await page.getByRole('treeitem', { name: 'Grid' }).tap();
  await cell('abc').waitFor();
});

test('whoever comes back from new rows sees the last one, and the button for the next', async () => {
  // Counts on from the three rows that are there, which makes sixteen, more than the screen can
  // show.
  for (let row = 4; row <= 16; row++) {
    await settled(page);
    await button('Add a row').tap();
    await button('Close').tap();
  }
  // The upright screen is 844 pixels high, so the button's top must be more than 100 pixels above
  // its lower edge.
  await expect.poll(async () => (await button('New row').boundingBox())!.y).toBeLessThan(844 - 100);
});

test('the keyboard hides no cell that is written in', async () => {
  for (let row = 4; row <= 16; row++) {
    await button('New row').tap();
    await button('Close').tap();
  }
  await addText();
  // The last row, in the field added behind Name, Status and Date.
  await cellAt(16, 3).tap();
  const lowerEnd = async () => {
    const { y, height } = (await page.getByRole('textbox').boundingBox())!;
    return y + height;
  };
  await expect.poll(lowerEnd).toBeLessThan(844 - keyboardHeight);
  // With the phone on its side and the keyboard up, there is room for the cell alone.
  await page.keyboard.press('Enter');
  // Leaves 90 pixels above the keyboard. The field's lower end may be at 90 at most, which the
  // "less than 91" below allows for.
  await page.setViewportSize({ width: 844, height: keyboardHeight + 90 });
  await cellAt(16, 3).tap();
  await expect.poll(lowerEnd).toBeLessThan(91);
  const isInSight = () =>
    page.getByRole('textbox').evaluate((text) => {
      const { x, y, height } = text.getBoundingClientRect();
      // Asks what lies on top at two points of the field, 5 pixels inside its upper and lower
      // ends. A header or bar that covers either one would be found instead, which its position
      // alone doesn't tell.
      return [y + 5, y + height - 5].every((line) => document.elementFromPoint(x + 20, line) === text);
    });
  await expect.poll(isInSight).toBe(true);
});

test('keys walk through the cells, write in them and move rows', async () => {
  await nameRows('A', 'B', 'C');
  await addText();
  await cellAt(1, 0).focus();
  await page.keyboard.press('Control+Home');
  // Goes down a row and to its last cell, the new text field, and opens it for writing.
  for (const key of ['ArrowDown', 'End', 'Enter']) await page.keyboard.press(key);
  await page.locator('textarea:focus').waitFor();
  for (const key of ['2', 'Enter']) await page.keyboard.press(key);
  await cell('2').waitFor();
  for (const key of ['ArrowDown', 'Home']) await page.keyboard.press(key);
  expect(await focused()).toBe('C');
  // Space picks up C, each arrow carries it one row up and Enter puts it down: A, B, C becomes C,
  // A, B. The pause lets each step take effect before the next key.
  for (const key of ['Space', 'ArrowUp', 'ArrowUp', 'Enter']) {
    await page.keyboard.press(key);
    await pass(page, 100);
  }
  await expect.poll(lines).toEqual(['Name Status Date Text', 'C', 'A', 'B']);
  // Escape gives the move up: the row returns to its place and keeps the focus.
  for (const key of ['Space', 'ArrowDown', 'Escape']) {
    await page.keyboard.press(key);
    await pass(page, 100);
  }
  expect(await lines()).toEqual(['Name Status Date Text', 'C', 'A', 'B']);
  expect(await focused()).toBe('C');
});

test('what the core refuses is said, and what was typed stays', async () => {
  await nameRows('A', 'B', 'C');
  await refuse(page, 'UpdateCell');
  await editName(cell('A'), '!');
  // Any word will do: the test asks that something is said, not how it is worded.
  await page.getByRole('status').getByText(/\w/).first().waitFor();
  // Lifts the refusal, so that closing can save the "!" that is still in the field.
  await refuse(page);
  await button('Close').tap();
  await cell('A!').waitFor();
  await refuse(page, 'MoveRow');
  await finger.drag(cell('A!'), cell('C'));
  await refuse(page, 'CreateRow');
  await button('New row').tap();
  // Nothing visible marks a change that doesn't come, so the test waits for quiet and then reads
  // once.
  await settled(page);
  expect(await lines()).toEqual(['Name Status Date', 'A!', 'B', 'C']);
});

test('a table that can’t be opened says why, and opens on the next try', async () => {
  await page.addInitScript(() => {
    // Has to be set by a script that runs before the app's own on each load: the table is asked
    // for while the page opens, too early for `refuse`.
    window.refusedRequest = 'GetDatabase';
  });
  await settled(page);
  await page.reload();
  await page.getByRole('alert').getByText(/\w/).first().waitFor();
  await refuse(page);
  await button('Try again').tap();
  await grid().waitFor();
});
