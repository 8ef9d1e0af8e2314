/*
 * Puts the project's answer before the core's: signing in and up ask the client first, and the
 * core hears of it only after a success. A refusal is logged with its cause, while the caller gets
 * a fixed message. Signing out is different, as the core is asked whatever the project says.
 */
import { makeFailure } from '~/base/result.ts';
import { type CoreResult, makeNuvexError, send } from '~/bridge/dispatch.ts';
import { logError } from '~/bridge/log.ts';
import { getDeviceId } from '~/platform/device_id.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { AuthTypePB, type UserProfilePB } from '~proto/user_pb.ts';
import { CoreAuthService } from './core_auth_service.ts';
import type { SupabaseClient } from './supabase_client.ts';

const unauthorized = (message: string) => makeFailure(makeNuvexError(ErrorCode.UserUnauthorized, message));

/** Accounts of a Supabase project: it proves who somebody is, then the core signs them in. */
export class SupabaseAuthService extends CoreAuthService {
  readonly #client: SupabaseClient;

  constructor(client: SupabaseClient) {
    super(AuthTypePB.Supabase);
    this.#client = client;
  }

  override async signIn(email: string, password: string): Promise<CoreResult<UserProfilePB>> {
    const user = await this.#client.signInWithPassword(email, password);
    if (user.kind === 'failure') {
      logError(user.failure);
      return unauthorized('supabase sign in error -10001');
    }
    // The client turns a missing address into an empty string, so `email` is a string in each
    // case.
    const map = { uuid: user.value.id, email: user.value.email, device_id: await getDeviceId() };
    return send('OauthSignIn', { map, authenticator: AuthTypePB.Supabase });
  }

  override async signUp(name: string, email: string, password: string): Promise<CoreResult<UserProfilePB>> {
    const user = await this.#client.signUp(email, password);
    if (user.kind === 'success') return super.signUp(name, email, password);
    logError(user.failure);
    return unauthorized('supabase sign up error -10002');
  }

  override async signOut(): Promise<CoreResult<void>> {
    // A server that fails comes back as a value and doesn't throw, so the core's sign-out below is
    // still reached. The client has dropped its token by then.
    const answer = await this.#client.signOut();
    if (answer.kind === 'failure') logError(answer.failure);
    return super.signOut();
  }
}
