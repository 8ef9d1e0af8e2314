import type { Page } from 'playwright-core';

declare global {
  interface Window {
    refusedRequest?: string | undefined;
  }
}

/**
 * Spoils the name of some requests on their way to the core, which then refuses them. Called before the
 * app is opened; `refuse` says which.
 */
export async function makeCoreRefusable(page: Page): Promise<void> {
  await page.addInitScript(() => {
    const { postMessage } = Worker.prototype;
    Worker.prototype.postMessage = function (this: Worker, message: { request?: Uint8Array }) {
      const name = window.refusedRequest;
      const { request } = message;
      if (name && request) {
        const text = String.fromCharCode(...request.subarray(0, 60));
        const at = text.indexOf(name);
        if (at >= 0) request[at] = 'X'.charCodeAt(0);
      }
      postMessage.call(this, message);
    } as typeof postMessage;
  });
}

/** From now on the core refuses requests of this name; none when it is left out. */
export const refuse = (page: Page, name?: string): Promise<void> =>
  page.evaluate((refused) => {
    window.refusedRequest = refused;
  }, name);
