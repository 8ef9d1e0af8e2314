/*
 * Measures the built app's home in one browser page: how soon the tree is painted after its data
 * came, how evenly it scrolls and how soon a new name shows. A script put in before the app's own
 * notes the arrival of the largest worker message on the window, and the later steps read it from
 * there. One chapter is opened first, because both the reloads and the scrolling need its rows in
 * the tree. The app and the phone are closed in reverse order, also when a step fails.
 */
import type { Page } from 'playwright-core';
import { Phone } from '../journeys/phone.ts';
import { serveBuiltApp } from '../journeys/serve_app.ts';
import { fillStore } from './fill_store.ts';
import { type Measurement, median } from './measurement.ts';

declare global {
  interface Window {
    /** When the largest answer of the core came: that is the page tree. */
    treeArrived: number;
    largestAnswer: number;
  }
}

/** The home of the built app with 10,000 pages, 500 of them in an open one. */
export default async function measureHome(): Promise<Measurement[]> {
  const phone = await Phone.unpack();
  try {
    const { page } = phone;
    const app = await serveBuiltApp(await fillStore(page, 20, 499));
    try {
      // Init scripts run in each new document before its own scripts, so the patch is in place
      // again after every reload and before the app makes its worker.
      await page.addInitScript(noteTreeArrival);
      await page.goto(app.address);
      // The reloads in showHome wait for Page 0, so they need this chapter to stay open from one
      // load to the next.
      await row(page, 'Chapter 1').getByRole('button', { name: 'Show the pages inside' }).tap();
      await row(page, 'Page 0').waitFor();

      const showing: number[] = [];
      for (let round = 0; round < 7; round++) showing.push(await showHome(page, app.address));
      const frames = await scroll(page);
      const renaming: number[] = [];
      // Each round needs another name: with the same one no text would change and the observer in
      // rename would wait for ever.
      for (let round = 0; round < 7; round++) renaming.push(await rename(page, `New name ${round}`));
      return [
        {
          name: 'from the page tree’s arrival to its first frame',
          value: median(showing),
          unit: 'ms',
          limit: 300,
        },
        {
          name: 'scrolling: the usual time between two frames',
          value: median(frames),
          unit: 'ms',
          limit: 17,
        },
        {
          name: 'scrolling: frames that came late',
          value: (100 * frames.filter((time) => time > 25).length) / frames.length,
          unit: '%',
          limit: 5,
        },
        { name: 'from a new name’s enter key to its frame', value: median(renaming), unit: 'ms', limit: 100 },
      ];
    } finally {
      await app.close();
    }
  } finally {
    await phone.throwAway();
  }
}

const row = (page: Page, name: string) => page.getByRole('treeitem', { name, exact: true });

/**
 * Runs in the page. It wraps the worker's addEventListener, so handlers set through onmessage
 * aren't noticed.
 */
function noteTreeArrival(): void {
  window.largestAnswer = 0;
  const { addEventListener } = Worker.prototype;
  Worker.prototype.addEventListener = function (this: Worker, ...given: unknown[]) {
    if (given[0] === 'message') {
      // This listener is added before the caller's own, so the time is taken before the app starts
      // to decode the message.
      addEventListener.call(this, 'message', (event) => {
        const size = (event as MessageEvent).data.bytes?.length ?? 0;
        // Only a larger message moves the time. With sizes 200, 5000 and 300, the arrival of the
        // 5000 stays.
        if (size <= window.largestAnswer) return;
        window.largestAnswer = size;
        window.treeArrived = performance.now();
      });
    }
    addEventListener.apply(this, given as Parameters<typeof addEventListener>);
  } as typeof addEventListener;
}

/** Opens the home afresh. Gives the time from the tree's arrival until its open part has been painted. */
async function showHome(page: Page, address: string): Promise<number> {
  // Leaving for an empty page ends the old document first, so its work doesn't run into the new
  // measurement.
  await page.goto('about:blank');
  await page.goto(address, { waitUntil: 'commit' });
  return page.evaluate(
    () =>
      new Promise<number>((resolve) => {
        const look = () => {
          if (document.querySelector('[role="treeitem"][aria-label="Page 0"]')) {
            // The look runs before a frame is painted; the timeout lets that frame go out before
            // the clock is read.
            setTimeout(() => resolve(performance.now() - window.treeArrived));
          } else {
            requestAnimationFrame(look);
          }
        };
        requestAnimationFrame(look);
      }),
  );
}

/** Flings through the open page's 500 rows. Gives the time between each two frames. */
async function scroll(page: Page): Promise<number[]> {
  const session = await page.context().newCDPSession(page);
  await page.evaluate(() => {
    const times: number[] = [];
    const note = (time: number) => {
      times.push(time);
      requestAnimationFrame(note);
    };
    requestAnimationFrame(note);
    Object.assign(window, { frameTimes: times });
  });
  for (const yDistance of [-12_000, 12_000]) {
    // 12,000 px at 6000 px a second is about two seconds each way, first down and then back up.
    await session.send('Input.synthesizeScrollGesture', {
      x: 195,
      y: 500,
      yDistance,
      speed: 6000,
      gestureSourceType: 'touch',
    });
  }
  const times = await page.evaluate(() => (window as unknown as { frameTimes: number[] }).frameTimes);
  // The index runs one behind, so each time has its predecessor taken off: 100, 116, 133 give 16
  // and 17.
  return times.slice(1).map((time, index) => time - times[index]!);
}

/** Gives the time from the enter key until the new name has been painted. Nothing else in the tree may change. */
async function rename(page: Page, name: string): Promise<number> {
  await page.getByRole('treeitem').nth(3).getByRole('button', { name: 'More actions' }).tap();
  await page.getByRole('button', { name: 'Rename', exact: true }).tap();
  await page.getByRole('textbox', { name: 'Rename' }).fill(name);
  // The promise is put on the window and not returned, since evaluate would otherwise wait for it
  // before the enter key is pressed.
  await page.evaluate((name) => {
    const measured = new Promise<number>((resolve, reject) => {
      let begin = 0;
      document.addEventListener(
        'keydown',
        (event) => {
          // An event's timeStamp and performance.now() count from the same origin, so they can be
          // subtracted. It also includes the time the key waited for the main thread.
          begin = event.timeStamp;
        },
        { capture: true, once: true },
      );
      const tree = document.querySelector('[role="tree"]')!;
      const changes = new MutationObserver((records) => {
        // Only texts changed in place are observed. A row that is replaced by new elements gives
        // no such record.
        const texts = records.filter(({ type }) => type === 'characterData');
        if (texts.length === 0) return;
        changes.disconnect();
        // Once rejected, the promise ignores the resolve that still follows below.
        if (texts.length > 1 || texts[0]!.target.textContent !== name)
          reject(new Error('More than one row changed'));
        requestAnimationFrame(() => setTimeout(() => resolve(performance.now() - begin)));
      });
      changes.observe(tree, { subtree: true, characterData: true });
    });
    Object.assign(window, { renamed: measured });
  }, name);
  await page.keyboard.press('Enter');
  const time = await page.evaluate(() => (window as unknown as { renamed: Promise<number> }).renamed);
  // The dialog must be gone before the next round taps a row again.
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  return time;
}
