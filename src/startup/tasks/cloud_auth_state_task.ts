import { logError } from '~/bridge/log.ts';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { offerSecret } from '~/user/auth/encryption_secret.tsx';
import { listenToInvalidAuth } from '~/user/auth/invalid_auth.ts';
import { logOut } from '~/user/auth/log_out.ts';
import { currentCloudType } from '~/user/cloud/cloud_env.ts';
import type { LaunchTask } from '../launch/launch_task.ts';

/** Signs out when the cloud no longer accepts the session: the person can then sign in again. Their words stay. */
export class CloudAuthStateTask implements LaunchTask {
  #stop = () => {};

  initialize(): void {
    if (currentCloudType() === 'local') return;
    this.#stop = listenToInvalidAuth(() => {
      logError('The cloud no longer accepts the session.');
      // Once is enough, however often the core says it.
      this.#stop();
      void this.#signOut();
    });
  }

  async #signOut(): Promise<void> {
    if (import.meta.env.VITE_CLOUD_CORE) await offerSecret(t('signIn.ended'));
    const answer = await logOut();
    if (answer.kind === 'success')
      showMessage(t('signIn.ended'), { lines: 6, duration: 10_000, place: 'top' });
  }

  dispose(): void {
    this.#stop();
  }
}
