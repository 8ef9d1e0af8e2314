import { logWarning } from '~/bridge/log.ts';
import { isPackaged } from '~/platform/packaged.ts';

/** A packed app has all its files with it, and a developer wants to see the newest ones. */
const canKeepApp = () => import.meta.env.PROD && !isPackaged() && 'serviceWorker' in navigator;

const hour = 60 * 60 * 1000;

/** From the next visit on, the app opens without a network, and looks for a new version of itself. */
export async function keepAppOffline(): Promise<void> {
  if (!canKeepApp()) return;
  try {
    lookNowAndThen(await navigator.serviceWorker.register('/service_worker.js'));
  } catch (error) {
    logWarning(error);
  }
}

/** The browser looks whenever the app is opened, but on a phone it can stay open for months. */
function lookNowAndThen(registration: ServiceWorkerRegistration): void {
  let lastLook = Date.now();
  document.addEventListener('visibilitychange', () => {
    if (document.visibilityState !== 'visible' || Date.now() - lastLook < hour) return;
    lastLook = Date.now();
    // Without a network there is none to be had; the next look comes.
    registration.update().catch(() => {});
  });
}
