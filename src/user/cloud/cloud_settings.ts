import { services } from '~/base/services.ts';
import type { SdkConfig } from '~/bridge/core_initialisation.ts';
import { keyValueStorageKey } from '~/platform/key_value_storage.ts';
import { type AuthenticatorType, authenticatorTypes } from './authenticator_type.ts';

export type SupabaseServerConfig = SdkConfig['supabase_config'];

/** The cloud that this build offers from the start; empty when it offers none. */
export const defaultCloudBaseUrl: string = import.meta.env.VITE_CLOUD_BASE_URL ?? '';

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
    await storeServer({ type: 'velquistCloud', url: defaultCloudBaseUrl, anonKey: '' });
    return 'velquistCloud';
  }
  await setCloudType('local');
  return 'local';
}

const setCloudType = (type: AuthenticatorType): Promise<void> =>
  storage().set(keys.type, String(authenticatorTypes.indexOf(type)));

/** Who keeps the accounts, and what is needed to find them. */
export interface Server {
  readonly type: AuthenticatorType;
  /** Empty when nothing is set, and for this device. */
  readonly url: string;
  /** Only a Supabase project has one. */
  readonly anonKey: string;
}

/** The chosen server; with `ofType`, the last one of that type. */
export async function readServer(ofType?: AuthenticatorType): Promise<Server> {
  const type = ofType ?? (await readCloudType());
  if (type === 'local') return { type, url: '', anonKey: '' };
  if (type !== 'supabase') return { type, url: await readVelquistCloudBaseUrl(), anonKey: '' };
  const { url, anon_key: anonKey } = await readSupabaseServerConfig();
  return { type, url, anonKey };
}

/** The app must then start afresh: it reads these settings once. */
export async function storeServer({ type, url, anonKey }: Server): Promise<void> {
  await setCloudType(type);
  if (type === 'supabase') {
    await keep(keys.supabaseUrl, url);
    await keep(keys.supabaseAnonKey, anonKey);
  } else if (type !== 'local') await keep(keys.velquistBaseUrl, url);
}

const keep = (key: string, value: string): Promise<void> =>
  value ? storage().set(key, value) : storage().remove(key);

export const readVelquistCloudBaseUrl = async (): Promise<string> =>
  (await storage().get(keys.velquistBaseUrl)) ?? defaultCloudBaseUrl;

export const readSupabaseServerConfig = async (): Promise<SupabaseServerConfig> => ({
  // Earlier versions stored it as it was typed, and the core writes its paths right behind it.
  url: ((await storage().get(keys.supabaseUrl)) ?? '').replace(/\/+$/, ''),
  anon_key: (await storage().get(keys.supabaseAnonKey)) ?? '',
});
