/*
 * Measures how fast a row's page opens and how fast it turns to its neighbour, in a small and a
 * large table, to show whether the table's size matters. The store is filled first by a function
 * that runs in the page, and then the built app is served on top of it. Each measurement arms a
 * listener in the page, taps from outside and collects the promise afterwards.
 */
import type { Page } from 'playwright-core';
import { Phone } from '../journeys/phone.ts';
import { serveBuiltApp } from '../journeys/serve_app.ts';
import { fillStoreBy } from './fill_store.ts';
import { type Measurement, median } from './measurement.ts';

/** A row's own page in the built app, in a table of ten rows and in one of 100,000. */
export default async function measureRow(): Promise<Measurement[]> {
  const phone = await Phone.unpack();
  try {
    const { page } = phone;
    const app = await serveBuiltApp((await fillStoreBy(page, addTables, [10, 100_000])).port);
    try {
      const measurements: Measurement[] = [];
      for (const rows of [10, 100_000]) {
        await page.goto(app.address);
        await page.getByRole('treeitem', { name: `${rows} rows` }).tap();
        // The name must match exactly, or Row 20 and Row 21 would be found as well.
        const name = page.getByRole('gridcell', { name: 'Row 2', exact: true });
        const opened: number[] = [];
        const turned: number[] = [];
        // Each round ends where it began, with the row's page closed, and gives one opening and
        // two turns: to Row 3 and back to Row 2. So seven rounds give 7 and 14 values.
        for (let round = 0; round < 7; round++) {
          await name.waitFor();
          opened.push(await timeUntil(page, 'Row 2', () => name.tap()));
          const turn = (to: string) => page.getByRole('button', { name: `${to} row` }).tap();
          turned.push(await timeUntil(page, 'Row 3', () => turn('Next')));
          turned.push(await timeUntil(page, 'Row 2', () => turn('Previous')));
          await page.getByRole('button', { name: 'Close' }).tap();
        }
        const among = `one of ${rows.toLocaleString('en')} rows`;
        measurements.push(
          { name: `${among}: from the tap to its page`, value: median(opened), unit: 'ms', limit: 100 },
          { name: `${among}: from the tap to the next one`, value: median(turned), unit: 'ms', limit: 100 },
        );
      }
      return measurements;
    } finally {
      await app.close();
    }
  } finally {
    await phone.throwAway();
  }
}

/** The time from the next tap until the page shows the row with this name. */
async function timeUntil(page: Page, name: string, tap: () => Promise<void>): Promise<number> {
  // This call only sets the listener and stores the promise. Returning the promise would hold up
  // the tap that it waits for.
  await page.evaluate((name) => {
    const measured = new Promise<number>((resolve) => {
      // The time counts from the click event itself, which leaves out what Playwright does before
      // the tap.
      const onClick = ({ timeStamp }: MouseEvent) => {
        const look = () => {
          const title = document.querySelector<HTMLTextAreaElement>('[data-place="0"] h1 textarea');
          // The title is a text area, so its value is compared and not its text. The timeout lets
          // the frame with the new title be painted first.
          if (title?.value === name) setTimeout(() => resolve(performance.now() - timeStamp));
          else requestAnimationFrame(look);
        };
        requestAnimationFrame(look);
      };
      // Capturing on the window hears the click before the app's handlers, even if one of them
      // stops it; once keeps it to a single tap.
      window.addEventListener('click', onClick, { capture: true, once: true });
    });
    Object.assign(window, { measured });
  }, name);
  await tap();
  return page.evaluate(() => (window as unknown as { measured: Promise<number> }).measured);
}

// What follows runs in the page.

async function addTables(sizes: readonly number[]): Promise<void> {
  const core = new window.WorkerCore();
  await core.init('/nuvex/data');
  const { workspaceId } = await core.send('SignUp', { name: 'Me', email: 'a@b.c', password: 'x' });
  for (const size of sizes) {
    const table = { parentViewId: workspaceId, name: `${size} rows`, layout: 1 };
    const { id: viewId } = await core.send('CreateView', table);
    const { id: name } = await core.send('GetPrimaryField', { value: viewId });
    const { rows } = await core.send('GetDatabase', { value: viewId });
    // A new table may come with rows of its own. They go first, so that the table ends up with
    // exactly the rows made below.
    for (const { id: rowId } of rows) await core.send('DeleteRow', { viewId, rowId });
    for (let row = 1; row <= size; row++) {
      const data = { cellDataByFieldId: { [name]: `Row ${row}` } };
      const created = core.send('CreateRow', { viewId, data });
      // Waiting for each thousandth row keeps at most 1000 requests from piling up, and is faster
      // than waiting for each. The last row is awaited too, for sizes such as 10 that never reach
      // a thousand.
      if (row % 1000 === 0 || row === size) await created;
    }
  }
}
