/*
 * Damages or clears what the app has stored and checks what people are told and what they get
 * back. Three tests spoil the store through `spoilStore` before they look at the app, with damage
 * of different place and size; the last clears the browser's data while a page is open. Downloads
 * are awaited from before the tap that starts them, as they could otherwise be missed.
 */
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, inject, test } from 'vitest';
import type { Phone } from './phone.ts';
import { phoneAtHome } from './phone_at_home.ts';
import { settled } from './settled.ts';
import { spoilStore } from './spoil_store.ts';

const address = inject('address');
let phone: Phone;
let page: Page;
beforeEach(async () => {
  phone = await phoneAtHome();
  page = phone.page;
});
afterEach(() => phone.throwAway());

const button = (name: string) => page.getByRole('button', { name, exact: true });
/**
 * This page's item in the tree is the sign that pages can be read.
 */
const firstPage = () => page.getByRole('treeitem', { name: 'Getting started' });

const spoil = (position: number, size: number) => spoilStore(page, address, position, size);

test('what is readable of a damaged store comes back, and its file is saved and removed', async () => {
  // Only the list of the tables is lost.
  await spoil(4096, 8192);
  await page.getByText('Some of your pages are damaged').waitFor();
  const saved = page.waitForEvent('download');
  await button('Save the damaged file').tap();
  expect((await saved).suggestedFilename()).toMatch(/^velquist_damaged/);
  await button('Carry over what is readable').tap();
  // The message is there before the pages, and may go before they have come.
  await page.getByText('All that was still readable is here again').waitFor();
  await firstPage().waitFor();

  // The damaged file is kept after the pages have been carried over, until it is removed here.
  await page.goto(`${address}/settings`);
  await page.getByText('Damaged file').waitFor();
  const savedAgain = page.waitForEvent('download');
  await page.getByRole('button', { name: 'Save to this device' }).tap();
  await savedAgain;
  await button('Remove').tap();
  // The page beneath has a Remove button of its own, so the one that confirms is looked for inside
  // the dialog.
  await page.getByRole('dialog').getByText('Remove', { exact: true }).tap();
  await page.getByRole('heading', { name: 'Damaged file' }).waitFor({ state: 'detached' });
});

test('where nothing is readable, nobody is told that their pages are back', async () => {
  // Begins where the damage of the first test begins, but is so long that no page survives.
  await spoil(4096, 10_000_000);
  await button('Carry over what is readable').tap();
  await page.getByText('None of your pages could be read').waitFor();
  await button('Start without an account').waitFor();
});

// The place is 4096 + 30 × 8192 + 4000 = 253,856, and just 16 bytes are hit.
test('damage that nobody would notice is told of while the app is used', async () => {
  // In the midst of a page, where nothing stands.
  await spoil(4096 + 30 * 8192 + 4000, 16);
  // The app opens with its pages as usual, and the question comes up over them.
  await firstPage().waitFor();
  const question = page.getByRole('dialog').filter({ hasText: 'Some of your pages are damaged' });
  await question.waitFor();
  await question.getByText('Carry over what is readable').tap();
  await page.getByText('All that was still readable is here again').waitFor();
  await firstPage().waitFor();
});

test('whoever clears the browser’s data under the open app can have all of it back', async () => {
  await page.goto(address);
  await button('New page').tap();
  await page.getByRole('toolbar').waitFor();
  await page.keyboard.insertText('Milk');
  await settled(page);
  const browser = await phone.context.newCDPSession(page);
  // Takes away everything the browser has stored for the app, while the open page still holds its
  // text in memory.
  await browser.send('Storage.clearDataForOrigin', { origin: address, storageTypes: 'all' });
  // Written after the clearing, so that text from before and after it has to be saved again.
  await page.keyboard.insertText(' and bread');
  await settled(page);
  await button('Back').tap();
  await button('Save them again').tap();
  await page.getByText('Your pages are saved on this device again.').waitFor();

  // Opening the app anew leaves its memory behind, so 'Milk and bread' can come from the store
  // alone.
  await page.goto(address);
  await page.getByRole('treeitem', { name: 'Milk and bread' }).tap();
  await page.getByRole('article').getByText('Milk and bread').waitFor();
});
