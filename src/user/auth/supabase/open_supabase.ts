import type { ServiceRegistry } from '~/base/services.ts';
import { logLevel0 } from '~/bridge/log.ts';
import type { SupabaseServerConfig } from '../../cloud/cloud_settings.ts';
import { authServiceKey } from '../auth_service.ts';
import { SupabaseAuthService } from './supabase_auth_service.ts';
import { SupabaseClient } from './supabase_client.ts';
import { SupabaseRealtimeRelay } from './supabase_realtime_relay.ts';

/**
 * The one door to all that speaks with a Supabase project. Whoever opens it loads the client's libraries, so it is
 * imported only where a project keeps the accounts. Returns what ends it all.
 */
export function openSupabase(registry: ServiceRegistry, config: SupabaseServerConfig): () => Promise<void> {
  const client = new SupabaseClient(config);
  client.auth.onAuthStateChange((event) => logLevel0(`Supabase auth state change: ${event}`));
  registry.register(authServiceKey, () => new SupabaseAuthService(client));
  const relay = new SupabaseRealtimeRelay(client);
  void relay.start();
  return async () => {
    relay.dispose();
    await client.dispose();
  };
}
