import type { IntegrationMode } from '~/base/integration_mode.ts';
import { connectTo } from './connection.ts';
import { notificationPort } from './notifications.ts';
import { CoreStart, type NativeCore } from './protocol/native_core.ts';

/** What the core learns at its start. Its JSON form has exactly these keys, in this order. */
export interface SdkConfig {
  readonly root: string;
  readonly app_version: string;
  /** The folder in use, which names the store. */
  readonly custom_app_path: string;
  /** The folder that is used unless the user chose another. */
  readonly origin_app_path: string;
  readonly device_id: string;
  readonly authenticator_type: number;
  readonly supabase_config: { readonly url: string; readonly anon_key: string };
  readonly velquist_cloud_config: {
    readonly base_url: string;
    readonly ws_base_url: string;
    readonly gotrue_url: string;
  };
  readonly envs: Readonly<Record<string, string>>;
}

/** The default data folder inside the one that the platform gives the app. */
export function getApplicationDataDirectory(supportFolder: string, mode: IntegrationMode): string {
  switch (mode) {
    case 'release':
      return `${supportFolder}/data`;
    case 'develop':
      return `${supportFolder}/data_dev`;
    default:
      return `${supportFolder}/.sandbox`;
  }
}

/** The core refused to start; `code` says why. */
export class CoreStartError extends Error {
  override readonly name = 'CoreStartError';
  constructor(readonly code: number) {
    super('Failed to initialize the SDK');
  }
}

/**
 * Connects the app to the core and starts it. A restart of the app calls it again with fresh values.
 * `waitForTurn` is for a store that another tab has: the core is started again once it resolves. `start` is for
 * a store that doesn't just open.
 */
export async function initNativeSdk(
  core: NativeCore,
  configuration: SdkConfig,
  waitForTurn?: (configuration: string) => Promise<void>,
  start: (configuration: string) => Promise<number> = (json) => core.initSdk(json),
): Promise<void> {
  connectTo(core);
  core.setStreamPort(notificationPort());
  const json = JSON.stringify(configuration);
  let code = await start(json);
  while (code === CoreStart.InUse && waitForTurn) {
    await waitForTurn(json);
    code = await start(json);
  }
  if (code !== CoreStart.Ready) throw new CoreStartError(code);
}
