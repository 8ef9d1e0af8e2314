/*
 * Drives a board by touch and keys and compares its columns and cards with what is expected.
 * Before each test a phone is made, a page inside the tree's item becomes a board, and the test
 * begins once the column Ungrouped is there; afterwards the phone is thrown away. The helpers work
 * on the `page` of the running test, so they can't be called before `beforeEach` has set it.
 * Checks poll `board`, since the screen follows a drop or a key with some delay, and a reload
 * tells what was stored from what was merely drawn.
 */
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, inject, test } from 'vitest';
import { Finger } from './finger.ts';
import type { Phone } from './phone.ts';
import { phoneAtHome } from './phone_at_home.ts';
import { pass, settled } from './settled.ts';
import { giveSoftKeyboard } from './soft_keyboard.ts';

let phone: Phone;
let page: Page;
let finger: Finger;
beforeEach(async () => {
  phone = await phoneAtHome();
  page = phone.page;
  finger = await Finger.on(page);
  await giveSoftKeyboard(page);
  await page.goto(inject('address'));
  await button('Add a page inside', page.getByRole('treeitem')).tap();
  await button('Board').tap();
  await column('Ungrouped').waitFor();
});
afterEach(() => phone.throwAway());

/**
 * The default for `within` is read at each call, so it follows the page of the running test.
 * `exact` matters: Playwright otherwise takes a name as a part and ignores case, and 'Group' would
 * also find 'Ungrouped' and 'New group'.
 */
const button = (name: string, within: Page | ReturnType<Page['getByRole']> = page) =>
  within.getByRole('button', { name, exact: true });
const column = (name: string) => page.getByRole('region', { name, exact: true });
const card = (name: string) => page.getByRole('listitem').getByRole('button', { name, exact: true });

/** Each column in sight with its cards, from start to end. */
const board = () =>
  page
    .getByRole('region')
    .evaluateAll((columns) =>
      columns.map((column) =>
        [column.ariaLabel, ...[...column.querySelectorAll('li')].map((card) => card.textContent)].join(' '),
      ),
    );

async function addCard(columnName: string, name: string): Promise<void> {
  // Playwright refuses to tap when several buttons match, so of those in the column the last is
  // taken.
  await button('New card', column(columnName)).last().tap();
  // `keyboard.type` writes to whatever has the focus, so the field has to be there first.
  await page.getByRole('textbox', { name: 'Name' }).waitFor();
  await page.keyboard.type(name);
  await button('Close').tap();
  await card(name).waitFor();
}

/**
 * The action is matched as a part of the button's name, unlike the names given to `button`.
 */
async function choose(columnName: string, action: string): Promise<void> {
  await button('Group', column(columnName)).tap();
  await page.getByRole('dialog', { name: 'Group' }).getByRole('button', { name: action }).tap();
}

/**
 * Returns when a first column is drawn. Others may still be on their way, so callers poll `board`.
 */
async function reload(): Promise<void> {
  await settled(page);
  await page.reload();
  await page.getByRole('region').first().waitFor();
}

/**
 * The second test renames 'To do' to 'Later', so either may be the column from which the scrolling
 * box is found: the parent of the list around it. `left` is handed over as an argument because the
 * function runs in the browser and can't see this scope.
 */
const scrollBoard = (left: number) =>
  column('To do')
    .or(column('Later'))
    .evaluate((column, left) => column.closest('ul')!.parentElement!.scrollTo({ left }), left);

test('cards are made, and carried to other columns, also beyond the edge of the screen', async () => {
  for (const name of ['A', 'B', 'C']) await addCard('Ungrouped', name);
  // A column without cards is its name alone, as 'To do' is here.
  await expect.poll(board).toEqual(['Ungrouped A B C', 'To do', 'In progress']);
  // Two quick ones move the two that are meant.
  await finger.drag(card('A'), button('To do'));
  await scrollBoard(0);
  await finger.drag(card('B'), button('To do'));
  // B was dropped after A and stands before it. The keys 0 and 1 are places in the list, so the
  // other columns aren't compared.
  await expect.poll(board).toMatchObject({ 0: 'Ungrouped C', 1: 'To do B A' });
  await scrollBoard(0);
  await addCard('Ungrouped', 'D');
  // Dropped on a card, D takes the place before it: 'D C'.
  await finger.drag(card('D'), card('C'));
  await reload();
  await expect.poll(board).toEqual(['Ungrouped D C', 'To do B A', 'In progress']);
  // Of the next column only the edge is in sight, and the board comes towards the card.
  await finger.drag(card('C'), button('To do'));
  await scrollBoard(0);
  await expect.poll(board).toMatchObject({ 0: 'Ungrouped D' });
});

test('a column is renamed, hidden, looked into, shown again and moved, and all of it stays', async () => {
  await addCard('Ungrouped', 'A');
  await button('To do', column('To do')).tap();
  await page.getByRole('textbox').fill('Later');
  // Beside the field.
  await page.touchscreen.tap(200, 600);
  await column('Later').waitFor();
  await choose('Ungrouped', 'Hide');
  await column('Ungrouped').waitFor({ state: 'detached' });
  await scrollBoard(0);
  await button('Ungrouped').tap();
  await button('Show Ungrouped').tap();
  await button('Yes').tap();
  await column('Ungrouped').waitFor();
  // Space picks the column up, the arrow carries it one place on, and Space puts it down:
  // Ungrouped goes from place 0 to place 1.
  await page.getByRole('listitem', { name: 'Ungrouped' }).focus();
  for (const key of ['Space', 'ArrowRight', 'Space']) {
    await page.keyboard.press(key);
    await pass(page, 100);
  }
  await expect.poll(board).toMatchObject({ 0: 'Later', 1: 'Ungrouped A' });
  await reload();
  await expect.poll(board).toMatchObject({ 0: 'Later', 1: 'Ungrouped A' });
  await column('Done').or(button('New group')).first().scrollIntoViewIfNeeded();
  await button('New group').tap();
  await page.keyboard.type('Waiting');
  // The name has been typed but not confirmed, and must still be in its field after the reload.
  await reload();
  await expect.poll(() => page.getByRole('textbox', { name: 'New group' }).inputValue()).toBe('Waiting');
  await button('Cancel').tap();
  // Cancelling must also forget the stored draft, or the field would be back in place of the
  // button.
  await reload();
  await button('New group').waitFor();
});
