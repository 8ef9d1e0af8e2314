/*
 * Follows the app on a phone whose server goes away, loses files or moves on to another release.
 * Each test starts with release A on a host of its own and a phone that has never seen the app;
 * swapping `host.folder` publishes another release, and `host.failing` makes matching files
 * unavailable. Which release is open is read from the page by `releaseOf`, since `Releases.make`
 * writes the name into it. The last test turns to what the browser refuses, which the phone
 * collects.
 */
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, inject, test } from 'vitest';
import { Host } from './host.ts';
import { install, opensWhole, releaseOf, reopen, startButton, update } from './installation.ts';
import { Phone } from './phone.ts';
import { Releases } from './releases.ts';

let releases: Releases;
let host: Host;
let phone: Phone;
beforeEach(async () => {
  releases = new Releases(inject('builtApp'));
  host = await Host.open(releases.make('A'));
  phone = await Phone.unpack();
});
afterEach(async () => {
  await phone.throwAway();
  await host.goOffline();
  releases.throwAway();
});

/**
 * These are functions because `phone` is a new one in each test, and `restart` gives it another
 * page.
 */
const firstPage = () => phone.page.getByRole('treeitem', { name: 'Getting started' });
const logOut = () => phone.page.getByRole('button', { name: 'Log out' });
const button = (name: string) => phone.page.getByRole('button', { name });

test('after the first visit the app opens and starts without its server', async () => {
  const { page } = phone;
  await install(page, host);
  await opensWhole(page, host, host.folder);
  await host.goOffline();
  await startButton(page).tap();
  await firstPage().waitFor();
});

test('a phone that has lost the app’s files gets them again while the app is open', async () => {
  const { page } = phone;
  host.answersUnknown = false;
  await install(page, host);
  // Only the stored files go; the service worker stays registered and has to fill its cache again.
  await page.evaluate(async () => {
    for (const name of await caches.keys()) await caches.delete(name);
  });
  await reopen(page, host);
  await startButton(page).waitFor();
  await expect.poll(() => page.evaluate(async () => !!(await caches.match('/index.html')))).toBe(true);
  await opensWhole(page, host, host.folder);
});

test('a new version comes with the next opening, and takes nothing from the page that is open', async () => {
  const { page } = phone;
  await install(page, host);
  await startButton(page).tap();
  await firstPage().waitFor();

  // The server no longer has what the open page has yet to load.
  host.folder = releases.make('B');
  expect(await update(page)).toBe(true);
  // `make` puts the release into the file names: what is `x-A.js` in A is `x-B.js` in B. So the
  // server can't deliver this screen to the page of A that is still open.
  await button('Settings').tap();
  await logOut().waitFor();
  expect(await releaseOf(page)).toBe('A');

  // The restart closes the last page that uses A, and a waiting service worker takes over only
  // when no page is left to the former one. One cache afterwards means that A's files were cleared
  // away.
  await phone.restart();
  await phone.page.goto(host.address);
  expect(await releaseOf(phone.page)).toBe('B');
  expect(await phone.page.evaluate(() => caches.keys())).toHaveLength(1);
});

test('a release during the first visit takes a screen away, and "Try again" brings the new one', async () => {
  const { page } = phone;
  // The app loads its screens ahead: this one comes too late.
  host.failing = /service_worker|mobile_settings_page/;
  await page.goto(host.address);
  await startButton(page).tap();
  await firstPage().waitFor();

  host.folder = releases.make('B');
  await button('Settings').tap();
  await button('Try again').waitFor();
  // The open page still asks for A's files, which the host no longer has. "Try again" therefore
  // has to end with the page of B, not just with the missing screen.
  host.failing = undefined;
  await button('Try again').tap();
  await logOut().waitFor();
  expect(await releaseOf(page)).toBe('B');
});

test('a tap whose program can’t be loaded says so, and "Try again" brings what the server has now', async () => {
  const { page } = phone;
  host.failing = /service_worker|move_page_sheet/;
  await page.goto(host.address);
  await startButton(page).tap();
  const move = async () => {
    await firstPage().getByRole('button', { name: 'More actions' }).tap();
    await button('Move').tap();
  };
  await move();
  const told = page.getByRole('dialog', { name: 'This part of the app could not be loaded' });
  await told.waitFor();
  // The files are still failing here, so this try must bring the same message back instead of
  // leaving the tap without an answer.
  await told.getByText('Try again', { exact: true }).tap();
  await told.waitFor();

  host.failing = undefined;
  host.folder = releases.make('B');
  await told.getByText('Try again', { exact: true }).tap();
  // While the page gives way to the new one, reading its release can fail. Such a failure counts
  // as "not yet", and the poll goes on.
  await expect.poll(() => releaseOf(page).catch(() => undefined)).toBe('B');
  // The page has been loaded anew and knows nothing of the earlier tap, so the way to the sheet is
  // taken again from its start.
  await move();
  await button('Into another page').waitFor();
});

test('an app that is never closed looks for a new version when it comes back after an hour', async () => {
  const { page } = phone;
  await page.goto(host.address);
  // The app itself keeps itself offline, a moment after its start.
  await page.evaluate(() => navigator.serviceWorker.ready.then(() => {}));
  host.folder = releases.make('B');
  // The listener is there before the clock jumps by 3,600,000 milliseconds and the page hears that
  // it is visible again; otherwise the new version could be found before anybody listens.
  await page.evaluate(async () => {
    const registration = await navigator.serviceWorker.ready;
    const found = new Promise((resolve) => registration.addEventListener('updatefound', resolve));
    const now = Date.now;
    Date.now = () => now() + 60 * 60 * 1000;
    document.dispatchEvent(new Event('visibilitychange'));
    await found;
  });
  await update(page);
  await opensWhole(page, host, host.folder);
});

test('no script but the app’s own runs, and no other site can frame the app', async () => {
  const { page } = phone;
  host.folder = releases.make('B', { html: '<script>window.stranger = true;</script>' });
  // A phone that keeps this app would open it in place of the frame below.
  host.failing = /service_worker/;
  await page.goto(host.address);
  await startButton(page).waitFor();
  expect(await page.evaluate(() => 'stranger' in window)).toBe(false);
  // `splice(0)` takes the refusal out of the list as it is counted. What stays in there would make
  // `throwAway` fail, and would be counted again at the end of this test.
  await expect.poll(() => phone.refused.splice(0)).toHaveLength(1);

  // The page that the phone has kept is as safe as the server's.
  const address = inject('address');
  await page.goto(address);
  await page.evaluate(() => navigator.serviceWorker.ready.then(() => {}));
  // The frame stands on the host's address and the app on another one, so for the app this is a
  // foreign site. Chromium shows its own error page in a frame that it was not allowed to fill.
  writeFileSync(join(host.folder, 'frame.html'), `<iframe src="${address}"></iframe>`);
  await page.goto(`${host.address}/frame.html`);
  await expect.poll(() => page.frames()[1]?.url()).toMatch(/^chrome-error:/);
  await expect.poll(() => phone.refused.splice(0)).toHaveLength(1);
});
