/*
 * Drives the built app in a phone's browser, changes its settings and checks the result in
 * computed styles, loaded fonts, caches and an exported log. The first test serves a release of
 * its own from a `Host`, because it makes a font file fail and takes the network away. The second
 * opens the app that the whole run shares, on a phone where somebody is at home. The locators go
 * through one `phone`, which a test sets before it uses them and which is thrown away after it.
 */
import { readFileSync } from 'node:fs';
import { strFromU8, unzipSync } from 'fflate';
import { afterEach, expect, inject, test } from 'vitest';
import { Finger } from './finger.ts';
import { Host } from './host.ts';
import { install, startButton } from './installation.ts';
import { Phone } from './phone.ts';
import { makeCoreRefusable, refuse } from './refusing_core.ts';
import { Releases } from './releases.ts';
import { settled } from './settled.ts';

let phone: Phone;
afterEach(() => phone.throwAway());

const button = (name: string | RegExp) => phone.page.getByRole('button', { name });
/**
 * Playwright takes a plain name as a part of the label, in upper or lower case. `exact` asks for
 * the whole label.
 */
const option = (name: string) => phone.page.getByRole('radio', { name, exact: true });
const heading = (name: string) => phone.page.getByRole('heading', { name });

/** The font that the words are really drawn in: its file is there. */
const drawnIn = (family: string) =>
  phone.page.evaluate(
    (family) =>
      [...document.fonts].some((font) => font.status === 'loaded' && font.family.includes(family)) &&
      getComputedStyle(document.body).fontFamily.includes(family),
    family,
  );
const looks = () =>
  phone.page.evaluate(() => ({ mode: document.documentElement.dataset.mode, dir: document.dir }));

test('what people choose shows everywhere at once, and stays without a network', async () => {
  const releases = new Releases(inject('builtApp'));
  const host = await Host.open(releases.make('A'));
  phone = await Phone.unpack();
  const { page, context } = phone;
  const strangers: string[] = [];
  // Listens on the context, so that requests of its other pages count too. The origin of a `data:`
  // address is the string 'null', which the check for `http` leaves out.
  context.on('request', (request) => {
    const { origin } = new URL(request.url());
    if (origin.startsWith('http') && origin !== host.address) strangers.push(origin);
  });
  await install(page, host);
  await startButton(page).tap();
  await button('Settings').tap();

  await button('Guest').tap();
  const name = page.getByRole('textbox', { name: 'User name' });
  await name.fill('');
  await button('Save').tap();
  await page.getByRole('alert').getByText('Enter a name').waitFor();
  await name.fill('Mira Halden');
  await button('Save').tap();
  await button('Mira Halden').waitFor();

  // The label of the button ends with the current value, so finding it with the new one shows that
  // the choice has arrived.
  await button('Theme mode System').tap();
  await option('Dark').tap();
  await button('Theme mode Dark').waitFor();
  await button('Text direction Left to right').tap();
  await option('Right to left').tap();
  await button('Text direction Right to left').waitFor();
  // The list shows each font that is in sight, and this one may be.
  host.failing = /font-open-sans/;
  await button('Font family Poppins').tap();
  await page.getByRole('textbox', { name: 'Search' }).fill('opensand');
  await page.getByText('No results').waitFor();
  await page.getByRole('textbox', { name: 'Search' }).fill('open sans');
  await option('Open Sans').tap();
  await page.getByRole('status').getByText('This font could not be loaded').waitFor();
  // The same option is tapped again without a reload: one failed load must not spoil the next.
  host.failing = undefined;
  await option('Open Sans').tap();
  await button('Font family Open Sans').waitFor();
  await expect.poll(() => drawnIn('Open Sans')).toBe(true);
  expect(await looks()).toEqual({ mode: 'dark', dir: 'rtl' });

  await page.getByRole('button', { name: 'Back' }).tap();
  await page.getByRole('tabpanel', { name: 'Home' }).getByText('Mira Halden').waitFor();
  await button('New page').first().tap();
  await page.getByRole('toolbar').waitFor();
  await page.keyboard.type('Lovely');
  const words = page.getByRole('article').getByText('Lovely');
  // The page is still on its way in.
  await settled(page);
  await (await Finger.on(page)).doubleTap(words);
  await button('Text style').tap();
  await button('Font: Open Sans').tap();
  await option('Caveat').tap();
  const fontOfWords = () => words.evaluate((element) => getComputedStyle(element).fontFamily);
  await expect.poll(fontOfWords).toContain('Caveat');
  // The new font of the words has to be stored before the reload below, which reads it back.
  await settled(page);
  // The phone keeps their files behind people's backs.
  const isKept = () =>
    page.evaluate(async () => {
      // Gathers the addresses from all caches into one list. With Open Sans kept and Caveat still
      // missing, `every` gives false and the poll goes on, so the network isn't taken away too
      // early.
      const kept = await Promise.all(
        (await caches.keys()).map(async (key) => (await caches.open(key)).keys()),
      );
      const urls = kept.flat().map(({ url }) => url);
      return ['font-open-sans-latin-wght', 'font-caveat-latin-wght'].every((file) =>
        urls.some((url) => url.includes(file)),
      );
    });
  await expect.poll(isKept).toBe(true);

  await host.goOffline();
  await page.reload();
  await words.waitFor();
  expect(await fontOfWords()).toContain('Caveat');
  await expect.poll(() => drawnIn('Open Sans')).toBe(true);
  expect(await looks()).toEqual({ mode: 'dark', dir: 'rtl' });
  expect(strangers).toEqual([]);
  releases.throwAway();
});

