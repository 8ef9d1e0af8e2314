/*
 * Takes one row through its whole life on a phone with a soft keyboard: made, named, described,
 * left and found again, deleted. A fresh phone is opened on the packing list before the test and
 * thrown away after it; the helpers read the shared page when they are called, so they work only
 * once beforeEach has set it. Reloads in between show what was really stored.
 */
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, inject, test } from 'vitest';
import { Finger } from './finger.ts';
import type { Phone } from './phone.ts';
import { phoneAtHome } from './phone_at_home.ts';
import { settled } from './settled.ts';
import { giveSoftKeyboard, keyboardHeight } from './soft_keyboard.ts';

let phone: Phone;
let page: Page;
beforeEach(async () => {
  phone = await phoneAtHome();
  page = phone.page;
  await giveSoftKeyboard(page);
  await page.goto(inject('address'));
  await button('Show the pages inside').tap();
  await page.getByRole('treeitem', { name: 'Packing list' }).tap();
  await page.getByRole('grid').waitFor();
});
afterEach(() => phone.throwAway());

const button = (name: string) => page.getByRole('button', { name, exact: true });
const title = () => page.getByRole('heading').getByRole('textbox');
const notes = () => page.getByRole('article');
/**
 * A soft keyboard shrinks the visual viewport but not the window, so the difference tells that it
 * is open.
 */
const hasKeyboard = () => page.evaluate(() => window.visualViewport!.height < window.innerHeight);

test('a row is made, named, described and deleted on its own page', async () => {
  await button('Add a row').tap();
  await page.keyboard.type('Umbrella');
  await expect.poll(() => title().inputValue()).toBe('Umbrella');
  await notes().tap();
  await page.keyboard.type('The small one');
  // The toolbar stands on the keyboard.
  const lowerEnd = async () => {
    const { y, height } = (await page.getByRole('toolbar').boundingBox())!;
    return y + height;
  };
  await expect.poll(lowerEnd).toBe(844 - keyboardHeight);
  // The reload drops whatever is only in memory, so the changes have to be stored first.
  await settled(page);
  await page.reload();
  await notes().getByText('The small one').waitFor();
  await expect.poll(() => title().inputValue()).toBe('Umbrella');

  const finger = await Finger.on(page);
  // The swipe leads to the row before, Toothbrush, and must not bring up the keyboard; "Next row"
  // then leads back to Umbrella.
  await finger.swipe(notes(), 200);
  await expect.poll(() => title().inputValue()).toBe('Toothbrush');
  await settled(page);
  expect(await hasKeyboard()).toBe(false);
  await button('Next row').tap();
  await expect.poll(() => title().inputValue()).toBe('Umbrella');

  await notes().tap();
  await page.keyboard.type(' of both');
  await button('More').tap();
  await button('Delete').tap();
  await page
    .getByRole('dialog', { name: /Umbrella/ })
    .getByRole('button', { name: 'Delete' })
    .tap();
  await page.getByRole('status').getByText('Deleted').waitFor();
  await expect.poll(() => page.getByRole('gridcell', { name: 'Umbrella' }).count()).toBe(0);
  // Nothing waits to be stored any more, so that the browser lets the page go without a question.
  await settled(page);
  // The browser's question before leaving counts as a dialog too, so it would fail the test here.
  page.on('dialog', () => expect.unreachable());
  await page.reload();
  await page.getByRole('gridcell', { name: 'Toothbrush' }).waitFor();
});
