/*
 * Runs the main journeys in Firefox: writing, copying, tables, boards, working offline, pictures
 * from elsewhere and the request for lasting storage. One browser serves the first group, but each
 * test gets its own context, so it starts with empty storage and signs in anew through `start`.
 * The tests without a net open a host of their own and take it offline. The last group launches a
 * browser for each case, because its settings have to be there from the start. Without Firefox on
 * the machine, all of this is skipped.
 */
import { createReadStream } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Browser, BrowserContext, Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, inject, test } from 'vitest';
import { findFirefox } from '../scripts/firefox.mjs';
import { deepPage, endsInSight } from './deep_page.ts';
import { fingerInFirefox, openFirefox } from './firefox.ts';
import { Host } from './host.ts';
import { pasteBlocks } from './paste_blocks.ts';
import { longestStep } from './phone.ts';
import { countRequests, settled } from './settled.ts';
import { tapByTap } from './tap_by_tap.ts';

const address = inject('address');

describe.runIf(findFirefox())('in Firefox', () => {
  let firefox: Browser;
  let context: BrowserContext;
  let page: Page;
  beforeAll(async () => {
    // Nobody's pages may ask around in one's own network, so the other site has a name.
    firefox = await openFirefox({ 'network.dns.localDomains': 'pictures.example' });
  });
  // If the launch failed there is no browser to close, and the first error should stay the one
  // that is reported.
  afterAll(() => firefox?.close());
  beforeEach(async () => {
    context = await firefox.newContext({ viewport: { width: 390, height: 844 }, locale: 'en-US' });
    context.setDefaultTimeout(longestStep);
    // These are set on the context before it has a page, so they are in force when the app first
    // loads.
    await countRequests(context);
    await tapByTap(context);
    await context.addInitScript(() => {
      // A person would be asked here, and may never answer.
      StorageManager.prototype.persist = () => {
        localStorage.setItem('asked', `${Number(localStorage.getItem('asked')) + 1}`);
        return new Promise(() => {});
      };
    });
    page = await context.newPage();
    await start(address);
  });
  afterEach(() => context?.close());

  const button = (name: string) => page.getByRole('button', { name, exact: true });
  // The address is a parameter because some tests start the app from their own host and not from
  // the shared one.
  const start = async (address: string) => {
    await page.goto(address);
    await button('Start without an account').click();
    await page.getByRole('treeitem', { name: 'Getting started' }).waitFor();
  };
  const reload = async () => {
    await settled(page);
    await page.reload();
  };

  test('a page is written, and kept', async () => {
    const article = page.getByRole('article');
    await button('New page').click();
    await page.keyboard.type('# Plan');
    // "- " begins the list and "two" goes on in it without a dash. The empty text leaves an item
    // with nothing in it, which the Enter after the loop turns into a plain line for "Rest".
    for (const text of ['- one', 'two', '']) {
      await page.keyboard.press('Enter');
      await page.keyboard.type(text);
    }
    await page.keyboard.press('Enter');
    await button('Bold').click();
    await page.keyboard.type('Rest');
    const written = await article.ariaSnapshot();
    expect(written).toBe(`- article "Untitled":
  - heading "Plan" [level=1]
  - list:
    - listitem:
      - img "•"
      - text: one
    - listitem:
      - img "•"
      - text: two
  - text: Rest`);
    await reload();
    await article.waitFor();
    expect(await article.ariaSnapshot()).toBe(written);
  });

  test('what is copied comes back as it was, also a divider in its frame', async () => {
    const article = page.getByRole('article');
    const dividers = article.getByRole('separator');
    await button('New page').click();
    await page.keyboard.type('> Attic');
    await page.keyboard.press('Enter');
    await page.keyboard.press('Enter');
    await page.keyboard.type('---');
    await dividers.waitFor();
    const written = await article.ariaSnapshot();
    await page.keyboard.press('Control+a');
    await page.keyboard.press('Control+c');
    await button('Back').click();
    await button('New page').click();
    // Keys go to whatever has the focus, so pasting waits until the new page's text field has it.
    await page.getByRole('textbox', { name: 'Text' }).and(page.locator(':focus')).waitFor();
    await page.keyboard.press('Control+v');
    await expect.poll(() => article.ariaSnapshot()).toBe(written);
    // Nothing is selected anew after pasting, and still the divider must be cut. The next paste
    // has to bring back exactly one.
    await page.keyboard.press('Control+x');
    await expect.poll(() => dividers.count()).toBe(0);
    await page.keyboard.press('Control+v');
    await expect.poll(() => dividers.count()).toBe(1);
  });

  test('a page opens again whose blocks lie as deep in each other as they can', async () => {
    await button('New page').click();
    await page.getByRole('toolbar').waitFor();
    await page.evaluate(pasteBlocks, deepPage);
    // The same number is expected before and after the reload, so the depth is tested both for
    // pasting and for opening what was stored.
    await expect.poll(() => page.evaluate(endsInSight)).toBe(deepPage.length);
    await reload();
    await expect.poll(() => page.evaluate(endsInSight)).toBe(deepPage.length);
  });

  test('a table is filled, and words that run from right to left begin where all others do', async () => {
    // A locator looks for its element at each use, so this one can be made before the table exists
    // and still works after the reload. Row 0 is the header.
    const cell = page.getByRole('row').nth(1).getByRole('gridcell').first();
    await button('Add a page inside').click();
    await button('Grid').click();
    await cell.click();
    const name = page.getByRole('textbox', { name: 'Name' });
    await name.click();
    // The direction is turned, measured and turned back within one call, so the rest of the test
    // runs from left to right. A hint that stuck out of the field would make `scrollWidth` larger
    // than `clientWidth`.
    const showsHint = await name.evaluate((field) => {
      document.documentElement.dir = 'rtl';
      const isInside = field.scrollWidth <= field.clientWidth;
      document.documentElement.dir = 'ltr';
      return isInside;
    });
    expect(showsHint).toBe(true);
    // As an input method does: no key of this keyboard has these letters.
    await page.evaluate(() => document.execCommand('insertText', false, 'שלום'));
    expect(await name.evaluate((field) => getComputedStyle(field).textAlign)).toBe('left');
    await button('Close').click();
    await reload();
    await cell.getByText('שלום').waitFor();
    // The range measures the words themselves, not the box around them. In a cell from 0 to 200
    // with words from 10 to 50, there are 10 before and 150 behind, so they begin at the left.
    const roomBesideWords = await cell.getByText('שלום').evaluate((text) => {
      const words = document.createRange();
      words.selectNodeContents(text);
      const { left, right } = words.getBoundingClientRect();
      const cell = text.closest('td')!.getBoundingClientRect();
      return { before: left - cell.left, behind: cell.right - right };
    });
    expect(roomBesideWords.before).toBeLessThan(roomBesideWords.behind);
  });

  test('a finger carries a card from the first column over the whole board to the last one', async () => {
    const column = (name: string) => page.getByRole('region', { name, exact: true });
    const card = page.getByRole('listitem').getByRole('button', { name: 'Lamp', exact: true });
    await button('Add a page inside').click();
    await button('Board').click();
    await column('Ungrouped').waitFor();
    // Five more groups make the board wider than the window of 390, so the last column can be
    // reached only by scrolling.
    for (const name of ['D', 'E', 'F', 'G', 'H']) {
      await button('New group').click();
      await page.keyboard.type(name);
      await page.keyboard.press('Enter');
      await column(name).waitFor();
    }
    await reload();
    await button('New card').first().click();
    await page.getByRole('textbox', { name: 'Name' }).waitFor();
    await page.keyboard.type('Lamp');
    await button('Close').click();

    const finger = fingerInFirefox(page);
    const from = await finger.lift(card);
    // At 380 the finger is 10 from the right edge of the window. It stays down there while the
    // board scrolls under it, until the last column begins left of 150.
    const edge = { x: 380, y: from.y };
    await finger.carry(from, edge);
    await expect.poll(async () => (await column('H').boundingBox())?.x).toBeLessThan(150);
    // The finger hasn't been lifted since `lift`, so this goes on with the same drag. At 200 it is
    // over the last column, and letting go drops the card there.
    await finger.carry(edge, { x: 200, y: from.y });
    await finger.letGo();
    await column('H').getByRole('button', { name: 'Lamp' }).waitFor();
    await reload();
    await page.getByText('Lamp').waitFor();
  });

  test('the app opens without its server', async () => {
    // The test stops its server, so it needs one of its own. The other tests go on using the
    // shared address.
    const host = await Host.open(inject('builtApp'));
    try {
      await start(host.address);
      // `ready` waits for an active service worker, without which the reload offline would find
      // nothing to answer it. The empty `then` keeps the registration, an object of the browser,
      // from being handed out of the page.
      await page.evaluate(() => navigator.serviceWorker.ready.then(() => {}));
    } finally {
      // Going offline is a step of the test here as well as the clean-up, so it happens even if
      // starting fails.
      await host.goOffline();
    }
    await reload();
    await page.getByRole('treeitem', { name: 'Getting started' }).click();
    await page.getByRole('article').waitFor();
  });

  test('what failed to come without a net is there at the next try', async () => {
    const host = await Host.open(inject('builtApp'));
    try {
      // The service worker fails along with the trash page and the languages, so it can't step in
      // with stored copies.
      host.failing = /service_worker|trash_page|language-/;
      await start(host.address);
      await button('Trash').click();
      const tryAgain = button('Try again');
      await tryAgain.waitFor();
      // Now the trash page may come, while the languages still fail. The retry has to fetch it
      // again and not repeat the earlier failure.
      host.failing = /language-/;
      await tryAgain.click();
      await page.getByText('The trash is empty').waitFor();

      await page.goto(`${host.address}/settings`);
      const chooseGerman = async () => {
        await page.getByRole('button', { name: /^Language/ }).click();
        await page.getByRole('radio', { name: 'Deutsch' }).click();
      };
      await chooseGerman();
      await page.getByText('This language could not be loaded').waitFor();
      // From here on nothing fails. Choosing German again in the same open page must load it,
      // though the first attempt went wrong.
      host.failing = undefined;
      await chooseGerman();
      await page.getByRole('heading', { name: 'Einstellungen' }).waitFor();
    } finally {
      await host.goOffline();
    }
  });

  test('a picture of another site comes without telling it who asks, and stays when that site is gone', async () => {
    const asked: (string | undefined)[] = [];
    // Each request adds two entries, its origin and its referer, so the list also tells how many
    // requests there were.
    const site = createServer(({ headers }, response) => {
      asked.push(headers.origin, headers.referer);
      response.setHeader('Access-Control-Allow-Origin', '*');
      response.setHeader('Content-Type', 'image/png');
      createReadStream('public/icons/192.png').pipe(response);
    });
    // Port 0 lets the system pick a free one, which is read afterwards and put into the picture's
    // address. The name in that address leads to this machine through the setting given to Firefox
    // at its launch.
    await new Promise<void>((listening) => site.listen(0, '127.0.0.1', listening));
    const { port } = site.address() as AddressInfo;
    await button('New page').click();
    await page.getByRole('toolbar').waitFor();
    const said: string[] = [];
    // What the page says on its console is gathered for the error message below.
    page.on('console', (message) => said.push(message.text()));
    await page.evaluate((html) => {
      // The paste is made by hand: the event gets a `DataTransfer` with the HTML as its own
      // `clipboardData`, and goes to the element that has the focus. That is why the toolbar is
      // awaited first.
      const paste = new ClipboardEvent('paste', { bubbles: true, cancelable: true });
      const clipboardData = new DataTransfer();
      clipboardData.setData('text/html', html);
      Object.defineProperty(paste, 'clipboardData', { value: clipboardData });
      document.activeElement!.dispatchEvent(paste);
    }, `<img src="http://pictures.example:${port}/">`);
    const picture = page.getByRole('article').getByRole('img', { name: 'Image' });
    await picture.waitFor();
    // `close` takes no new connections, but those kept alive could still serve the picture. Ending
    // them too makes sure that after the reload it can't come from the site.
    site.close();
    site.closeAllConnections();
    await reload();
    // It was lost here once, and nobody knows why.
    await picture.waitFor().catch(async (cause) => {
      const shown = await page.locator('body').innerText();
      throw new Error(`The picture isn't there.\n${[shown, ...asked, ...said].join('\n')}`, { cause });
    });
    // Two entries mean a single request. The text "null" is what a browser sends for an origin it
    // doesn't reveal, and `undefined` means that there was no referer.
    expect(asked).toEqual(['null', undefined]);
  });

  test('leave to store is asked for once, when the first words of one’s own are written', async () => {
    const timesAsked = () => page.evaluate(() => Number(localStorage.getItem('asked')));
    // `times` is the count expected while the words are being written. In the first round it is 0
    // and becomes 1 on going back; in the second it is 1 already and must stay so, also after a
    // reload.
    for (const times of [0, 1]) {
      await button('New page').click();
      await page.getByRole('toolbar').waitFor();
      await page.keyboard.type('Mine');
      await page.getByRole('article').getByText('Mine', { exact: true }).waitFor();
      expect(await timesAsked()).toBe(times);
      await button('Back').click();
      await expect.poll(timesAsked).toBe(1);
      await reload();
    }
  });
});

// Each row gives a name for the test's title, the settings Firefox starts with, and the sentence
// that the page must show.
test.runIf(findFirefox()).each([
  ['a private window', { 'browser.privatebrowsing.autostart': true }, 'This window can’t keep pages'],
  ['a browser without a place for files', { 'dom.fs.enabled': false }, 'This browser can’t keep pages'],
])('in Firefox %s says why nothing can be written', async (_, settings, sentence) => {
  const other = await openFirefox(settings);
  try {
    const closed = await other.newPage();
    closed.setDefaultTimeout(longestStep);
    await closed.goto(address);
    await closed.getByRole('alert').getByText(sentence).waitFor();
  } finally {
    // This browser belongs to the one case, so it is closed here even when the sentence never
    // appears.
    await other.close();
  }
});
