/**
 * Asks the browser to keep what the app has stored, even when space runs short. False when it may
 * still throw it away; people can then only be advised to install the app.
 */
export const keepStorage = async (): Promise<boolean> =>
  (await navigator.storage?.persist?.().catch(() => false)) ?? false;
