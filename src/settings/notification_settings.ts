import { ServiceKey } from '~/base/services.ts';
import { Store } from '~/base/store.ts';
import { send } from '~/bridge/dispatch.ts';
import { logError } from '~/bridge/log.ts';

export interface NotificationSettingsState {
  readonly isNotificationsEnabled: boolean;
}

/** Whether reminders may show themselves. The core decides; until it has answered, they may. */
export class NotificationSettings extends Store<NotificationSettingsState> {
  constructor() {
    super({ isNotificationsEnabled: true });
    void this.#load();
  }

  async #load(): Promise<void> {
    const answer = await send('GetNotificationSettings');
    if (answer.kind === 'failure') return logError(answer.failure);
    this.emit({ isNotificationsEnabled: answer.value.notificationsEnabled });
  }
}

export const notificationSettingsKey = new ServiceKey<NotificationSettings>('NotificationSettings', {
  make: () => new NotificationSettings(),
});
