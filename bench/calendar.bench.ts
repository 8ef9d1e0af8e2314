import { chromium } from 'playwright-core';
import { serveBuiltPages } from './built_pages.ts';
import { type Measurement, median } from './measurement.ts';
import { WatchedPage } from './watched_page.ts';

/** A calendar of 5,000 events, twelve on each day. */
export default async function measureCalendar(): Promise<Measurement[]> {
  const pages = await serveBuiltPages('calendar');
  const browser = await chromium.launch({ executablePath: process.env.CHROMIUM });
  try {
    const calendar = await WatchedPage.open(browser, `${pages.address}/calendar.html`);
    const { page } = calendar;
    const turns: number[] = [];
    for (let month = 0; month < 9; month++) {
      const turn = async () => {
        await page.getByRole('button', { name: 'Next month' }).click();
        await page.waitForTimeout(500);
      };
      turns.push(await calendar.workOf(turn));
    }
    return [
      {
        name: "first month, from the core's answer",
        value: await calendar.opening(),
        unit: 'ms',
        limit: 300,
      },
      // The way to the next month takes 18 frames.
      { name: 'a turn to the next month, all of it', value: median(turns), unit: 'ms', limit: 100 },
    ];
  } finally {
    await browser.close();
    await pages.close();
  }
}
