/*
 * Keeps the core's answer on whether reminders are enabled, as a bloc. Its constructor queues the
 * one kind of event there is, and handling that event asks the core and emits the answer.
 */
import { Bloc } from '~/base/bloc.ts';
import { ServiceKey } from '~/base/services.ts';
import { send } from '~/bridge/dispatch.ts';
import { logError } from '~/bridge/log.ts';

export interface NotificationSettingsState {
  readonly isNotificationsEnabled: boolean;
}

/** Whether reminders may show themselves. The core decides; until it has answered, they may. */
export class NotificationSettingsBloc extends Bloc<{ readonly type: 'load' }, NotificationSettingsState> {
  constructor() {
    super({ isNotificationsEnabled: true });
    this.add({ type: 'load' });
  }

  protected override async handle(): Promise<void> {
    const answer = await send('GetNotificationSettings');
    // Nothing is emitted after a failure, so the last known value stays, which is true at first.
    if (answer.kind === 'failure') return logError(answer.failure);
    this.emit({ isNotificationsEnabled: answer.value.notificationsEnabled });
  }
}

export const notificationSettingsKey = new ServiceKey<NotificationSettingsBloc>('NotificationSettingsBloc', {
  make: () => new NotificationSettingsBloc(),
  dispose: (bloc) => bloc.close(),
});
