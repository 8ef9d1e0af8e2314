import { authServiceKey } from '~/user/auth/auth_service.ts';
import { cloudEnvKey, isCloudSyncEnabled } from '~/user/cloud/cloud_env.ts';
import type { LaunchContext, LaunchTask } from '../launch/launch_task.ts';

/** Brings what signs people in to the cloud that was chosen. A build without a cloud has none of these programs. */
export class AccountTask implements LaunchTask {
  #end = async () => {};

  async initialize({ registry }: LaunchContext): Promise<void> {
    if (!isCloudSyncEnabled()) return;
    const { authenticatorType, supabaseConfig } = registry.get(cloudEnvKey);
    if (import.meta.env.VITE_CLOUD_CORE) {
      if (authenticatorType === 'supabase') {
        const { openSupabase } = await import('~/user/auth/supabase/open_supabase.ts');
        this.#end = openSupabase(registry, supabaseConfig);
      } else {
        const { VelquistCloudAuthService } = await import('~/user/auth/velquist_cloud_auth_service.ts');
        registry.register(authServiceKey, () => new VelquistCloudAuthService());
      }
    }
  }

  dispose(): Promise<void> {
    return this.#end();
  }
}
