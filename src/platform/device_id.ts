import { services } from '~/base/services.ts';
import { logError } from '~/bridge/log.ts';
import { keyValueStorageKey } from './key_value_storage.ts';

/**
 * Tells this device from the person's others. It is drawn at random on first use: it names the
 * installation and says nothing about the phone. Empty when it can't be kept.
 */
export async function getDeviceId(): Promise<string> {
  if (import.meta.env.MODE === 'test') return 'test_device_id';
  try {
    return await services.get(keyValueStorageKey).update('kDeviceId', (id) => id ?? crypto.randomUUID());
  } catch (error) {
    logError(error);
    return '';
  }
}
