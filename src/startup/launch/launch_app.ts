import { services } from '~/base/services.ts';
import { logError } from '~/bridge/log.ts';
import { leaveUnsaved } from '~/bridge/unsaved/unsaved.ts';
import { version } from '../../../package.json';
import { getIntegrationMode } from '../integration_mode.ts';
import { registerServices } from '../register_services.ts';
import { launchRunnerKey } from './launch_runner.ts';
import type { LaunchContext, LaunchTask } from './launch_task.ts';

/**
 * Starts the app afresh: ends what the last launch has started, registers all services anew, and runs
 * the tasks one after the other. The error of a task that fails comes out of here.
 */
export async function launchApp(restart: () => Promise<void>, tasks: readonly LaunchTask[]): Promise<void> {
  for (const failure of await services.reset()) logError(failure);
  // What the last run couldn't store any more is for this one.
  leaveUnsaved();
  const context: LaunchContext = {
    registry: services,
    mode: getIntegrationMode(),
    configuration: { version, environment: {} },
    restart,
  };
  await registerServices(context);
  await services.get(launchRunnerKey).run(tasks);
}
