import { afterEach, expect, inject, test } from 'vitest';
import { Host } from './host.ts';
import { install, releaseOf, update } from './installation.ts';
import { Phone } from './phone.ts';
import { Releases } from './releases.ts';
import { wordsOf } from './words.ts';

let phone: Phone;
afterEach(() => phone.throwAway());

test('a phone set to German begins in German, and keeps it without a network and through an update', async () => {
  const { app, say } = wordsOf('de-DE');
  const releases = new Releases(inject('builtApp'));
  const host = await Host.open(releases.make('A'));
  phone = await Phone.unpack({ locale: 'de-AT' });
  const { page } = phone;
  await install(page, host);
  await page.getByRole('button', { name: app.signIn.loginStartWithAnonymous }).tap();
  const firstPage = page.getByRole('treeitem', { name: say('Getting started') });
  await firstPage.waitFor();
  expect(await page.locator('html').getAttribute('lang')).toBe('de-DE');

  host.folder = releases.make('B');
  expect(await update(page)).toBe(true);
  await host.goOffline();
  await phone.restart();
  await phone.page.goto(host.address);
  await phone.page.getByRole('button', { name: app.settings.title }).waitFor();
  expect(await releaseOf(phone.page)).toBe('B');
  releases.throwAway();
});
