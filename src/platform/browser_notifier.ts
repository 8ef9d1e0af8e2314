import type { Leave, Notifier } from './notifier.ts';

/** Some browsers have no notifications, or have them only for an app on the home screen. */
const canNotify = () => 'Notification' in globalThis && 'serviceWorker' in navigator;

const leaveOf = (permission: NotificationPermission): Leave =>
  permission === 'default' ? 'prompt' : permission;

/** What a tapped notice says to the open page; the service worker sends it. */
interface TapMessage {
  readonly tappedNotice?: string;
}

/** `new Notification` fails on phones: there only the service worker can show one, which also hears of the taps. */
export const browserNotifier: Notifier = {
  readLeave: async () => (canNotify() ? leaveOf(Notification.permission) : 'denied'),
  askLeave: async () => (canNotify() ? leaveOf(await Notification.requestPermission()) : 'denied'),
  show: async ({ tag, title, body }) => {
    const registration = await navigator.serviceWorker.getRegistration();
    if (!registration?.active) throw new Error('No service worker is there yet to show a notification.');
    await registration.showNotification(title, { tag, body, icon: '/icons/192.png' });
  },
  onTap: (listener) => {
    if (!canNotify()) return () => {};
    const hear = ({ data }: MessageEvent<TapMessage | undefined>) => {
      if (typeof data?.tappedNotice === 'string') listener(data.tappedNotice);
    };
    navigator.serviceWorker.addEventListener('message', hear);
    return () => navigator.serviceWorker.removeEventListener('message', hear);
  },
};
