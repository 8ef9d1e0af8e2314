/*
 * Keeps the core's answer on whether reminders are enabled. Creating the store starts a load
 * without waiting for it; `load` can be called again, and tells its caller whether it worked.
 */
import { makeSuccess } from '~/base/result.ts';
import { ServiceKey } from '~/base/services.ts';
import { Store } from '~/base/store.ts';
import { type CoreResult, send } from '~/bridge/dispatch.ts';
import { logRefusal } from '~/bridge/log_refusal.ts';

interface NotificationSettingsState {
  readonly isNotificationsEnabled: boolean;
}

/** Whether reminders may show themselves. The core decides; until it has answered, they may. */
class NotificationSettings extends Store<NotificationSettingsState> {
  constructor() {
    super({ isNotificationsEnabled: true });
    void this.load();
  }

  async load(): Promise<CoreResult<void>> {
    const answer = await send('GetNotificationSettings');
    if (answer.kind === 'failure') {
      logRefusal(answer.failure);
      // The state stays as it was: the last answer, or true if there has been none.
      return answer;
    }
    this.emit({ isNotificationsEnabled: answer.value.notificationsEnabled });
    return makeSuccess(undefined);
  }
}

export const notificationSettingsKey = new ServiceKey<NotificationSettings>('NotificationSettings', {
  make: () => new NotificationSettings(),
});
