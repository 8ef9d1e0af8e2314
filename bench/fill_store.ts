import type { Page } from 'playwright-core';
import { serveCorePage } from '../local_core/testing/real_browser.ts';

/** Signs a guest in and gives them so many chapters with so many pages inside each, without the app. */
export const fillStore = async (page: Page, chapters: number, pagesEach: number): Promise<number> =>
  (await fillStoreBy(page, addChapters, [chapters, pagesEach])).port;

/**
 * Lets a function fill the app's store, in a page that has the core and nothing else. Gives the port at which the
 * app finds it, since a store belongs to its address, and what the function has answered.
 */
export async function fillStoreBy<Contents, Filled>(
  page: Page,
  fill: (contents: Contents) => Promise<Filled>,
  contents: Contents,
): Promise<{ readonly port: number; readonly filled: Filled }> {
  const corePage = await serveCorePage();
  try {
    await page.goto(corePage.address);
    await page.waitForFunction(() => 'WorkerCore' in window);
    const filled = (await page.evaluate(fill as (contents: unknown) => Promise<unknown>, contents)) as Filled;
    return { port: Number(new URL(corePage.address).port), filled };
  } finally {
    await page.goto('about:blank');
    await corePage.close();
  }
}

// What follows runs in the page.

async function addChapters([chapters, pagesEach]: readonly [number, number]): Promise<void> {
  const core = new window.WorkerCore();
  await core.init('/nuvex/data');
  const { workspaceId } = await core.send('SignUp', { name: 'Me', email: 'a@b.c', password: 'x' });
  const add = (parentViewId: string, name: string) => core.send('CreateView', { parentViewId, name });
  for (let chapter = 1; chapter <= chapters; chapter++) {
    const { id } = await add(workspaceId, `Chapter ${chapter}`);
    await Promise.all(Array.from({ length: pagesEach }, (_, n) => add(id, `Page ${n}`)));
  }
}
