/*
 * Asks the registered network listener for a report and is done once that has finished.
 */
import type { LaunchContext, LaunchTask } from '../launch/launch_task.ts';
import { networkListenerKey } from '../network_listener.ts';

export class NetworkStateTask implements LaunchTask {
  async initialize({ registry }: LaunchContext): Promise<void> {
    await registry.get(networkListenerKey).report();
  }
}
