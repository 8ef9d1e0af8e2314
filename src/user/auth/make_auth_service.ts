/*
 * Builds the sign-in service from the settings of the cloud environment: `authenticatorType`
 * chooses the class, and `supabaseConfig` matters to one branch only. Each call makes a new
 * object, so sharing one is up to the caller.
 */
import { services } from '~/base/services.ts';
import { AuthTypePB } from '~proto/user_pb.ts';
import { cloudEnvKey } from '../cloud/cloud_env.ts';
import type { AuthService } from './auth_service.ts';
import { CoreAuthService } from './core_auth_service.ts';
import { SupabaseAuthService } from './supabase_auth_service.ts';
import { SupabaseClient } from './supabase_client.ts';
import { VelquistCloudAuthService } from './velquist_cloud_auth_service.ts';
import { velquistCloudDeepLinkKey } from './velquist_cloud_deep_link.ts';

/** The service that fits whoever keeps the accounts in this run. */
export function makeAuthService(): AuthService {
  const { authenticatorType, supabaseConfig } = services.get(cloudEnvKey);
  // There is no default: the cases have to cover every type, or the function would end without a
  // service.
  switch (authenticatorType) {
    case 'local':
      return new CoreAuthService(AuthTypePB.Local);
    case 'supabase':
      return new SupabaseAuthService(new SupabaseClient(supabaseConfig));
    case 'velquistCloud':
      return new VelquistCloudAuthService(services.get(velquistCloudDeepLinkKey));
  }
}
