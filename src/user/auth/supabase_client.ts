import { makeFailure, makeSuccess, type Result } from '~/base/result.ts';
import type { SupabaseServerConfig } from '../cloud/cloud_settings.ts';

export interface SupabaseUser {
  readonly id: string;
  readonly email: string;
}

/** Asks a Supabase project who somebody is. It holds the session for as long as the app runs. */
export class SupabaseClient {
  readonly #config: SupabaseServerConfig;
  #accessToken: string | undefined;

  constructor(config: SupabaseServerConfig) {
    this.#config = config;
  }

  signInWithPassword(email: string, password: string): Promise<Result<SupabaseUser, string>> {
    return this.#authenticate('token?grant_type=password', { email, password });
  }

  signUp(email: string, password: string): Promise<Result<SupabaseUser, string>> {
    return this.#authenticate('signup', { email, password });
  }

  /** Forgets the session, even when the server can't be told. */
  async signOut(): Promise<Result<void, string>> {
    const token = this.#accessToken;
    this.#accessToken = undefined;
    if (!token) return makeSuccess(undefined);
    const answer = await this.#post('logout', undefined, token);
    return answer.kind === 'success' ? makeSuccess(undefined) : answer;
  }

  async #authenticate(path: string, credentials: object): Promise<Result<SupabaseUser, string>> {
    const answer = await this.#post(path, credentials);
    if (answer.kind === 'failure') return answer;
    const session = answer.value as { access_token?: string; user?: Partial<SupabaseUser> };
    // A sign-up that still has to be confirmed by e-mail answers the user without a session.
    const user = session.user ?? (answer.value as Partial<SupabaseUser>);
    if (!user.id) return makeFailure('The answer names no user');
    this.#accessToken = session.access_token;
    return makeSuccess({ id: user.id, email: user.email ?? '' });
  }

  /** A failure says what went wrong, without anything that the user has entered. */
  async #post(path: string, body?: object, token = this.#config.anon_key): Promise<Result<object, string>> {
    if (!this.#config.url) return makeFailure('No server is set');
    try {
      const response = await fetch(`${this.#config.url.replace(/\/+$/, '')}/auth/v1/${path}`, {
        method: 'POST',
        headers: {
          apikey: this.#config.anon_key,
          authorization: `Bearer ${token}`,
          'content-type': 'application/json',
        },
        body: body && JSON.stringify(body),
      });
      if (!response.ok) return makeFailure(`The server answers ${response.status}`);
      return makeSuccess(response.status === 204 ? {} : ((await response.json()) ?? {}));
    } catch (error) {
      return makeFailure(`The server can't be reached: ${error instanceof Error ? error.name : 'unknown'}`);
    }
  }
}
