import { chromium } from 'playwright-core';
import { serveBuiltPages } from './built_pages.ts';
import { type Measurement, median } from './measurement.ts';
import { WatchedPage } from './watched_page.ts';

/** A calendar of 5,000 events, twelve on each day. */
export default async function measureCalendar(): Promise<Measurement[]> {
  const pages = await serveBuiltPages('calendar');
  const browser = await chromium.launch({ executablePath: process.env.CHROMIUM });
  try {
    const address = `${pages.address}/calendar.html`;
    const calendar = await WatchedPage.open(browser, address);
    const turn = await turnOf(calendar);
    const wide = await WatchedPage.open(browser, address, { width: 1280, height: 800 });
    return [
      {
        name: "first month, from the core's answer",
        value: await calendar.opening(),
        unit: 'ms',
        limit: 300,
      },
      // The way to the next month takes 18 frames.
      { name: 'a turn to the next month, all of it', value: turn, unit: 'ms', limit: 100 },
      { name: 'the same in a wide window, with cards', value: await turnOf(wide), unit: 'ms', limit: 400 },
    ];
  } finally {
    await browser.close();
    await pages.close();
  }
}

/** The work of a turn to the next month. */
async function turnOf(calendar: WatchedPage): Promise<number> {
  const turns: number[] = [];
  // The events go on for seven months.
  for (let month = 0; month < 6; month++) {
    const turn = async () => {
      // To look for the button by its role would be work of the page, too.
      await calendar.page.locator('[aria-label="Next month"]').click();
      await calendar.page.waitForTimeout(500);
    };
    turns.push(await calendar.workOf(turn));
  }
  return median(turns);
}
