import { isPackaged } from '~/platform/packaged.ts';
import { appId } from '../../../../capacitor.config.json';

/**
 * Where a sign-in page leads back to. It is always the app's own: nothing that comes in from outside can name another.
 * A packaged app is found by its scheme, which `scripts/native_files.mjs` tells the phone.
 */
export const returnAddress = (): string =>
  isPackaged() ? `${appId}://login-callback` : `${location.origin}/login-callback`;
