/*
 * Tries the actions on single blocks through the toolbar and its sheets, the way a finger would,
 * and reads the result from the drawn article. Each test begins with a phone that is ready for
 * typing, and the caret left by one step decides where the next one acts.
 */
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, test } from 'vitest';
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
const sheet = (name: string) => page.getByRole('dialog', { name });
const type = (text: string) => page.keyboard.type(text);
const text = () => page.locator('article').innerText();

/**
 * Waits until the sheet is gone, as it would otherwise take the next tap or key.
 */
async function add(name: string): Promise<void> {
  await button('Add').tap();
  await sheet('Add').getByRole('button', { name, exact: true }).tap();
  await sheet('Add').waitFor({ state: 'detached' });
}

/** Chooses in the sheet behind the three dots. */
async function act(name: string): Promise<void> {
  await button('Actions').last().tap();
  await sheet('Actions').getByRole('button', { name, exact: true }).tap();
  await sheet('Actions').waitFor({ state: 'detached' });
}

test('a callout gets its emoji and colour, which are there after a reload', async () => {
  await add('Callout');
  await type('Ring twice');
  await button('Emoji 📌').tap();
  await button('grinning face').first().tap();
  await button('Emoji 😀').waitFor();
  // Typed without a tap, so it also proves that the caret is back in the text after the choice of
  // an emoji.
  await type('!');
  await act('Color');
  await page.getByRole('radio', { name: 'Purple' }).tap();
  // The colour belongs to the element around the emoji, and is found by the new emoji's name.
  const ground = () =>
    button('Emoji 😀').evaluate((emoji) => getComputedStyle(emoji.parentElement!).backgroundColor);
  await expect.poll(ground).toBe('rgb(232, 224, 255)');
  await settled(page);
  await page.reload();
  await expect.poll(text).toBe('😀\nRing twice!');
  expect(await ground()).toBe('rgb(232, 224, 255)');
});

test('a block is copied and deleted, and gets lines around it', async () => {
  // Three hyphens turn into a dividing line, which is an `hr` in the article.
  await type('---');
  await act('Insert above');
  await type('above');
  await act('Insert below');
  await type('below');
  await act('Duplicate');
  // One line became two, so the actions still concern the divider after text was typed around it.
  // The two deletions then remove both.
  expect(await page.locator('article hr').count()).toBe(2);
  await act('Delete');
  await act('Delete');
  expect(await page.locator('article hr').count()).toBe(0);
  expect((await text()).trim()).toBe('above\nbelow');
  await page.locator('article').getByText('above').tap();
  // The keyboard lifts the toolbar.
  await settled(page);
  await button('Undo').tap();
  await page.locator('article hr').waitFor();
});
