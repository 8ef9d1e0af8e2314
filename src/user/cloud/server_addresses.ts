import type { SdkConfig } from '~/bridge/core_initialisation.ts';
import { logError } from '~/bridge/log.ts';
import type { AuthenticatorType } from './authenticator_type.ts';

/** The addresses of the maker's cloud, as the core wants them; all empty when there is none. */
export type CloudServerConfig = SdkConfig['velquist_cloud_config'];
export const noCloudServer: CloudServerConfig = { base_url: '', ws_base_url: '', gotrue_url: '' };

/** Works out where the parts of the cloud answer. A port that the address names holds for all that stands behind it. */
export function deriveCloudServerConfig(baseUrl: string, type: AuthenticatorType): CloudServerConfig {
  const base = baseUrl.trim().replace(/\/+$/, '');
  if (!base) return noCloudServer;
  const url = parseServerUrl(base);
  if (!url) {
    logError('Failed to parse Velquist Cloud URL');
    return noCloudServer;
  }
  const webSocketScheme = url.protocol === 'https:' ? 'wss' : 'ws';
  if (type !== 'velquistCloudDevelop') {
    return {
      base_url: base,
      ws_base_url: `${webSocketScheme}://${url.host}/ws`,
      gotrue_url: `${base}/gotrue`,
    };
  }
  // A developer's machine runs the servers side by side, each on a port of its own.
  const port = url.port || '8000';
  return {
    base_url: `${url.protocol}//${url.hostname}:${port}`,
    ws_base_url: `${webSocketScheme}://${url.hostname}:${port}/ws`,
    gotrue_url: `${url.protocol}//${url.hostname}:9999`,
  };
}

function parseServerUrl(text: string): URL | undefined {
  const url = URL.canParse(text) ? new URL(text) : undefined;
  return url && /^https?:$/.test(url.protocol) ? url : undefined;
}
