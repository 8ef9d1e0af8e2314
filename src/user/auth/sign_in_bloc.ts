import { Bloc } from '~/base/bloc.ts';
import { services } from '~/base/services.ts';
import type { CoreResult } from '~/bridge/dispatch.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import type { UserProfilePB } from '~proto/user_pb.ts';
import { type AuthService, authServiceKey, type OAuthPlatform } from './auth_service.ts';
import {
  type DeepLinkState,
  signInCancelled,
  type VelquistCloudDeepLink,
  velquistCloudDeepLinkKey,
} from './velquist_cloud_deep_link.ts';

export type SignInEvent =
  | { readonly type: 'signedInWithOAuth'; readonly platform: OAuthPlatform }
  | { readonly type: 'signedInAsGuest' }
  | { readonly type: 'deepLinkStateChange'; readonly state: DeepLinkState }
  | { readonly type: 'cancel' };

export interface SignInState {
  /** A sign-in is running, here or in the browser. */
  readonly isSubmitting: boolean;
  readonly passwordError?: string;
  readonly emailError?: string;
  /** How the last sign-in ended. The screen acts on each new state that has it. */
  readonly successOrFail?: CoreResult<UserProfilePB>;
}

const idle: SignInState = { isSubmitting: false };
const submitting: SignInState = { isSubmitting: true };

export class SignInBloc extends Bloc<SignInEvent, SignInState> {
  readonly #authService: AuthService;
  /** There is one only while the maker's cloud keeps the accounts. */
  readonly #deepLink: VelquistCloudDeepLink | undefined;
  #guestSignUp: Promise<CoreResult<UserProfilePB>> | undefined;

  constructor(authService = services.get(authServiceKey)) {
    super(idle);
    this.#authService = authService;
    if (!services.has(velquistCloudDeepLinkKey)) return;
    const deepLink = services.get(velquistCloudDeepLinkKey);
    this.#deepLink = deepLink;
    this.onClose(
      deepLink.subscribeDeepLinkState((state) => this.add({ type: 'deepLinkStateChange', state })),
    );
    // A link that comes back later then finds nobody waiting, and restarts the app signed in.
    this.onClose(() => deepLink.cancelSignIn());
  }

  protected override async handle(event: SignInEvent): Promise<void> {
    switch (event.type) {
      case 'signedInWithOAuth':
        this.emit(submitting);
        this.#emitOutcome(await this.#authService.signInWithOAuth(event.platform));
        return;
      case 'signedInAsGuest':
        this.emit(submitting);
        this.#emitOutcome(await this.#signUpAsGuest());
        return;
      case 'deepLinkStateChange':
        if (event.state.type === 'loading') this.emit(submitting);
        else this.#emitOutcome(event.state.result);
        return;
      case 'cancel':
        this.emit(idle);
        this.#deepLink?.cancelSignIn();
    }
  }

  /** Whoever cancels and taps again gets the guest that is already being made: a second one would hide it. */
  #signUpAsGuest(): Promise<CoreResult<UserProfilePB>> {
    this.#guestSignUp ??= this.#authService.signUpAsGuest().finally(() => {
      this.#guestSignUp = undefined;
    });
    return this.#guestSignUp;
  }

  #emitOutcome(result: CoreResult<UserProfilePB>): void {
    const { passwordError, emailError, successOrFail } = this.state;
    if (result.kind === 'success') {
      this.emit({ isSubmitting: false, passwordError, emailError, successOrFail: result });
      return;
    }
    // Another sign-in has begun, or the person has gone back: the state is theirs already.
    if (result.failure === signInCancelled) return;
    const { code, msg } = result.failure;
    if (code === ErrorCode.EmailFormatInvalid) {
      this.emit({ isSubmitting: false, emailError: msg, successOrFail });
    } else if (code === ErrorCode.PasswordFormatInvalid) {
      this.emit({ isSubmitting: false, passwordError: msg, successOrFail });
    } else {
      this.emit({ isSubmitting: false, passwordError, emailError, successOrFail: result });
    }
  }
}
