/*
 * Opens the built app on phones in different states and checks that people get to their pages, or
 * are told why not and can try again. A test begins with a new phone or, mostly through
 * `openAgain`, with one on which somebody is at home. Most obstacles are put in place before the
 * app is opened, by blocking a file or through the browser's debugging protocol, and are lifted
 * before the next try. The locators take a page, since some tests go on with a second tab or a
 * restarted phone.
 */
import type { Page } from 'playwright-core';
import { afterEach, expect, inject, test } from 'vitest';
import { Phone } from './phone.ts';
import { phoneAtHome } from './phone_at_home.ts';
import { settled } from './settled.ts';

const address = inject('address');
let phone: Phone;
afterEach(() => phone.throwAway());

const startButton = (page: Page) => page.getByRole('button', { name: 'Start without an account' });
const firstPage = (page: Page) => page.getByRole('treeitem', { name: 'Getting started' });
const tryAgain = (page: Page) => page.getByRole('button', { name: 'Try again' });
/** The address follows what is on screen a moment later. */
const isAt = (page: Page, path: string) => expect.poll(() => new URL(page.url()).pathname).toBe(path);

/** Opens the app on a phone that has started it before. */
async function openAgain(): Promise<Page> {
  // Set before the app is opened, so that the phone is thrown away also when the start fails.
  phone = await phoneAtHome();
  await phone.page.goto(address);
  await firstPage(phone.page).waitFor();
  return phone.page;
}

test('one tap leads home, and the next day opens there', async () => {
  phone = await Phone.unpack();
  const { page } = phone;
  await page.goto(address);
  await startButton(page).tap();
  await firstPage(page).waitFor();
  await isAt(page, '/home');
  await firstPage(page).tap();
  await expect.poll(() => page.title()).toBe('Getting started');
  await page.goBack();
  await expect.poll(() => page.title()).toBe('Velquist');
  await page.reload();
  await firstPage(page).waitFor();

  // From here on `phone.page` is read afresh, as the `page` from above is from before the restart.
  await phone.restart();
  await phone.page.goto(address);
  await firstPage(phone.page).waitFor();
  await isAt(phone.page, '/home');
});

test('who logs out and starts again is the same person with the same pages', async () => {
  const page = await openAgain();
  await page.getByRole('button', { name: 'New page' }).tap();
  await page.getByRole('button', { name: 'Back' }).tap();
  const ownPage = page.getByRole('treeitem', { name: 'Untitled' });
  await ownPage.waitFor();

  await page.getByRole('button', { name: 'Settings' }).tap();
  await page.getByRole('button', { name: 'Log out' }).tap();
  await page.getByRole('dialog').getByText('Yes').tap();
  await startButton(page).waitFor();
  await settled(page);
  // Tries the history that the log-out may have left ahead. It must not lead past the start
  // button, which is tapped next.
  await page.goForward();
  await startButton(page).tap();
  await ownPage.waitFor();
  await isAt(page, '/home');
});

test('a second tab says that the app is open elsewhere, and takes over when the first is closed', async () => {
  const first = await openAgain();
  // A tab of the same context shares its storage with the first one.
  const second = await phone.context.newPage();
  await second.goto(address);
  await second.getByText('Velquist is open elsewhere').waitFor();
  // Nothing is tapped or reloaded in the second tab after this: it has to notice by itself.
  await first.close();
  await firstPage(second).waitFor();
});

test('back closes what is on top, and a reload stays on the page', async () => {
  const page = await openAgain();
  await page.getByRole('button', { name: 'Settings' }).tap();
  const logOut = page.getByRole('button', { name: 'Log out' });
  await logOut.tap();
  const dialog = page.getByRole('dialog');
  await dialog.waitFor();
  // The browser's history knows of it a moment later.
  await settled(page);
  await page.goBack();
  await dialog.waitFor({ state: 'detached' });
  await isAt(page, '/settings');

  await page.reload();
  await logOut.waitFor();
  await page.goBack();
  await firstPage(page).waitFor();
  await isAt(page, '/home');

  // `isAt` compares just the path, so this says nothing about whether `?id=1` stays in the
  // address.
  await page.goto(`${address}/no-such-page?id=1`);
  await firstPage(page).waitFor();
  await isAt(page, '/home');
});

