import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, inject, test } from 'vitest';
import { Phone } from './phone.ts';

const address = inject('address');
let phone: Phone;
beforeEach(async () => {
  phone = await Phone.unpack();
  await phone.page.goto(address);
});
afterEach(() => phone.throwAway());

const startButton = (page: Page) => page.getByRole('button', { name: 'Start without an account' });
const firstPage = (page: Page) => page.getByText('Getting started');
const pathOf = (page: Page) => new URL(page.url()).pathname;

/** Signed in and at home. */
async function start(page: Page): Promise<void> {
  await startButton(page).tap();
  await firstPage(page).waitFor();
}

test('one tap leads home, and the next day opens there', async () => {
  await start(phone.page);
  expect(pathOf(phone.page)).toBe('/home');

  await phone.page.reload();
  await firstPage(phone.page).waitFor();

  await phone.restart();
  await phone.page.goto(address);
  await firstPage(phone.page).waitFor();
  expect(pathOf(phone.page)).toBe('/home');
});

test('who logs out and starts again is the same person with the same pages', async () => {
  const { page } = phone;
  await start(page);
  await page.goto(`${address}/settings`);
  await page.getByRole('button', { name: 'Log out' }).tap();
  await page.getByRole('dialog').getByText('Yes').tap();
  await start(page);
  expect(pathOf(page)).toBe('/home');
});

test('a second tab says that the app is open elsewhere, and takes over when the first is closed', async () => {
  const second = await phone.context.newPage();
  await startButton(phone.page).waitFor();
  await second.goto(address);
  await second.getByText('Velquist is open elsewhere').waitFor();
  await phone.page.close();
  await startButton(second).waitFor();
});

test('after the first visit the app opens without a network', async () => {
  const { page, context } = phone;
  await startButton(page).waitFor();
  await page.evaluate(() => navigator.serviceWorker.ready);
  await context.setOffline(true);
  await page.reload();
  await start(page);
});

test('back closes what is on top, and a reload stays on the page', async () => {
  const { page } = phone;
  await start(page);
  await page.getByRole('button', { name: 'Settings' }).tap();
  const logOut = page.getByRole('button', { name: 'Log out' });
  await logOut.tap();
  const dialog = page.getByRole('dialog');
  await dialog.waitFor();
  await page.goBack();
  await dialog.waitFor({ state: 'detached' });
  expect(pathOf(page)).toBe('/settings');

  await page.reload();
  await logOut.waitFor();
  await page.goBack();
  await firstPage(page).waitFor();
  expect(pathOf(page)).toBe('/home');

  await page.goto(`${address}/no-such-page?id=1`);
  await firstPage(page).waitFor();
});
