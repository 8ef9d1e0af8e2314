import { isPackaged } from './packaged.ts';

/**
 * Asks the browser to keep what the app has stored, even when space runs short. False when it may
 * still throw it away; people can then only be advised to install the app.
 */
export const keepStorage = async (): Promise<boolean> =>
  (await navigator.storage?.persist?.().catch(() => false)) ?? false;

/** Whether the browser hands that question on to the person. Only Firefox does, and again each time. */
export const asksPersonToKeep = (): boolean => /\bFirefox\//.test(navigator.userAgent);

/**
 * Whether this may be a browser that deletes what a site has stored after seven days without a visit.
 * Apple's does, and on an iPhone all others are made of it. An installed app is spared.
 */
export const forgetsAfterDays = (): boolean =>
  navigator.vendor.startsWith('Apple') && !isPackaged() && !matchMedia('(display-mode: standalone)').matches;

/** Whether the app goes to a home screen there, and not to a computer's dock. An iPad says that it is a Mac. */
export const hasHomeScreen = (): boolean => navigator.maxTouchPoints > 0;
