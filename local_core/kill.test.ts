import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type CorePage, RealBrowser, serveCorePage } from './testing/real_browser.ts';

let corePage: CorePage;
let browser: RealBrowser;
const profile = mkdtempSync(join(tmpdir(), 'core-kill-'));

beforeAll(async () => {
  corePage = await serveCorePage();
  browser = await RealBrowser.open(profile, corePage.address);
});
afterAll(async () => {
  await browser.kill();
  await corePage.close();
  rmSync(profile, { recursive: true, force: true, maxRetries: 5 });
});

/** Opens the store, checks that no request is half done, and gives the number of the last one that is stored whole. */
async function openAndCheck(page: Page): Promise<number> {
  return page.evaluate(async () => {
    const { core = new window.WorkerCore() } = window as unknown as Partial<Writing>;
    const code = await core.init('/kill');
    if (code !== 0) throw new Error(`The store doesn't open: ${code}`);
    await core.send('OpenAnonUser').catch(() => core.send('SignUp', { email: 'a@b.c', password: 'x' }));

    const { name, email, iconUrl } = await core.send('GetUserProfile');
    if (name && (name !== email || name !== iconUrl))
      throw new Error(`Half done: ${name} ${email} ${iconUrl}`);
    const reminders = (await core.send('GetAllReminders')).items.map(({ id }) => Number(id));
    if (reminders.some((id, place) => id !== place + 1)) throw new Error(`Missing among ${reminders}`);

    const [page] = (await core.send('ReadCurrentWorkspace')).views;
    // The first one is the new person's own.
    const tables = page!.childViews.slice(1);
    // Those before were whole at the last start.
    for (const { id: value } of tables.slice(-10)) {
      const { fields, rows } = await core.send('GetDatabase', { value });
      if (fields.length !== 3 || rows.length !== 3) throw new Error('Half a table');
      for (const { id: rowId } of rows) {
        for (const { fieldId } of fields) await core.send('GetCell', { viewId: value, rowId, fieldId });
      }
    }

    // They are written in turn.
    const [reminder, table, profile] = [reminders.length, Number(tables.at(-1)?.name ?? 0), Number(name)];
    if (reminder < table || table < profile || reminder > profile + 1) {
      throw new Error(`Written out of turn: ${reminder} ${table} ${profile}`);
    }
    Object.assign(window, { core, pageId: page!.id });
    return profile;
  });
}

/** Writes without end, with several requests under way, and reports the last acknowledged one. */
function write(page: Page, from: number): void {
  const writing = page.evaluate(async (first) => {
    const { core, pageId, acknowledge } = window as unknown as Writing;
    const { id } = await core.send('GetUserProfile');
    const writeOne = async (n: number) => {
      const text = `${n}`;
      core.send('CreateReminder', { id: text });
      core.send('CreateView', { parentViewId: pageId, name: text, layout: 1 });
      await core.send('UpdateUserProfile', { id, name: text, email: text, iconUrl: text });
      acknowledge(n);
    };
    for (let n = first; ; n += 3) await Promise.all([writeOne(n), writeOne(n + 1), writeOne(n + 2)]);
  }, from);
  // It ends with the browser.
  writing.catch(() => {});
}

interface Writing {
  core: InstanceType<Window['WorkerCore']>;
  /** The page that holds the tables. */
  pageId: string;
  acknowledge(n: number): void;
}

/** Mostly a phone kills just the page, and sometimes the whole browser. */
const victims = Array.from({ length: 10 }, (_, round) => (round === 4 ? 'browser' : 'page'));

it.each(victims)('loses nothing acknowledged when the %s is killed while it writes', async (victim) => {
  let acknowledged = 0;
  const stored = await openAndCheck(browser.page);
  await browser.page.exposeFunction('acknowledge', (n: number) => {
    acknowledged = n;
  });
  write(browser.page, stored + 1);
  const enough = stored + 10 + Math.random() * 50;
  while (acknowledged < enough) await sleep(1);
  if (victim === 'page') await browser.killPage();
  else {
    await browser.kill();
    browser = await RealBrowser.open(profile, corePage.address);
  }
  expect(await openAndCheck(browser.page)).toBeGreaterThanOrEqual(acknowledged);
});
