/*
 * Follows the app's language on a phone set to Austrian German: it starts in German, goes to
 * English and on to Arabic, and must still be Arabic after an update and a restart without a
 * network. Releases, host and phone are made anew for the test, since it swaps the host's folder
 * and stops its server. Release A has to be installed before the first tap, and B has to be loaded
 * while the host is still online.
 */
import { afterEach, beforeEach, expect, inject, test } from 'vitest';
import { Host } from './host.ts';
import { install, releaseOf, update } from './installation.ts';
import { Phone } from './phone.ts';
import { Releases } from './releases.ts';
import { wordsOf } from './words.ts';

let releases: Releases;
let host: Host;
let phone: Phone;
beforeEach(async () => {
  releases = new Releases(inject('builtApp'));
  host = await Host.open(releases.make('A'));
  phone = await Phone.unpack({ locale: 'de-AT' });
});
afterEach(async () => {
  await phone.throwAway();
  // The test has already stopped the server when it gets here. A second `goOffline` ends all the
  // same: `close` hands its error to the callback, which is `resolve`, so nothing is thrown.
  await host.goOffline();
  releases.throwAway();
});

/**
 * Reads `phone.page` at each call, so it stays right if the restart brings another page.
 */
const button = (name: string) => phone.page.getByRole('button', { name });
const written = () =>
  phone.page.evaluate(() => [document.documentElement.lang, document.documentElement.dir]);

/** Whether the device has the files whose names begin so, also without a network. */
const keeps = (...names: readonly string[]) =>
  phone.page.evaluate(async (names) => {
    // Names are compared with the addresses in the caches, whichever cache they are in. The hyphen
    // ends the name: `language-days-de` is found in `/assets/language-days-de-…`, not in
    // `/assets/language-days-den-…`.
    const stores = await Promise.all((await caches.keys()).map((name) => caches.open(name)));
    const urls = (await Promise.all(stores.map((store) => store.keys()))).flat().map(({ url }) => url);
    return names.every((name) => urls.some((url) => url.includes(`/assets/${name}-`)));
  }, names);

test('a phone begins in its language; another one, chosen there, stays without a network and through an update', async () => {
  // The phone asks for de-AT; the app is expected to settle on de-DE.
  const [german, arabic] = [wordsOf('de-DE'), wordsOf('ar-SA')];
  await install(phone.page, host);
  await button(german.app.signIn.loginStartWithAnonymous).tap();
  await phone.page.getByRole('treeitem', { name: german.say('Getting started') }).waitFor();
  expect(await written()).toEqual(['de-DE', 'ltr']);
  // Words for days and names of emojis are kept with the language's texts.
  await expect.poll(() => keeps('language-days-de', 'language-emojis-de')).toBe(true);

  await button(german.app.settings.title).tap();
  await button(german.app.settings.menu.language).tap();
  // Its texts need no loading: the list that it was chosen from has to go all the same.
  await phone.page.getByRole('radio', { name: 'English', exact: true }).tap();
  await phone.page.getByRole('heading', { name: 'Settings', exact: true }).waitFor();
  await button('Language').tap();
  await phone.page.getByRole('radio', { name: 'العربية' }).tap();
  await phone.page.getByRole('heading', { name: arabic.app.settings.title }).waitFor();
  expect(await written()).toEqual(['ar-SA', 'rtl']);
  await button(arabic.app.button.back).tap();
  await button(arabic.app.pageTree.newPage).waitFor();

  host.folder = releases.make('B');
  // The host reads `folder` at each request, so B is served at once. True means that B's worker is
  // past installing; without a network it could no longer load its files.
  expect(await update(phone.page)).toBe(true);
  await host.goOffline();
  await phone.restart();
  await phone.page.goto(host.address);
  await button(arabic.app.settings.title).waitFor();
  expect(await releaseOf(phone.page)).toBe('B');
  expect(await written()).toEqual(['ar-SA', 'rtl']);

  // "Friday": days are read in the language, too.
  await button(arabic.app.pageTree.newPage).tap();
  // The typed day becomes a date on Enter. `\d` fits the digits 0 to 9 alone, so the Arabic date
  // must use these for its day and year.
  await phone.page.getByRole('toolbar').waitFor();
  await phone.page.keyboard.type('@الجمعة');
  await phone.page.keyboard.press('Enter');
  await phone.page.getByText(/^\d+ .+ \d{4}$/).waitFor();
});
