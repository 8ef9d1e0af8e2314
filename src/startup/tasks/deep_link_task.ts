import { isPackaged } from '~/platform/packaged.ts';
import { isCloudSyncEnabled } from '~/user/cloud/cloud_env.ts';
import type { LaunchTask } from '../launch/launch_task.ts';

/** Hears of the links with which people come back to a packaged app. It may ask them something, so it follows the screen. */
export class DeepLinkTask implements LaunchTask {
  async initialize(): Promise<void> {
    if (!isPackaged() || !isCloudSyncEnabled()) return;
    if (import.meta.env.VITE_CLOUD_CORE) {
      await (await import('../sign_in/receive_deep_links.ts')).receiveDeepLinks();
    }
  }
}