test('a report names what was refused, and nothing of what people wrote; their own keys work', async () => {
  phone = await Phone.unpack({}, inject('profileAtHome'));
  const { page } = phone;
  await makeCoreRefusable(page);
  await page.goto(inject('address'));
  // This storage belongs to the site, so its address has to be open first. Nothing reloads the app
  // before Control+m is pressed, so it must pick the file up while it is running.
  await page.evaluate(async () => {
    const folder = await (await navigator.storage.getDirectory()).getDirectoryHandle('shortcuts', {
      create: true,
    });
    const file = await (await folder.getFileHandle('shortcuts.json', { create: true })).createWritable();
    await file.write('{"commandShortcuts": [{"key": "toggle bold", "command": "ctrl+m"}]}');
    // What was written takes the place of the file's content on closing, not before.
    await file.close();
  });
  await button('New page').first().tap();
  await page.getByRole('toolbar').waitFor();
  await page.keyboard.type('Zebra');
  const words = page.getByRole('article').getByText('Zebra');
  await settled(page);
  await (await Finger.on(page)).doubleTap(words);
  await page.keyboard.press('Control+m');
  await expect.poll(() => words.evaluate((element) => getComputedStyle(element).fontWeight)).toBe('600');
  await settled(page);

  await refuse(page, 'UpdateView');
  await heading('Zebra').getByRole('button').tap();
  // Gives the word that was typed as the name too, so a log that quoted the refused change would
  // contain it.
  await page.getByRole('textbox', { name: 'Rename' }).fill('Zebra');
  await page.keyboard.press('Enter');
  await page.getByRole('status').filter({ hasText: /\w/ }).waitFor();
  await refuse(page);
  await page.getByRole('button', { name: 'Back' }).tap();

  await button('Settings').tap();
  await button('Report an issue').tap();
  // Listens before the tap and awaits later, or a quick download could begin before anybody looks.
  const download = page.waitForEvent('download');
  await button('Export log files').tap();
  const entries = Object.values(unzipSync(readFileSync(await (await download).path())));
  const log = entries.map((entry) => strFromU8(entry)).join('\n');
  // Shows that the log has really been read. Without this, an empty one would pass the next check.
  expect(log).toContain('UpdateView was refused');
  expect(log).not.toContain('Zebra');
});
