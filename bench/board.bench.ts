/*
 * Builds and serves the board page, opens it in Chromium and turns what WatchedPage reports into
 * three measurements with limits. Five fresh pages give the opening times, of which the median
 * counts. A sixth page is scrolled first and has a card carried over it afterwards, so the
 * carrying begins wherever the scroll has left the board.
 */
import { chromium } from 'playwright-core';
import { serveBuiltPages } from './built_pages.ts';
import { type Measurement, median } from './measurement.ts';
import { WatchedPage } from './watched_page.ts';

/** A board of 10,000 cards in five columns. */
export default async function measureBoard(): Promise<Measurement[]> {
  const pages = await serveBuiltPages('board');
  const browser = await chromium.launch({ executablePath: process.env.CHROMIUM });
  const open = () => WatchedPage.open(browser, `${pages.address}/board.html`);
  try {
    const openings: number[] = [];
    for (let round = 0; round < 5; round++) {
      const board = await open();
      openings.push(await board.opening());
      await board.page.close();
    }
    const board = await open();
    const scrolled = await board.scroll('y', 4000);
    // Up and down its own column, over to the next one, and there up and down again.
    const places = Array.from({ length: 120 }, (_, step) => ({
      x: step < 60 ? 150 : 330,
      y: 400 + 200 * Math.sin(step / 5),
    }));
    // The height swings between 200 and 600. Sixty steps make 12 radians, which is nearly two full
    // swings at each x.
    const carried = await board.carry({ x: 120, y: 300 }, places);
    return [
      { name: "first cards, from the core's answer", value: median(openings), unit: 'ms', limit: 500 },
      { name: 'a frame, a quick throw', value: scrolled, unit: 'ms', limit: 8 },
      { name: 'a frame while a card is carried', value: carried, unit: 'ms', limit: 8 },
    ];
  } finally {
    await browser.close();
    await pages.close();
  }
}
