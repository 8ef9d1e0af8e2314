import type { LocalNotificationsPlugin, PermissionStatus } from '@capacitor/local-notifications';
import type { Alarm, Leave, Notice, Notifier } from './notifier.ts';

const leaveOf = ({ display }: PermissionStatus): Leave =>
  display === 'prompt-with-rationale' ? 'prompt' : display;

/** The phone keeps what is to be shown, also while the app is closed and after the phone was off. */
export function phoneNotifier(
  load: () => Promise<{ LocalNotifications: LocalNotificationsPlugin }> = () =>
    import('@capacitor/local-notifications'),
): Required<Notifier> {
  const call = async <Answer>(ask: (plugin: LocalNotificationsPlugin) => Promise<Answer>) =>
    ask((await load()).LocalNotifications);
  return {
    readLeave: async () => leaveOf(await call((plugin) => plugin.checkPermissions())),
    askLeave: async () => leaveOf(await call((plugin) => plugin.requestPermissions())),
    show: async (notice) =>
      void (await call((plugin) => plugin.schedule({ notifications: [written(notice)] }))),
    onTap: (listener) => {
      // The tap that opened the app waits until somebody listens.
      const listening = call((plugin) =>
        plugin.addListener('localNotificationActionPerformed', ({ notification }) =>
          listener(String(notification.extra?.tag ?? '')),
        ),
      );
      return () => void listening.then((handle) => handle.remove());
    },
    alarms: {
      pending: async () => {
        const { notifications } = await call((plugin) => plugin.getPending());
        return notifications.map(({ id, title, body, extra }) => ({
          tag: String(extra?.tag ?? ''),
          number: id,
          title,
          body,
          at: new Date(Number(extra?.at)),
        }));
      },
      set: async (alarms) => {
        const notifications = alarms.map((alarm) => ({
          ...written(alarm),
          // Also when the phone sleeps.
          schedule: { at: alarm.at, allowWhileIdle: true },
        }));
        if (notifications.length > 0) await call((plugin) => plugin.schedule({ notifications }));
      },
      takeBack: async (numbers) => {
        const notifications = numbers.map((id) => ({ id }));
        if (notifications.length > 0) await call((plugin) => plugin.cancel({ notifications }));
      },
    },
  };
}

/** An iPhone doesn't say when it will show what it keeps, so that is written beside the tag. */
const written = ({ number, title, body, tag, ...rest }: Notice | Alarm) => ({
  id: number,
  title,
  body,
  extra: { tag, ...('at' in rest && { at: rest.at.getTime() }) },
});
