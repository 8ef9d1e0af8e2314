/*
 * Turns what a screen asks for into a message to the core and hands its answer back unchanged.
 * What the core can't do alone, signing in on a page or with a link, resolves to a failure rather
 * than throwing, so callers deal with one kind of result.
 */
import { makeFailure } from '~/base/result.ts';
import { type CoreResult, makeNuvexError, send } from '~/bridge/dispatch.ts';
import { logError } from '~/bridge/log.ts';
import { getDeviceId } from '~/platform/device_id.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { AuthTypePB, type UserProfilePB } from '~proto/user_pb.ts';
import type { AuthService, OAuthPlatform, SignInLink } from './auth_service.ts';

/**
 * The module is imported at the first sign-out, not together with this one. A failed import
 * rejects the same promise as a failed run, so one `catch` covers both.
 */
const forgetCopies = async () => (await import('~/platform/forget_copies.ts')).forgetCopies();

/** Accounts that the core alone looks after. The services of the clouds build on it. */
export class CoreAuthService implements AuthService {
  /**
   * Sent with `signIn` and `signUp`. A guest is `Local` whatever this is.
   */
  readonly #authType: AuthTypePB;

  constructor(authType: AuthTypePB) {
    this.#authType = authType;
  }

  async signIn(email: string, password: string): Promise<CoreResult<UserProfilePB>> {
    const deviceId = await getDeviceId();
    return send('SignInWithEmailPassword', { email, password, authType: this.#authType, deviceId });
  }

  async signUp(name: string, email: string, password: string): Promise<CoreResult<UserProfilePB>> {
    const deviceId = await getDeviceId();
    return send('SignUp', { name, email, password, authType: this.#authType, deviceId });
  }

  async signUpAsGuest(): Promise<CoreResult<UserProfilePB>> {
    return send('SignUp', {
      name: t('defaultUsername'),
      // The core wants both, and nobody ever types them: the domain is one that can't exist.
      email: `${crypto.randomUUID()}@guest.invalid`,
      password: crypto.randomUUID(),
      authType: AuthTypePB.Local,
      deviceId: await getDeviceId(),
    });
  }

  async signInWithOAuth(_platform: OAuthPlatform): Promise<CoreResult<UserProfilePB>> {
    return makeFailure(makeNuvexError(ErrorCode.Internal, 'Unsupported sign up action'));
  }

  async signInWithLink(_link: SignInLink): Promise<CoreResult<UserProfilePB>> {
    return makeFailure(makeNuvexError(ErrorCode.MissingAuthField, t('signIn.linkRefused')));
  }

  async signOut(): Promise<CoreResult<void>> {
    const answer = await send('SignOut');
    // Only after a success, since a refused sign-out leaves the user signed in. An error here is
    // logged and the answer stays a success: the session has ended by then.
    if (answer.kind === 'success') await forgetCopies().catch(logError);
    return answer;
  }

  getUser(): Promise<CoreResult<UserProfilePB>> {
    return send('GetUserProfile');
  }
}
