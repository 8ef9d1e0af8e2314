import { GoTrueClient } from '@supabase/auth-js';
import { RealtimeClient } from '@supabase/realtime-js';
import type { SupabaseServerConfig } from '../../cloud/cloud_settings.ts';
import { sessionName, supabaseSessionStorage } from './session_storage.ts';

/** In milliseconds. A project that takes longer doesn't answer any more. */
const longestWait = 30_000;

/**
 * A Supabase project: `auth` proves who somebody is and renews their session, `realtime` tells of changes. After a
 * restart the library warns of several clients: it also counts those that have ended.
 */
export class SupabaseClient {
  readonly auth: GoTrueClient;
  readonly realtime: RealtimeClient;

  constructor({ url, anon_key: anonKey }: SupabaseServerConfig) {
    const project = url.replace(/\/+$/, '');
    this.auth = new GoTrueClient({
      url: `${project}/auth/v1`,
      headers: { apikey: anonKey, Authorization: `Bearer ${anonKey}` },
      storage: supabaseSessionStorage,
      storageKey: sessionName,
      flowType: 'pkce',
      fetch: (address, request) => fetch(address, { ...request, signal: AbortSignal.timeout(longestWait) }),
      // The app takes the link off the address itself, before anything else runs.
      detectSessionInUrl: false,
    });
    this.realtime = new RealtimeClient(`${project.replace(/^http/i, 'ws')}/realtime/v1`, {
      params: { apikey: anonKey },
      accessToken: async () => (await this.auth.getSession()).data.session?.access_token ?? anonKey,
    });
  }

  async dispose(): Promise<void> {
    // One that is still reading its session begins to renew it afterwards, beside the next launch's client.
    void this.auth.initialize().then(() => this.auth.dispose());
    await Promise.all([this.realtime.disconnect(), this.auth.dispose()]);
  }
}
