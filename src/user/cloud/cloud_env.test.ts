/*
 * Checks how stored settings become the CloudEnv of a run, and what isCloudSyncEnabled makes of
 * it. Each test fills an in-memory store through keep, then calls buildCloudEnv, which reads that
 * store through the registered service. The store must be registered first, and the env must be
 * registered by hand before isCloudSyncEnabled can look it up.
 */
import { afterAll, beforeEach, describe, expect, test, vi } from 'vitest';
import { services } from '~/base/services.ts';
import { KeyValueStorage, keyValueStorageKey } from '~/platform/key_value_storage.ts';
import { memoryPreferences } from '~/platform/testing/memory_preferences.ts';
import { buildCloudEnv, cloudEnvKey, isCloudSyncEnabled } from './cloud_env.ts';
import { readServer, storeServer } from './cloud_settings.ts';

const keep = (entries: Record<string, string>) =>
  services.register(keyValueStorageKey, () => new KeyValueStorage(memoryPreferences(entries)));

beforeEach(() => {
  // Any text that isn't empty passes the check in buildCloudEnv; without it every test here would
  // end at 'local'.
  vi.stubEnv('VITE_CLOUD_CORE', 'any');
  return services.reset();
});
afterAll(() => void vi.unstubAllEnvs());

test('a core without a cloud signs nobody in to one, whatever was chosen before', async () => {
  vi.stubEnv('VITE_CLOUD_CORE', undefined);
  // Type 2 is velquistCloud in authenticatorTypes, yet buildCloudEnv returns before it reads the
  // store.
  keep({ kCloudType: '2', kVelquistCloudBaseURL: 'https://h.org' });
  expect((await buildCloudEnv()).authenticatorType).toBe('local');
});

// The first case holds only while defaultCloudBaseUrl is empty, for an empty store would otherwise
// choose velquistCloud. In the second, '7' matches no place in the list, so readCloudType
// overwrites it with '0'.
test.each([
  ['on the first start', {}],
  ['when the stored type is unknown', { kCloudType: '7' }],
])('this device keeps the accounts %s', async (_when, entries) => {
  keep(entries);
  expect((await buildCloudEnv()).authenticatorType).toBe('local');
  expect(await services.get(keyValueStorageKey).get('kCloudType')).toBe('0');
});

describe('the addresses of the maker’s cloud', () => {
  // The web socket address keeps the host and port but drops the path, so /api is missing from it.
  // Type 4 falls back to port 8000, while a named port such as 81 replaces that but not 9999.
  // 'h.org' has no scheme and doesn't parse; 'javascript:' parses but is neither http nor https.
  test.each([
    ['3', 'https://h.org', 'https://h.org', 'wss://h.org/ws', 'https://h.org/gotrue'],
    [
      '3',
      'https://h.org:8443/api/',
      'https://h.org:8443/api',
      'wss://h.org:8443/ws',
      'https://h.org:8443/api/gotrue',
    ],
    ['2', 'HTTP://h.org', 'HTTP://h.org', 'ws://h.org/ws', 'HTTP://h.org/gotrue'],
    ['4', 'http://h.org/', 'http://h.org:8000', 'ws://h.org:8000/ws', 'http://h.org:9999'],
    ['4', 'http://h.org:81', 'http://h.org:81', 'ws://h.org:81/ws', 'http://h.org:9999'],
    ['2', '', '', '', ''],
    ['2', 'h.org', '', '', ''],
    ['2', 'javascript:alert(1)', '', '', ''],
  ])('type %s with "%s"', async (type, url, base_url, ws_base_url, gotrue_url) => {
    keep({ kCloudType: type, kVelquistCloudBaseURL: url });
    const env = await buildCloudEnv();
    expect(env).toEqual({
      authenticatorType: 'velquistCloud',
      velquistCloudConfig: { base_url, ws_base_url, gotrue_url },
      supabaseConfig: { url: '', anon_key: '' },
    });
    services.register(cloudEnvKey, () => env);
    expect(isCloudSyncEnabled()).toBe(base_url !== '');
  });
});

test('Supabase needs its address and its key', async () => {
  keep({ kCloudType: '1', kSupbaseURL: 'https://s.org' });
  const env = await buildCloudEnv();
  services.register(cloudEnvKey, () => env);
  expect(env.supabaseConfig).toEqual({ url: 'https://s.org', anon_key: '' });
  // One empty value is enough to switch synchronising off, here the key.
  expect(isCloudSyncEnabled()).toBe(false);
});

test('what the settings store is what the next start reads', async () => {
  keep({});
  await storeServer({ type: 'velquistCloudSelfHost', url: 'https://h.org', anonKey: '' });
  expect((await buildCloudEnv()).velquistCloudConfig.base_url).toBe('https://h.org');
  // What is left empty counts as never set.
  await storeServer({ type: 'supabase', url: 'https://s.org', anonKey: '' });
  expect(await services.get(keyValueStorageKey).get('kSupabaseAnonKey')).toBeUndefined();
  expect(await readServer()).toEqual({ type: 'supabase', url: 'https://s.org', anonKey: '' });
});
