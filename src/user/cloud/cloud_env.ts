import { ServiceKey, services } from '~/base/services.ts';
import type { AuthenticatorType } from './authenticator_type.ts';
import {
  readCloudType,
  readSupabaseServerConfig,
  readVelquistCloudBaseUrl,
  type SupabaseServerConfig,
} from './cloud_settings.ts';
import { type CloudServerConfig, deriveCloudServerConfig, noCloudServer } from './server_addresses.ts';

/** Who keeps the accounts during this run, and where. Only a restart changes it. */
export interface CloudEnv {
  /** The three ways to host the maker's cloud are one here. */
  readonly authenticatorType: Extract<AuthenticatorType, 'local' | 'supabase' | 'velquistCloud'>;
  readonly velquistCloudConfig: CloudServerConfig;
  readonly supabaseConfig: SupabaseServerConfig;
}

export const cloudEnvKey = new ServiceKey<CloudEnv>('CloudEnv');

export async function buildCloudEnv(): Promise<CloudEnv> {
  const env: CloudEnv = {
    authenticatorType: 'local',
    velquistCloudConfig: noCloudServer,
    supabaseConfig: { url: '', anon_key: '' },
  };
  // Only a core with a cloud can sign anybody in to one.
  if (!import.meta.env.VITE_CLOUD_CORE) return env;
  const type = await readCloudType();
  if (type === 'local') return env;
  if (type === 'supabase') {
    return { ...env, authenticatorType: type, supabaseConfig: await readSupabaseServerConfig() };
  }
  const velquistCloudConfig = deriveCloudServerConfig(await readVelquistCloudBaseUrl(), type);
  return { ...env, authenticatorType: 'velquistCloud', velquistCloudConfig };
}

export const currentCloudType = (): CloudEnv['authenticatorType'] =>
  services.get(cloudEnvKey).authenticatorType;

/** Whether a cloud is chosen and all its addresses are known, so that people can sign in and have their pages synchronised. */
export function isCloudSyncEnabled(): boolean {
  const { authenticatorType, supabaseConfig, velquistCloudConfig } = services.get(cloudEnvKey);
  if (authenticatorType === 'local') return false;
  const config = authenticatorType === 'supabase' ? supabaseConfig : velquistCloudConfig;
  return Object.values(config).every((value) => value !== '');
}
