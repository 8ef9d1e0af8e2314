import { brotliCompressSync } from 'node:zlib';
import type { Page, Response } from 'playwright-core';
import { Phone } from '../journeys/phone.ts';
import { serveBuiltApp } from '../journeys/serve_app.ts';
import { fillStore } from './fill_store.ts';
import { type Measurement, median } from './measurement.ts';

const firstPage = 'Getting started';

/** From the opening of the address to the home screen, in the built app and a profile that stays. */
export default async function measureStart(): Promise<Measurement[]> {
  const phone = await Phone.unpack();
  try {
    const port = await fillStore(phone.page, 19, 52);
    const app = await serveBuiltApp(port);
    try {
      const bytes = await firstDownload(phone.page, app.address);
      // The first visit's other downloads would still be under way.
      await phone.page.evaluate(() => navigator.serviceWorker.ready.then(() => {}));
      const warm = await openRepeatedly(phone.page, app.address);
      const session = await phone.context.newCDPSession(phone.page);
      await session.send('Emulation.setCPUThrottlingRate', { rate: 4 });
      const slowed = await openRepeatedly(phone.page, app.address);
      return [
        { name: 'home with 1,000 pages, warm', value: median(warm), unit: 'ms', limit: 1000 },
        { name: 'the same, processor slowed four times', value: median(slowed), unit: 'ms', limit: 2500 },
        {
          name: 'first download until the home shows, compressed',
          value: bytes / 1000,
          unit: 'KB',
          limit: 250,
        },
      ];
    } finally {
      await app.close();
    }
  } finally {
    await phone.throwAway();
  }
}

/** Resolves when the home's first page has been painted; gives the time since the address was opened. */
async function openHome(page: Page, address: string): Promise<number> {
  await page.goto(address, { waitUntil: 'commit' });
  return page.evaluate(
    (text) =>
      new Promise<number>((resolve) => {
        const look = () => {
          if (document.body?.textContent?.includes(text)) {
            requestAnimationFrame(() => setTimeout(() => resolve(performance.now())));
          } else {
            requestAnimationFrame(look);
          }
        };
        look();
      }),
    firstPage,
  );
}

async function openRepeatedly(page: Page, address: string): Promise<number[]> {
  const times: number[] = [];
  for (let round = 0; round < 9; round++) {
    times.push(await openHome(page, address));
    // The next day the last run is over; here its core must first have let go of the store.
    await page.goto('about:blank');
    await page.waitForTimeout(500);
  }
  return times;
}

/** The bytes of all that is loaded before the home shows, as servers compress it; the store's engine aside. */
async function firstDownload(page: Page, address: string): Promise<number> {
  const bodies = new Map<string, Promise<Buffer>>();
  const count = (response: Response) => {
    const url = response.url();
    if (!/engine-|sqlite3-/.test(url) && !bodies.has(url)) bodies.set(url, response.body());
  };
  page.context().on('response', count);
  await openHome(page, address);
  page.context().off('response', count);
  const sizes = (await Promise.all(bodies.values())).map((body) => brotliCompressSync(body).length);
  return sizes.reduce((sum, size) => sum + size, 0);
}
