import { setTimeout } from 'node:timers/promises';
import type { BrowserContext, Page } from 'playwright-core';

/** In milliseconds. The app itself waits no longer. */
const longestWayBack = 10_000;

/**
 * What closes takes a step back in the browser's history, and that calls off an address that is opened within the same
 * moment. No person is so quick: every opening waits for the steps that are under way.
 */
export function openInPeace(context: BrowserContext): void {
  for (const page of context.pages()) waitBeforeOpening(page);
  context.on('page', waitBeforeOpening);
}

function waitBeforeOpening(page: Page): void {
  const [goto, reload] = [page.goto.bind(page), page.reload.bind(page)];
  page.goto = async (...where) => {
    await stepsBack(page);
    return goto(...where);
  };
  page.reload = async (...options) => {
    await stepsBack(page);
    return reload(...options);
  };
}

async function stepsBack(page: Page): Promise<void> {
  const ended = page.evaluate(async () => {
    do await new Promise((resolve) => window.setTimeout(resolve, 50));
    while (window.isGoingBack);
  });
  // A page that is just giving way to another address can't answer, and takes no step back either.
  await Promise.race([ended.catch(() => {}), setTimeout(longestWayBack)]);
}
