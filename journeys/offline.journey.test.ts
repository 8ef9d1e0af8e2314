import { readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, inject, test } from 'vitest';
import { writeAppFiles } from '../vite.offline.ts';
import { Phone } from './phone.ts';
import { type BuiltApp, serveBuiltApp } from './serve_app.ts';

let app: BuiltApp;
let phone: Phone;
beforeEach(async () => {
  app = await serveBuiltApp(0, inject('builtApp'));
  phone = await Phone.unpack();
  await phone.page.goto(app.address);
  await startButton(phone.page).waitFor();
  await phone.page.evaluate(() => navigator.serviceWorker.ready.then(() => {}));
});
afterEach(async () => {
  await phone.throwAway();
  await app.close();
});

const startButton = (page: Page) => page.getByRole('button', { name: 'Start without an account' });

test('after the first visit the app opens without its server', async () => {
  await app.close();
  await phone.page.reload();
  await startButton(phone.page).tap();
  await phone.page.getByRole('treeitem', { name: 'Getting started' }).waitFor();
});

test('a new version comes with the next opening, and takes nothing from the page that is open', async () => {
  const { page } = phone;
  await startButton(page).tap();
  await page.getByRole('treeitem', { name: 'Getting started' }).waitFor();

  // The server now has a version that lacks a file which the open page has yet to load.
  const assets = join(app.folder, 'assets');
  for (const name of readdirSync(assets)) {
    if (name.startsWith('mobile_settings_page-')) rmSync(join(assets, name));
  }
  const html = join(app.folder, 'index.html');
  writeFileSync(html, readFileSync(html, 'utf8').replace('<title>Velquist', '<title>New Velquist'));
  writeAppFiles(app.folder);

  const hasChanged = page.evaluate(async () => {
    const changed = new Promise((resolve) =>
      navigator.serviceWorker.addEventListener('controllerchange', resolve),
    );
    await (await navigator.serviceWorker.ready).update();
    await changed;
  });
  await hasChanged;
  await page.getByRole('button', { name: 'Settings' }).tap();
  await page.getByRole('button', { name: 'Log out' }).waitFor();

  await phone.restart();
  await phone.page.goto(app.address);
  expect(await phone.page.title()).toBe('New Velquist');
  expect(await phone.page.evaluate(() => caches.keys())).toHaveLength(1);
});
