/*
 * Takes four screenshots of the built app, filled with the party plan, and lays them out in a
 * blank page to make one WebP file beside this module. All of it happens in one browser page, so
 * the screens come one after the other. The store is filled first, and the app is then served at
 * the port this gave, because browsers keep storage apart by origin, port included.
 */
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { Phone } from '../../journeys/phone.ts';
import { serveBuiltApp } from '../../journeys/serve_app.ts';
import { settled } from '../../journeys/settled.ts';
import { planParty, today } from './garden_party.ts';

const size = { width: 390, height: 760 };

/** Shows a page, a table, a board and a calendar of the built app side by side, and puts them into one picture. */
export default async function takePicture(): Promise<void> {
  const phone = await Phone.unpack({ viewport: size });
  try {
    const { page } = phone;
    const { port, filled } = await planParty(page);
    const app = await serveBuiltApp(port);
    try {
      await page.clock.setFixedTime(today);
      const open = async (path: string, id: string, tabId?: string) => {
        // Without a tabId this gives "{}", since JSON.stringify leaves out what is undefined.
        const parameters = new URLSearchParams({ id, arguments: JSON.stringify({ tab_id: tabId }) });
        await page.goto(`${app.address}${path}?${parameters}`);
        return photograph(page);
      };
      const screens = [
        await open('/docs', filled.page),
        await open('/grid', filled.table),
        await open('/grid', filled.table, filled.board),
      ];
      await page.emulateMedia({ colorScheme: 'dark' });
      screens.push(await open('/grid', filled.table, filled.calendar));
      await page.emulateMedia({ colorScheme: 'light' });
      writeFileSync(join(import.meta.dirname, 'velquist.webp'), await arrange(page, screens));
    } finally {
      await app.close();
    }
  } finally {
    await phone.throwAway();
  }
}

/** The screen as a data address, once nothing on it is on its way any more. */
async function photograph(page: Page): Promise<string> {
  await page.getByRole('main').last().waitFor();
  // The empty callback drops the set of fonts, which evaluate would otherwise try to send back.
  await page.evaluate(() => document.fonts.ready.then(() => {}));
  await settled(page);
  const picture = await page.screenshot({ animations: 'disabled' });
  return `data:image/png;base64,${picture.toString('base64')}`;
}

async function arrange(page: Page, screens: readonly string[]): Promise<Buffer> {
  await page.goto('about:blank');
  // Each picture is 360 + 2 × 8 = 376 wide, so four of them with three gaps of 32 take 1600 and
  // leave 20 at either side.
  await page.setViewportSize({ width: 1640, height: 820 });
  await page.setContent(`
    <style>
      body {
        margin: 0; height: 100vh; display: flex; justify-content: center; align-items: center; gap: 32px;
        background: linear-gradient(120deg, #e0f8ff, #fff2cd 55%, #ffe7ee);
      }
      img { width: 360px; border: 8px solid #131720; border-radius: 44px; box-shadow: 0 16px 40px #1f232933 }
    </style>
    ${screens.map((screen) => `<img src="${screen}">`).join('')}`);
  const session = await page.context().newCDPSession(page);
  // Asks the browser directly, as Playwright's own screenshots are PNG or JPEG. Such a session
  // needs Chromium.
  const { data } = await session.send('Page.captureScreenshot', { format: 'webp', quality: 82 });
  return Buffer.from(data, 'base64');
}
