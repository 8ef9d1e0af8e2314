/*
 * Plays through a device that runs out of room: a page is filled, the browser's quota for the app
 * is cut to one byte, and the app must still open, say that it can't save, and recover once a page
 * is deleted for good. The steps of the one test build on each other, so their order matters.
 */
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, inject, test } from 'vitest';
import { Phone } from './phone.ts';
import { settled } from './settled.ts';

const address = inject('address');
let phone: Phone;
let page: Page;
beforeEach(async () => {
  phone = await Phone.unpack();
  page = phone.page;
  await page.goto(address);
  await button('Start without an account').tap();
});
afterEach(() => phone.throwAway());

const button = (name: string, within: Pick<Page, 'getByRole'> = page) =>
  within.getByRole('button', { name, exact: true });
const notice = () => page.getByText('Not saved: no space left');
const pageOf = (word: string) => page.getByRole('treeitem', { name: word });

/** Lets the browser give the app so many bytes; with 1 it has none to spare. */
async function setRoom(quotaSize: number): Promise<void> {
  // Speaks the DevTools protocol, which only Chromium has.
  const browser = await phone.context.newCDPSession(page);
  await browser.send('Storage.overrideQuotaForOrigin', { origin: address, quotaSize });
}

/** Makes a page and fills it until there is enough. */
async function write(word: string, isEnough: () => Promise<boolean>): Promise<void> {
  await button('New page').tap();
  await page.getByRole('toolbar').waitFor();
  // Asks before it writes, so a condition that holds from the start writes nothing. Each round
  // adds the word 40,000 times, which makes 200,000 characters of "Milk ".
  while (!(await isEnough())) {
    await page.keyboard.insertText(`${word} `.repeat(4e4));
    await settled(page);
  }
}

async function goHome(): Promise<void> {
  await page.goto(address);
  await page.getByRole('treeitem', { name: 'Getting started' }).waitFor();
}

test('a full device opens, says what is wrong, and has room again once a page is deleted', async () => {
  let paragraphs = 0;
  // The count is compared before it rises: 0 to 3 write on and 4 stops, so four pieces are
  // written.
  await write('Milk', async () => paragraphs++ === 4);
  await setRoom(1);
  // Opening the app must work again and again without room, not just once.
  for (let times = 0; times < 3; times++) await goHome();
  await pageOf('Milk').tap();
  await page.getByRole('article').getByText('Milk Milk').waitFor();
  await goHome();

  // Some room was taken ahead.
  await write('Bread', () => notice().isVisible());
  await button('Back').tap();

  await button('More actions', pageOf('Milk')).tap();
  await button('Delete').tap();
  await button('Trash').tap();
  // Deleting in the trash asks first; the second "Delete" is the one in the dialog.
  await button('Delete', page.getByRole('listitem')).tap();
  await button('Delete', page.getByRole('dialog')).tap();
  await page.getByText('The trash is empty').waitFor();
  await button('Back').tap();

  await pageOf('Bread').tap();
  await page.getByRole('article').getByText('Bread Bread').waitFor();
  await notice().waitFor({ state: 'detached' });
});
