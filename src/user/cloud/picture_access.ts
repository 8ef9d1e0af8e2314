import { services } from '~/base/services.ts';
import { logError } from '~/bridge/log.ts';
import type { PictureAccess } from '~/platform/pictures/picture_access.ts';
import { userProfileKey } from '../user_profile.ts';
import { accountName } from './account_name.ts';
import { cloudEnvKey } from './cloud_env.ts';

/**
 * Whether a picture lies on the file host of the person's cloud: its own domain, or one within it. A name that
 * merely contains the domain is somebody else's.
 */
function isCloudPicture(address: URL): boolean {
  const { base_url: cloudAddress } = services.get(cloudEnvKey).velquistCloudConfig;
  if (!cloudAddress || address.protocol !== 'https:') return false;
  const cloud = new URL(cloudAddress);
  const isWithin = address.hostname === cloud.hostname || address.hostname.endsWith(`.${cloud.hostname}`);
  return isWithin && address.port === cloud.port;
}

/** People's own pictures in the cloud are shown to nobody without their token, which goes nowhere else. */
export const cloudPictureAccess: PictureAccess = async (address) => {
  if (!isCloudPicture(address)) return undefined;
  const profile = services.get(userProfileKey);
  if (!profile.state) await profile.load();
  const account = profile.state && accountName(profile.state);
  const token = account && accessTokenIn(profile.state.token);
  return token ? { account, headers: { Authorization: `Bearer ${token}` } } : undefined;
};

function accessTokenIn(token: string): string | undefined {
  try {
    const { access_token: accessToken } = JSON.parse(token);
    if (typeof accessToken === 'string') return accessToken;
    logError('unable to decode token: there is none in it');
  } catch (error) {
    // What the parser says can quote the token.
    logError(`unable to decode token: ${error instanceof Error ? error.name : 'unknown'}`);
  }
  return undefined;
}
