/*
 * Measures opening, scrolling and typing in the built grid page. The plain table gets the same
 * scrolling and the empty text field the same typing, so a slow machine can be told from a slow
 * grid. Opening takes five fresh pages and their median, while all scrolling happens on one grid
 * and one plain table, each going on from where it was left.
 */
import { chromium } from 'playwright-core';
import { serveBuiltPages } from './built_pages.ts';
import { type Measurement, median } from './measurement.ts';
import { typeInTurns, WatchedPage } from './watched_page.ts';

/** A grid of 100,000 rows with 12 fields, beside a plain virtual table that has its texts at hand. */
export default async function measureGrid(): Promise<Measurement[]> {
  const pages = await serveBuiltPages('grid');
  const browser = await chromium.launch({ executablePath: process.env.CHROMIUM });
  const open = (name: string) => WatchedPage.open(browser, `${pages.address}/${name}.html`);
  const figure = (name: string, value: number, limit?: number): Measurement => ({
    name,
    value,
    unit: 'ms',
    limit,
  });
  try {
    const openings: number[] = [];
    for (let round = 0; round < 5; round++) {
      const grid = await open('grid');
      openings.push(await grid.opening());
      await grid.page.close();
    }
    const [written, field] = [await open('grid'), await open('field')];
    // Beside the name, which would open the row.
    await written.page.mouse.click(300, 300);
    await field.page.click('input');
    // The results come in the order of the pages, the grid's first.
    const [letter, emptyLetter] = (await typeInTurns(written, field)) as [number, number];

    const [grid, plain] = [await open('grid'), await open('plain')];
    const speeds = { 'a finger that reads': 1000, 'a quick throw': 4000 };
    const measurements = [figure("first rows, from the core's answer", median(openings), 300)];
    for (const [name, speed] of Object.entries(speeds)) {
      measurements.push(
        figure(`a frame, ${name}`, await grid.scroll('y', speed), 8),
        figure('  the plain table', await plain.scroll('y', speed)),
      );
    }
    measurements.push(
      figure('a frame, sideways', await grid.scroll('x', 1500), 8),
      figure('  the plain table', await plain.scroll('x', 1500)),
    );
    // The limit for a letter follows the machine: one and a half times what the empty field took,
    // cut to three digits. With 2.468 ms there, it is 3.7 ms.
    return [
      ...measurements,
      figure('a letter in a cell', letter, Number((1.5 * emptyLetter).toPrecision(3))),
      figure('  in an empty text field', emptyLetter),
    ];
  } finally {
    await browser.close();
    await pages.close();
  }
}