test('whatever keeps the app from starting is said, and can be tried again', async () => {
  phone = await Phone.unpack();
  const { page, context } = phone;
  await context.route(/run_application-.*js$/, (route) => route.abort());
  // The page checks by itself whether the missing file is there again, and would then reload without a tap. So the
  // route stays blocked until that check is over.
  const looked = page.waitForEvent('requestfailed', (request) => request.resourceType() === 'fetch');
  await page.goto(address);
  await page.getByText('The app couldn’t be loaded.').waitFor();
  await looked;
  await context.unrouteAll();

  // Blocked before the tap, so that this try gets past the script, which is back, and stops at the
  // next file that the start needs.
  await context.route(/\.wasm$/, (route) => route.abort());
  await page.getByRole('link', { name: 'try again' }).tap();
  await page.getByText('Your pages could not be opened').waitFor();
  await context.unrouteAll();
  await tryAgain(page).tap();
  await startButton(page).waitFor();
});

test('a core whose program did not arrive is loaded by the next try', async () => {
  phone = await Phone.unpack();
  const { page, context } = phone;
  await context.route(/device_core.*js$/, (route) => route.abort());
  await page.goto(address);
  await page.getByText('Your pages could not be opened').waitFor();
  await context.unrouteAll();
  await tryAgain(page).tap();
  await startButton(page).waitFor();
});

test('a device without room for the first page says so', async () => {
  phone = await Phone.unpack();
  const { page, context } = phone;
  // Opens a plain file of the site first, so that the limit of one byte is in place before the app
  // starts.
  await page.goto(`${address}/manifest.webmanifest`);
  const browser = await context.newCDPSession(page);
  await browser.send('Storage.overrideQuotaForOrigin', { origin: address, quotaSize: 1 });
  await page.goto(address);
  await page.getByText('There is no room left').waitFor();
  // Without a size, the browser goes back to its usual limit.
  await browser.send('Storage.overrideQuotaForOrigin', { origin: address });
  await tryAgain(page).tap();
  await startButton(page).waitFor();
});

test('a core that dies is missed at once, and another takes its place', async () => {
  const page = await openAgain();
  // A worker that closes itself sends the page no event, so the app has to find out in another
  // way.
  await page.workers()[0]!.evaluate(() => self.close());
  await page.getByText('Velquist has stopped').waitFor();
  await tryAgain(page).tap();
  await firstPage(page).waitFor();
});

test('a phone’s camera and its own bars cover nothing that can be pressed', async () => {
  const [width, height] = [844, 390];
  phone = await phoneAtHome({ viewport: { width, height } });
  const { page, context } = phone;
  const line = await context.newCDPSession(page);
  const insets = { top: 24, left: 47, right: 32, bottom: 21 };
  await line.send('Emulation.setSafeAreaInsetsOverride', { insets });
  await page.goto(address);
  const checkButtons = async () => {
    for (const button of await page.getByRole('button').all()) {
      const box = await button.boundingBox();
      // A button that isn't drawn has no box, and one that begins below the screen is out of
      // sight. Of the others, one at x 780 that is 40 wide would end at 820 and fail, as the limit
      // on the right is 844 - 32 = 812.
      if (!box || box.y >= height) continue;
      expect(box.x).toBeGreaterThanOrEqual(insets.left);
      expect(box.y).toBeGreaterThanOrEqual(insets.top);
      expect(box.x + box.width).toBeLessThanOrEqual(width - insets.right);
    }
  };
  await firstPage(page).waitFor();
  await checkButtons();
  await firstPage(page).tap();
  await page.getByRole('button', { name: 'Back' }).waitFor();
  // The boxes are read at once, without waiting, so the page must have come to rest first.
  await settled(page);
  await checkButtons();
});
