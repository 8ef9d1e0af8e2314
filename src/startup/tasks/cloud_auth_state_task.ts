import { logError } from '~/bridge/log.ts';
import { listenToInvalidAuth } from '~/user/auth/invalid_auth.ts';
import { currentCloudType } from '~/user/cloud/cloud_env.ts';
import type { LaunchContext, LaunchTask } from '../launch/launch_task.ts';

/** Starts the app afresh when the maker's cloud no longer accepts the session: the person can then sign in again. */
export class CloudAuthStateTask implements LaunchTask {
  #stop = () => {};

  initialize({ restart }: LaunchContext): void {
    if (currentCloudType() !== 'velquistCloud') return;
    this.#stop = listenToInvalidAuth((message) => {
      logError(message);
      void restart();
    });
  }

  dispose(): void {
    this.#stop();
  }
}
