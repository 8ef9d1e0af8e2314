import type { BrowserContext } from 'playwright-core';

declare global {
  interface Window {
    /** A finger taps twice, and means one thing. */
    isDoubleTap?: boolean;
  }
}

/**
 * Tests tap sooner than any person, and sometimes at the place of the tap before. That would be a double tap: the app takes
 * them apart by a key between them. Called before the app is opened.
 */
export const tapByTap = (context: BrowserContext): Promise<unknown> =>
  context.addInitScript(() => {
    const part = () => {
      if (!window.isDoubleTap) window.dispatchEvent(new Event('keyup'));
    };
    window.addEventListener('click', () => setTimeout(part), { capture: true });
  });
