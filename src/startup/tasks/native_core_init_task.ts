/*
 * Starts the running core with the settings of this launch and is done when initNativeSdk is. The
 * cloud settings come from the registry, so cloudEnvKey has to be registered before; the version
 * and the environment come from the launch's configuration.
 */
import { initNativeSdk } from '~/bridge/core_initialisation.ts';
import { getDeviceId } from '~/platform/device_id.ts';
import { authenticatorTypes } from '~/user/cloud/authenticator_type.ts';
import { cloudEnvKey } from '~/user/cloud/cloud_env.ts';
import { runningCore } from '../core_worker.ts';
import { dataFolder, supportFolder } from '../data_folder.ts';
import type { LaunchContext, LaunchTask } from '../launch/launch_task.ts';

/** Starts the core on the data folder. The tasks that follow may send requests. */
export class NativeCoreInitTask implements LaunchTask {
  async initialize({ registry, configuration }: LaunchContext): Promise<void> {
    const { authenticatorType, supabaseConfig, velquistCloudConfig } = registry.get(cloudEnvKey);
    // The authenticator goes over as its position in authenticatorTypes, so reordering that list
    // changes what the core is told. A type that isn't in it would become -1.
    await initNativeSdk(runningCore(), {
      root: supportFolder,
      app_version: configuration.version,
      custom_app_path: dataFolder(),
      origin_app_path: dataFolder(),
      device_id: await getDeviceId(),
      authenticator_type: authenticatorTypes.indexOf(authenticatorType),
      supabase_config: supabaseConfig,
      velquist_cloud_config: velquistCloudConfig,
      envs: configuration.environment,
    });
  }
}
