import { logError } from '~/bridge/log.ts';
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
      void logOut();
    });
  }

  dispose(): void {
    this.#stop();
  }
}
