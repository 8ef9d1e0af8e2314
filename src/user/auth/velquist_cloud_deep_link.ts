import { Broadcast } from '~/base/broadcast.ts';
import { makeFailure } from '~/base/result.ts';
import { ServiceKey } from '~/base/services.ts';
import { type CoreResult, makeNuvexError, send } from '~/bridge/dispatch.ts';
import { logError, logLevel0 } from '~/bridge/log.ts';
import { getDeviceId } from '~/platform/device_id.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { AuthTypePB, type UserProfilePB } from '~proto/user_pb.ts';

type SignInResult = CoreResult<UserProfilePB>;

/** How far the sign-in is that a link has brought. */
export type DeepLinkState =
  { readonly type: 'loading' } | { readonly type: 'finish'; readonly result: SignInResult };

/** The outcome of a sign-in that the person gave up, or began anew. There is nothing to tell them. */
export const signInCancelled = makeNuvexError(ErrorCode.ConnectCancel, 'The sign-in was cancelled.');

/**
 * Where a sign-in that went through the browser comes back. Its link carries the tokens, so no part
 * of it is ever logged or shown.
 */
export class VelquistCloudDeepLink {
  readonly #onUnawaited: (result: SignInResult) => void;
  readonly #states = new Broadcast<DeepLinkState>();
  #pendingSignIn: ((result: SignInResult) => void) | undefined;

  /** `onUnawaited` gets the outcome when no screen waits for it, as when the phone had closed the app meanwhile. */
  constructor(onUnawaited: (result: SignInResult) => void) {
    this.#onUnawaited = onUnawaited;
  }

  readonly subscribeDeepLinkState = this.#states.subscribe;

  /** The outcome of the sign-in that the next link brings. Whoever waited before is told that theirs was cancelled. */
  waitForSignIn(): Promise<SignInResult> {
    this.cancelSignIn();
    return new Promise((finish) => {
      this.#pendingSignIn = finish;
    });
  }

  cancelSignIn(): void {
    if (this.#pendingSignIn) this.#finish(makeFailure(signInCancelled));
  }

  async handleDeepLink(link: string): Promise<void> {
    logLevel0('onDeepLink');
    if (!link.includes('access_token')) {
      const error = link
        ? makeNuvexError(ErrorCode.MissingAuthField, t('signIn.linkRefused'))
        : makeNuvexError(ErrorCode.UnexpectedEmpty, 'Unexpected empty deeplink');
      logError(error);
      this.#finish(makeFailure(error));
      return;
    }
    const map = { sign_in_url: link, device_id: await getDeviceId() };
    this.#states.emit({ type: 'loading' });
    const result = await send('OauthSignIn', { map, authenticator: AuthTypePB.VelquistCloud });
    this.#states.emit({ type: 'finish', result });
    this.#finish(result);
  }

  #finish(result: SignInResult): void {
    const finish = this.#pendingSignIn ?? this.#onUnawaited;
    this.#pendingSignIn = undefined;
    finish(result);
  }
}

export const velquistCloudDeepLinkKey = new ServiceKey<VelquistCloudDeepLink>('VelquistCloudDeepLink');
