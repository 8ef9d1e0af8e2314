import { appInfoKey, readAppInfo } from '~/platform/app_info.ts';
import type { LaunchContext, LaunchTask } from '../launch/launch_task.ts';

/** Lets every screen know the app's version and the device that it runs on. */
export class AppInfoTask implements LaunchTask {
  async initialize({ registry }: LaunchContext): Promise<void> {
    const info = await readAppInfo();
    registry.register(appInfoKey, () => info);
  }
}
