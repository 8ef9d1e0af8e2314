import { services } from '~/base/services.ts';
import { AuthTypePB, type UserProfilePB } from '~proto/user_pb.ts';
import { cloudEnvKey } from './cloud_env.ts';

/**
 * Tells the accounts of this device apart: two servers may know different people by the same number. Guests have the
 * device in common, and no name.
 */
export function accountName({ authenticator, id }: UserProfilePB): string | undefined {
  if (authenticator === AuthTypePB.Local) return undefined;
  const { velquistCloudConfig, supabaseConfig } = services.get(cloudEnvKey);
  return `${id} at ${velquistCloudConfig.base_url || supabaseConfig.url}`;
}
