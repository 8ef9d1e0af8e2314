/*
 * Goes through the first start as a guest and then the nearly empty home. It looks at the sign-in,
 * then loads the quick start under another address with a changed browser, so that the advice to
 * install appears. From there it opens the menu of the first page, swipes that page on narrow
 * screens, and ends at the two empty lists of notifications.
 */
import type { Page } from 'playwright-core';
import { Finger } from '../finger.ts';
import type { Visit } from './visit.ts';

/** Pretends to be Safari, which deletes a site's data after some days without a visit. The app warns of that. */
const takeAppleBrowser = (page: Page) =>
  page.addInitScript(() => {
    // `vendor` is a getter without a setter, so a plain assignment wouldn't change it. The new
    // property on `navigator` itself hides it.
    Object.defineProperty(navigator, 'vendor', { value: 'Apple Computer, Inc.' });
    StorageManager.prototype.persist = async () => false;
  });

/** The first start, and the home of somebody new. */
export async function home(visit: Visit): Promise<void> {
  const { page, words, say } = visit;
  const first = visit.row(say('Getting started'));
  const open = (tab: string) => visit.press(page.getByRole('tab', { name: tab, exact: true }));
  await visit.button(words.signIn.loginStartWithAnonymous).waitFor();
  await visit.look('sign-in');
  // Init scripts run only in documents loaded afterwards, so this has to come before `goto`.
  await takeAppleBrowser(page);
  await page.goto(new URL('/SkipLogInScreen', page.url()).href);
  await visit.button(words.letsGoButtonText).waitFor();
  await visit.look('quick start');
  await visit.peek('languages to start in', page.getByRole('button').last());
  await visit.press(words.letsGoButtonText);
  await page.getByRole('dialog', { name: words.install.title }).waitFor();
  await visit.look('advice to install the app');
  await visit.press(words.button.ok);
  await first.waitFor();
  await visit.look('home');
  await visit.press(visit.button(words.pageTree.moreActions, first));
  await visit.look('actions of a page');
  await visit.press(words.button.rename);
  await visit.look('new name');
  await visit.close();
  await visit.press(visit.button(words.pageTree.moreActions, first));
  await visit.peek('move', words.button.move);
  await visit.peek('kinds of pages', visit.button(words.pageTree.addInside, first));
  if (!visit.isWide) {
    const finger = await Finger.on(page);
    // The swipe goes 150 to the left, or to the right where the layout is reversed, as in Arabic.
    await finger.swipe(first, visit.isReversed ? 150 : -150);
    await visit.look('swiped page');
    await visit.press(words.button.addToFavorites);
  }
  await open(words.tabs.notifications);
  await visit.look('empty inbox');
  await open(words.notificationHub.tabs.upcoming);
  await visit.look('nothing upcoming');
}
