/*
 * Photographs the screens of the chapters in several languages and sizes, and arranges the
 * pictures on sheets in a folder. A list of walks is made first, one for each chosen chapter,
 * language and size, and a few workers take from it until it is empty. A walk has its own device
 * and its own album, so walks don't disturb each other; they share only the servers, which are
 * closed after the last of them. Pictures are kept in memory during a walk and become sheets once
 * it ends, even if it ends early.
 */
import { mkdirSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { serveAppWithAccounts, withCloud } from '../app_with_accounts.ts';
import { Phone } from '../phone.ts';
import { serveBuiltApp } from '../serve_app.ts';
import { settled } from '../settled.ts';
import { giveSoftKeyboard } from '../soft_keyboard.ts';
import { accountChapters, chapters } from './chapters.ts';
import { deviceOf, keyboardOf, sizes } from './sizes.ts';
import { Visit } from './visit.ts';

const languages = ['en', 'ar-SA'];
const folder = join(import.meta.dirname, '../../.screens');
/** So many phones are used at a time. */
const hands = 3;
/** As many points as can be seen at once. */
const sheetWidth = 1500;
const sheetHeight = 900;

/**
 * One screenshot with its caption. `data` is a PNG in base64, ready for a `data:` address.
 */
interface Picture {
  readonly name: string;
  readonly data: string;
}

/**
 * Takes pictures of every screen, by day and by night, and puts them on sheets. What is named limits them to some
 * chapters, sizes and languages.
 */
export default async function photograph(named: readonly string[]): Promise<void> {
  // Tries the same words on chapters, languages and sizes. With only `en` named, languages shrink
  // to `en`, while the other two lists have no match and stay whole. A word that fits nowhere
  // limits nothing.
  const chosen = (all: readonly string[]) => {
    const some = all.filter((one) => named.includes(one));
    return some.length > 0 ? some : all;
  };
  const walks = chosen(Object.keys({ ...chapters, ...accountChapters })).flatMap((chapter) =>
    chosen(languages).flatMap((language) =>
      chosen(Object.keys(sizes)).map((size) => ({ chapter, language, size })),
    ),
  );
  // A server is started only if some walk needs it, which is also why the `!` below holds.
  const isWalked = (some: object) => walks.some(({ chapter }) => chapter in some);
  const app = isWalked(chapters) ? await serveBuiltApp() : undefined;
  const appWithAccounts = isWalked(accountChapters) ? await serveAppWithAccounts() : undefined;
  const walkOn = async () => {
    // `shift` takes a walk off the shared list without awaiting anything in between, so two
    // workers never get the same one. An empty list gives `undefined` and ends the loop.
    for (let walk = walks.shift(); walk; walk = walks.shift()) {
      const { chapter, language, size } = walk;
      const { address } = (chapter in chapters ? app : appWithAccounts)!;
      await photographOne(address, chapter, language, size);
    }
  };
  await Promise.all(Array.from({ length: hands }, walkOn));
  await app?.close();
  await appWithAccounts?.close();
}

/**
 * Does one walk on a fresh device. Chapters without an account get the page opened for them here,
 * while those with one leave that to `withCloud`, which also hands them a cloud.
 */
async function photographOne(address: string, chapter: string, language: string, name: string) {
  const size = sizes[name]!;
  const phone = await Phone.unpack({ locale: language, ...deviceOf(size) });
  const { page } = phone;
  const pictures: Picture[] = [];
  // Adds two pictures, light before dark, and returns to light so that the walk goes on as it
  // began. `arrange` counts on the pairs.
  const take = async (screen: string) => {
    for (const colorScheme of ['light', 'dark'] as const) {
      await page.emulateMedia({ colorScheme });
      const data = (await page.screenshot({ animations: 'disabled' })).toString('base64');
      pictures.push({ name: `${screen}, ${colorScheme}`, data });
    }
    await page.emulateMedia({ colorScheme: 'light' });
  };
  const visit = new Visit(phone, language, !!size.isWide, async (screen) => {
    // Text drawn before its fonts have loaded would look different. The empty `then` keeps the set
    // of fonts from being sent back as a result.
    await page.evaluate(() => document.fonts.ready.then(() => {}));
    await settled(page);
    await take(screen);
  });
  phone.context.setDefaultTimeout(30_000);
  const album = join(folder, chapter, language, name);
  // An earlier run may have made more sheets than this one will, and they would stay among the new
  // ones.
  rmSync(album, { recursive: true, force: true });
  mkdirSync(album, { recursive: true });
  try {
    if (!size.isWide) await giveSoftKeyboard(page, keyboardOf(size));
    const walk = chapters[chapter];
    if (walk) {
      await page.goto(address);
      await walk(visit);
    } else await withCloud(page, address, (cloud) => accountChapters[chapter]!(visit, cloud));
    console.log(`${album}: ${pictures.length} pictures`);
  } catch (error) {
    console.error(`${album} ends early: ${error}`);
    // The error stops here, so the pictures taken so far still reach their sheets, followed by a
    // last pair that shows where the walk got stuck.
    await take('where it ended');
  }
  await arrange(await phone.context.newPage(), pictures, album, size);
  await phone.throwAway();
}

/** As many pictures on each sheet as can be looked at together. */
async function arrange(
  page: Page,
  pictures: readonly Picture[],
  album: string,
  { width, height }: { readonly width: number; readonly height: number },
): Promise<void> {
  // Counts how many pictures fit beside and below each other. At 390 by 844 that is 3 times 1,
  // rounded down to 2, so that light and dark of a screen stay on the same sheet. At 1280 by 800
  // only one fits, and the sheet takes 2 all the same.
  const fit = Math.max(1, Math.floor(sheetWidth / width)) * Math.max(1, Math.floor(sheetHeight / height));
  const each = Math.max(2, fit - (fit % 2));
  // The height hardly matters, as `fullPage` below takes in all of the content. The width must
  // hold at least one picture.
  await page.setViewportSize({ width: Math.max(sheetWidth, width), height: 100 });
  for (let first = 0; first < pictures.length; first += each) {
    await page.setContent(`
      <style>
        body { margin: 0; display: flex; flex-wrap: wrap; gap: 6px; background: #888 }
        figure { margin: 0; font: 14px sans-serif } img { display: block; width: ${width}px }
      </style>
      ${pictures
        .slice(first, first + each)
        .map(
          ({ name, data }) =>
            `<figure><figcaption>${name}</figcaption><img src="data:image/png;base64,${data}"></figure>`,
        )
        .join('')}`);
    const sheet = await page.screenshot({ fullPage: true, scale: 'css' });
    // With 2 on a sheet, the one that starts at picture 4 is `03.png`. The leading zero keeps the
    // files in order when sorted by name.
    writeFileSync(join(album, `${String(first / each + 1).padStart(2, '0')}.png`), sheet);
  }
}
