/** What "Try again" does after a launch that failed. `launchAgain` starts the app afresh, in the same page. */
export const tryAgain = (_error: unknown, launchAgain: () => void): void => launchAgain();
