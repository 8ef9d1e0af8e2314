import type { BrowserContext, Page } from 'playwright-core';

declare global {
  interface Window {
    /** The requests that the core hasn't answered yet, by their port. */
    unanswered: Set<number>;
    /** What the browser's own database hasn't stored yet. */
    unstored: Set<IDBTransaction>;
    /** What closes goes back in the browser's history. */
    isGoingBack: boolean;
  }
}

/**
 * Keeps count of the requests to the core, of what the browser is storing, and of the steps back. Called before the
 * app is opened.
 */
export const countRequests = (context: BrowserContext): Promise<unknown> =>
  context.addInitScript(() => {
    const { postMessage, terminate } = Worker.prototype;
    const cores = new WeakSet<Worker>();
    const ended = new WeakSet<Worker>();
    window.unanswered = new Set();
    Worker.prototype.postMessage = function (
      this: Worker,
      message: { type: string; port: number },
      options?: StructuredSerializeOptions,
    ) {
      if (message.type === 'asyncEvent' && !ended.has(this)) {
        if (!cores.has(this)) {
          cores.add(this);
          this.addEventListener('message', ({ data }) => {
            if (data.type === 'post') window.unanswered.delete(data.port);
          });
        }
        window.unanswered.add(message.port);
      }
      postMessage.call(this, message, options);
    } as typeof postMessage;
    // The app ends also a core that has died. It answers nothing more.
    Worker.prototype.terminate = function () {
      ended.add(this);
      if (cores.has(this)) window.unanswered.clear();
      terminate.call(this);
    };
    const { transaction } = IDBDatabase.prototype;
    window.unstored = new Set();
    IDBDatabase.prototype.transaction = function (...stores) {
      const begun = transaction.apply(this, stores);
      if (begun.mode !== 'readonly') window.unstored.add(begun);
      for (const ended of ['complete', 'abort']) {
        begun.addEventListener(ended, () => window.unstored.delete(begun));
      }
      return begun;
    };
    const { go } = history;
    history.go = (steps) => {
      window.isGoingBack = true;
      go.call(history, steps);
    };
    window.addEventListener('popstate', () => {
      window.isGoingBack = false;
    });
  });

/** Lets time go by on the page's own clock: what was due before has then happened, however busy the machine is. */
export const pass = (page: Page, time: number): Promise<void> =>
  page.evaluate((time) => new Promise((resolve) => setTimeout(resolve, time)), time);

/**
 * Waits until the page has done what it puts off for a moment, the core all that it was asked, and the browser has
 * stored what it was given. Also before an address is opened right after something has closed: a step back calls
 * that off.
 */
export async function settled(page: Page): Promise<void> {
  await pass(page, 350);
  await page.waitForFunction(
    () => window.unanswered.size === 0 && window.unstored.size === 0 && !window.isGoingBack,
  );
}
