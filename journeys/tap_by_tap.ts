import type { BrowserContext } from 'playwright-core';

declare global {
  interface Window {
    /** Set while a test means a double tap. */
    isDoubleTap?: boolean;
  }
}

/** Keeps quick taps of a test from counting as double taps, by a key event after each. Called before the app opens. */
export const tapByTap = (context: BrowserContext): Promise<unknown> =>
  context.addInitScript(() => {
    const part = () => {
      if (!window.isDoubleTap) window.dispatchEvent(new Event('keyup'));
    };
    window.addEventListener('click', () => setTimeout(part), { capture: true });
  });
