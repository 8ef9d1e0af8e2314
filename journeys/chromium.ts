import { chromium, type LaunchOptions } from 'playwright-core';

interface Launcher {
  _innerDefaultArgs: (options: LaunchOptions) => string[];
}
const launcher = (
  chromium as unknown as { _connection: { toImpl: (type: unknown) => Launcher } }
)._connection.toImpl(chromium);
const { _innerDefaultArgs: defaultArgs } = launcher;

/**
 * For the address bar of each window, though nobody sees it, Chromium keeps two pages of its own: a fifth of all that a
 * journey makes the machine do.
 */
const addressBar = ['WebUIOmniboxPopup', 'WebUIOmniboxAimPopup'];

launcher._innerDefaultArgs = (options) => [
  // Of several such lists Chromium takes the last, and Playwright needs what is in its own.
  ...defaultArgs.call(launcher, options).map((arg) => arg.replace('--disable-features=', `$&${addressBar},`)),
  // Letters are as wide as they are for people, also where Chromium has no window.
  '--font-render-hinting=none',
];

export { chromium };
