import { services } from '~/base/services.ts';
import type { SdkConfig } from '~/bridge/core_initialisation.ts';
import { keyValueStorageKey } from '~/platform/key_value_storage.ts';
import { type AuthenticatorType, authenticatorTypes } from './authenticator_type.ts';

export type SupabaseServerConfig = SdkConfig['supabase_config'];

/** The cloud that this build offers from the start; empty when it offers none. */
const defaultCloudBaseUrl: string = import.meta.env.VITE_CLOUD_BASE_URL ?? '';

const keys = {
  type: 'kCloudType',
  velquistBaseUrl: 'kVelquistCloudBaseURL',
  supabaseUrl: 'kSupbaseURL',
  supabaseAnonKey: 'kSupabaseAnonKey',
} as const;

const storage = () => services.get(keyValueStorageKey);

/**
 * Who keeps the accounts. The first start settles it: the build's own cloud if it has one, else
 * this device. What can't be read counts as this device, never as a cloud that nobody chose.
 */
export async function readCloudType(): Promise<AuthenticatorType> {
  const stored = await storage().get(keys.type);
  const type = authenticatorTypes.find((_, index) => stored === String(index));
  if (type) return type;
  if (stored === undefined && defaultCloudBaseUrl) {
    await setCloudTypeAndBaseUrl(defaultCloudBaseUrl, 'velquistCloud');
    return 'velquistCloud';
  }
  await setCloudType('local');
  return 'local';
}

// Whoever changes these settings restarts the app: they are read once at its start.

export const setCloudType = (type: AuthenticatorType): Promise<void> =>
  storage().set(keys.type, String(authenticatorTypes.indexOf(type)));

export const readVelquistCloudBaseUrl = async (): Promise<string> =>
  (await storage().get(keys.velquistBaseUrl)) ?? defaultCloudBaseUrl;

export const setVelquistCloudBaseUrl = (url: string | undefined): Promise<void> =>
  storage().set(keys.velquistBaseUrl, url ?? '');

export async function setCloudTypeAndBaseUrl(url: string, type: AuthenticatorType): Promise<void> {
  await setCloudType(type);
  await setVelquistCloudBaseUrl(url);
}

export const useSelfHostedCloud = (url: string): Promise<void> =>
  setCloudTypeAndBaseUrl(url, 'velquistCloudSelfHost');

export const readSupabaseServerConfig = async (): Promise<SupabaseServerConfig> => ({
  url: (await storage().get(keys.supabaseUrl)) ?? '',
  anon_key: (await storage().get(keys.supabaseAnonKey)) ?? '',
});

export async function setSupabaseServerConfig({ url, anon_key }: SupabaseServerConfig): Promise<void> {
  await storage().set(keys.supabaseUrl, url);
  await storage().set(keys.supabaseAnonKey, anon_key);
}
