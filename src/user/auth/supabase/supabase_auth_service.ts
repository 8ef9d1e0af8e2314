import type { User } from '@supabase/auth-js';
import { makeFailure } from '~/base/result.ts';
import { type CoreResult, makeNuvexError, send } from '~/bridge/dispatch.ts';
import { logError } from '~/bridge/log.ts';
import { getDeviceId } from '~/platform/device_id.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { AuthTypePB, type UserProfilePB } from '~proto/user_pb.ts';
import type { OAuthPlatform, SignInLink } from '../auth_service.ts';
import { CoreAuthService } from '../core_auth_service.ts';
import { leaveToSignIn } from '../deep_link/leave_to_sign_in.ts';
import { returnAddress } from '../deep_link/return_address.ts';
import { signInByEmail } from '../deep_link/sign_in_attempt.ts';
import { explainRefusal } from './explain_refusal.ts';
import { sessionName, supabaseSessionStorage } from './session_storage.ts';
import type { SupabaseClient } from './supabase_client.ts';

/** Google is asked for a session that can be renewed, and asks the person each time. */
const googleParameters = { access_type: 'offline', prompt: 'consent' };

/** How long a sign-out waits for the project to hear of it, in milliseconds. */
const patience = 2000;

/** Accounts of a Supabase project: it proves who somebody is, then the core signs them in. */
export class SupabaseAuthService extends CoreAuthService {
  readonly #auth: SupabaseClient['auth'];

  constructor({ auth }: Pick<SupabaseClient, 'auth'>) {
    super(AuthTypePB.Supabase);
    this.#auth = auth;
  }

  override async signIn(email: string, password: string): Promise<CoreResult<UserProfilePB>> {
    const { data, error } = await this.#auth.signInWithPassword({ email, password });
    return error ? explainRefusal('supabase sign in error -10001', error) : this.#letIn(data.user);
  }

  override async signUp(name: string, email: string, password: string): Promise<CoreResult<UserProfilePB>> {
    const options = { emailRedirectTo: returnAddress() };
    const { data, error } = await this.#auth.signUp({ email, password, options });
    if (error) return explainRefusal('supabase sign up error -10002', error);
    if (data.session) return this.#keepIf(await super.signUp(name, email, password));
    // The project has sent an e-mail to confirm the address, whose link also signs in here. If the address already has
    // an account, it sends none, and doesn't say so.
    await signInByEmail.begin();
    return makeFailure(
      makeNuvexError(ErrorCode.AwaitingEmailConfirmation, t('signUp.lookForEmail', { email })),
    );
  }

  override async signInWithOAuth(
    provider: OAuthPlatform,
    isWanted?: () => boolean,
  ): Promise<CoreResult<UserProfilePB>> {
    await this.#forgetSession();
    const { data, error } = await this.#auth.signInWithOAuth({
      provider,
      options: { queryParams: provider === 'google' ? googleParameters : {}, skipBrowserRedirect: true },
    });
    if (error) return explainRefusal('supabase sign in with oauth error -10003', error);
    const page = new URL(data.url);
    // The client means that nobody is led there. The app does that itself.
    page.searchParams.delete('skip_http_redirect');
    return leaveToSignIn(page.href, isWanted);
  }

  override async signInWithLink({ proof }: SignInLink): Promise<CoreResult<UserProfilePB>> {
    const { data, error } = await this.#auth.exchangeCodeForSession(proof);
    return error ? explainRefusal('supabase sign in with oauth error -10003', error) : this.#letIn(data.user);
  }

  /** The session leaves this device whether the project can be told or not. */
  override async signOut(): Promise<CoreResult<void>> {
    const answer = super.signOut();
    await this.#forgetSession();
    return answer;
  }

  async #letIn({ id, email, new_email: newEmail }: User): Promise<CoreResult<UserProfilePB>> {
    const map = { uuid: id, email: email ?? newEmail ?? '', device_id: await getDeviceId() };
    return this.#keepIf(await send('OauthSignIn', { map, authenticator: AuthTypePB.Supabase }));
  }

  /** A session that the core has no use for would only lie about. */
  async #keepIf(answer: CoreResult<UserProfilePB>): Promise<CoreResult<UserProfilePB>> {
    if (answer.kind === 'failure') await this.#forgetSession();
    return answer;
  }

  async #forgetSession(): Promise<void> {
    const telling = this.#auth.signOut({ scope: 'local' }).catch(logError);
    await Promise.race([telling, new Promise((resolve) => setTimeout(resolve, patience))]);
    // The client renews an old session before it removes it, and may still be waiting for that.
    await supabaseSessionStorage.removeItem(sessionName);
  }
}
