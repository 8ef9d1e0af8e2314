import { Bloc } from '~/base/bloc.ts';
import { makeFailure } from '~/base/result.ts';
import { services } from '~/base/services.ts';
import { type CoreResult, makeNuvexError } from '~/bridge/dispatch.ts';
import { isPackaged } from '~/platform/packaged.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import type { UserProfilePB } from '~proto/user_pb.ts';
import { type AuthService, authServiceKey, type OAuthPlatform } from './auth_service.ts';
import { signInCancelled, signInOnPage } from './deep_link/sign_in_attempt.ts';
import { endInWords } from './end_in_words.ts';

type SignInEvent =
  | { readonly type: 'signedInWithOAuth'; readonly platform: OAuthPlatform }
  | { readonly type: 'signedInAsGuest' }
  | { readonly type: 'cancel' };

interface SignInState {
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
  #guestSignUp: Promise<CoreResult<UserProfilePB>> | undefined;

  constructor(authService = services.get(authServiceKey)) {
    super(idle);
    this.#authService = authService;
    if (import.meta.env.VITE_CLOUD_CORE && !isPackaged()) void this.#noticeReturn();
  }

  protected override async handle(event: SignInEvent): Promise<void> {
    switch (event.type) {
      case 'signedInWithOAuth':
        this.emit(submitting);
        this.#emitOutcome(await endInWords(this.#leaveFor(event.platform)));
        return;
      case 'signedInAsGuest':
        this.emit(submitting);
        this.#emitOutcome(await endInWords(this.#signUpAsGuest()));
        return;
      case 'cancel':
        this.emit(idle);
        if (import.meta.env.VITE_CLOUD_CORE) await signInOnPage.end();
    }
  }

  /** Nobody is led away from where they have gone on meanwhile. */
  #leaveFor(platform: OAuthPlatform): Promise<CoreResult<UserProfilePB>> {
    return this.#authService.signInWithOAuth(platform, () => !this.isClosed);
  }

  /** Whoever left this tab for a sign-in page and is back without its link has turned round there. */
  async #noticeReturn(): Promise<void> {
    if (!(await signInOnPage.end())) return;
    this.#emitOutcome(makeFailure(makeNuvexError(ErrorCode.UserUnauthorized, t('signIn.notFinished'))));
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
    // The person has gone back: the state is theirs already.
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
