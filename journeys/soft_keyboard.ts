import type { Page } from 'playwright-core';

declare global {
  interface Window {
    hideSoftKeyboard: () => void;
  }
}

export const keyboardHeight = 300;

/**
 * Gives the phone a soft keyboard. Like a real one it comes up a moment after a text field has got the
 * focus, covers the lower end of the page, and goes with the focus. Called before the app is opened.
 */
export const giveSoftKeyboard = (page: Page, height = keyboardHeight): Promise<unknown> =>
  page.addInitScript((fullHeight) => {
    const { visualViewport } = window;
    const viewport = new EventTarget();
    let height = 0;
    Object.defineProperties(viewport, {
      height: { get: () => visualViewport!.height - height },
      width: { get: () => visualViewport!.width },
      scale: { value: 1 },
      offsetTop: { value: 0 },
    });
    Object.defineProperty(window, 'visualViewport', { value: viewport });

    const keyboard = document.createElement('div');
    keyboard.style.cssText =
      'position: fixed; inset: auto 0 0; z-index: 9; block-size: 0; background: var(--keyboard)';
    const resize = (newHeight: number) => {
      if (height === newHeight) return;
      height = newHeight;
      keyboard.style.blockSize = `${height}px`;
      document.documentElement.append(keyboard);
      viewport.dispatchEvent(new Event('resize'));
    };
    // The field keeps the focus when a person puts the keyboard away.
    window.hideSoftKeyboard = () => resize(0);

    let timer: ReturnType<typeof setTimeout> | undefined;
    const moveSoon = () => {
      clearTimeout(timer);
      timer = setTimeout(() => {
        timer = undefined;
        resize(document.activeElement?.matches('input, textarea') ? fullHeight : 0);
      }, 150);
    };
    for (const moved of ['focusin', 'focusout']) document.addEventListener(moved, moveSoon);
    // A tap that has begun on the page ends there, not on the keyboard.
    for (const touched of ['touchstart', 'touchend']) {
      document.addEventListener(touched, () => timer !== undefined && moveSoon(), true);
    }
  }, height);
