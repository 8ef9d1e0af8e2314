import { readdirSync } from 'node:fs';
import { basename, join } from 'node:path';
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { isChosen } from '../vite.offline.ts';
import type { Host } from './host.ts';
import { pass } from './settled.ts';

export const startButton = (page: Page) => page.getByRole('button', { name: 'Start without an account' });

/** With a debugger, as here, Chromium can lose an opening: whoever tries again must not wait for it too long. */
const opening = { timeout: 30_000 };
/** For some tries of that kind. */
export const severalOpenings = { timeout: 300_000 };

export const releaseOf = (page: Page) => page.locator('meta[name=release]').getAttribute('content', opening);

/** Opens the app for the first time, and stays until it is on the phone. */
export async function install(page: Page, host: Host): Promise<void> {
  await page.goto(host.address);
  await page.evaluate(async () => {
    await navigator.serviceWorker.register('/service_worker.js');
    await navigator.serviceWorker.ready;
  });
}

/** Closes the app, then opens it. */
export async function reopen(page: Page, host: Host): Promise<void> {
  await page.goto('about:blank', opening);
  await page.goto(`${host.address}/home`, opening);
}

/** Loads the release that is on its way, or the one that the host has now. Says whether it has come whole. */
export const update = (page: Page) =>
  page.evaluate(async () => {
    const registration = await navigator.serviceWorker.ready;
    const onItsWay = () => registration.installing ?? registration.waiting;
    if (!onItsWay()) await registration.update();
    const next = onItsWay();
    while (next?.state === 'installing') {
      await new Promise((resolve) => next.addEventListener('statechange', resolve, { once: true }));
    }
    return !!next && next.state !== 'redundant';
  });

/**
 * Waits until a release is on the phone and answers there. Before that the first releases' worker deletes it whenever
 * the app opens, and it loads itself anew.
 */
const arrive = (page: Page, release: string) =>
  page.waitForFunction(async (release) => {
    // The new release's page is in the cache before its worker is active: until then the old one can still delete it.
    const { installing, waiting } = await navigator.serviceWorker.ready;
    if (installing || waiting) return false;
    const pages = (await caches.keys()).map(async (cacheName) =>
      (await caches.match('/index.html', { cacheName }))?.text(),
    );
    return (await Promise.all(pages)).some((page) => page?.includes(`name="release" content="${release}"`));
  }, release);

/** Without a network the app opens with the release of that folder, and has all of its programs. */
export async function opensWhole(page: Page, host: Host, folder: string): Promise<void> {
  await arrive(page, basename(folder));
  await host.goOffline();
  // The first releases' worker goes on until the app has been closed for a moment. And an opening at which one worker
  // follows another can be lost; the next one succeeds.
  let moment = 1000;
  const open = async () => {
    await page.goto('about:blank', opening);
    // On a busy machine it takes longer.
    await pass(page, moment);
    moment = Math.min(moment * 2, 8000);
    await reopen(page, host);
    return releaseOf(page);
  };
  await expect.poll(open, severalOpenings).toBe(basename(folder));
  await startButton(page).waitFor();
  const missing = await page.evaluate(
    async (files) => {
      const answers = await Promise.allSettled(files.map((file) => fetch(`/assets/${file}`)));
      return files.filter((_, at) => answers[at]!.status === 'rejected');
    },
    readdirSync(join(folder, 'assets')).filter((file) => !isChosen(file)),
  );
  expect(missing).toEqual([]);
  await host.goOnline();
}
