import { logWarning } from '~/bridge/log.ts';
import { isPackaged } from '~/platform/packaged.ts';

/** A packed app has all its files with it, and a developer wants to see the newest ones. */
const canKeepApp = () => import.meta.env.PROD && !isPackaged() && 'serviceWorker' in navigator;

/** From the next visit on, the app opens without a network, and looks for a new version of itself. */
export async function keepAppOffline(): Promise<void> {
  if (!canKeepApp()) return;
  try {
    await navigator.serviceWorker.register('/service_worker.js');
  } catch (error) {
    logWarning(error);
  }
}

/** Loads the newest version, and opens the app again with it. */
export async function updateApp(): Promise<void> {
  try {
    const registration = canKeepApp() ? await navigator.serviceWorker.getRegistration() : undefined;
    await registration?.update();
    const next = registration?.installing;
    if (next) {
      await new Promise<void>((finish) => {
        next.addEventListener('statechange', () => next.state !== 'installing' && finish());
      });
    }
  } catch (error) {
    // Without a network there is no newer version to be had; the page then says again what is wrong.
    logWarning(error);
  }
  location.reload();
}
