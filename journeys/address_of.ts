import type { Page } from 'playwright-core';

/**
 * The address of the open page that has this title. The browser gets both together, and a moment after the page is
 * drawn: behind a step back that is still under way the former one's would be read.
 */
export async function addressOf(page: Page, title: string): Promise<string> {
  await page.waitForFunction((title) => document.title === title, title);
  return page.evaluate(() => location.href);
}
