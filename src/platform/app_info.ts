import { ServiceKey } from '~/base/services.ts';
import { version } from '../../package.json';
import { isPackaged } from './packaged.ts';

/** Which app this is, and on what it runs. */
interface AppInfo {
  readonly version: string;
  readonly buildNumber: string;
  /** Android's API level; undefined on other devices and in a browser. */
  readonly platformApiLevel: number | undefined;
}

export async function readAppInfo(): Promise<AppInfo> {
  const device = isPackaged() ? await (await import('@capacitor/device')).Device.getInfo() : undefined;
  return {
    version,
    buildNumber: import.meta.env.VITE_BUILD_NUMBER ?? '1',
    platformApiLevel: device?.androidSDKVersion,
  };
}

export const appInfoKey = new ServiceKey<AppInfo>('AppInfo');
