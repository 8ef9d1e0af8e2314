/*
 * Opens two pages in one browser, a text with a table and the same number of blocks without one,
 * and compares opening, typing and scrolling. The plain text gives the measure for a key in a
 * cell, so that limit moves with the speed of the machine.
 */
import { chromium } from 'playwright-core';
import { serveBuiltPages } from './built_pages.ts';
import type { Measurement } from './measurement.ts';
import { typeInTurns, WatchedPage } from './watched_page.ts';

/** A table of 10 columns and 200 rows in a text, beside a text without one. */
export default async function measureTable(): Promise<Measurement[]> {
  const pages = await serveBuiltPages('typing');
  const browser = await chromium.launch({ executablePath: process.env.CHROMIUM });
  const open = (asked: string) => WatchedPage.open(browser, `${pages.address}/editor.html?${asked}`);
  const figure = (name: string, value: number, limit?: number): Measurement => ({
    name,
    value,
    unit: 'ms',
    limit,
  });
  try {
    const text = await open('blocks=100');
    const table = await open('rows=200&blocks=100');
    const aside = await table.scroll('x', 1500);
    const down = await table.scroll('y', 1500);
    // The scrolling has moved the table away, so the article is brought back before the click at a
    // fixed point sets the caret.
    await table.page.evaluate(() => document.querySelector('article')!.scrollIntoView());
    await text.page.mouse.click(150, 130);
    await table.page.mouse.click(150, 130);
    const [letter, inCell] = (await typeInTurns(text, table)) as [number, number];
    // If a key in the paragraph takes 3 ms, one in a cell may take 6.
    return [
      figure('until the first screen', await table.opening()),
      figure('  without the table', await text.opening()),
      figure('a key in a paragraph', letter),
      figure('a key in a cell', inCell, 2 * letter),
      figure('a frame, scrolled down', down, 8),
      figure('a frame, sideways', aside, 8),
    ];
  } finally {
    await browser.close();
    await pages.close();
  }
}
