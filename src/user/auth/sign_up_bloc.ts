import { Bloc } from '~/base/bloc.ts';
import { runApplication } from '~/base/run_application.ts';
import { services } from '~/base/services.ts';
import type { CoreResult } from '~/bridge/dispatch.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import type { UserProfilePB } from '~proto/user_pb.ts';
import { authServiceKey } from './auth_service.ts';
import { endInWords } from './end_in_words.ts';

type SignUpEvent =
  | { readonly type: 'emailChanged'; readonly email: string }
  | { readonly type: 'passwordChanged'; readonly password: string }
  | { readonly type: 'repeatPasswordChanged'; readonly password: string }
  | { readonly type: 'signUpWithUserEmailAndPassword' }
  /** Whoever has an account already gets in with the same fields. */
  | { readonly type: 'signInWithUserEmailAndPassword' };

interface SignUpState {
  readonly email?: string;
  readonly password?: string;
  readonly repeatedPassword?: string;
  readonly isSubmitting: boolean;
  readonly passwordError?: string;
  readonly repeatPasswordError?: string;
  readonly emailError?: string;
  /** How it ended last. The screen acts on each new state that has it. */
  readonly successOrFail?: CoreResult<UserProfilePB>;
}

/** Where a refusal is shown that one field is to blame for. */
const wrongFields: { readonly [Code in ErrorCode]?: 'emailError' | 'passwordError' } = {
  [ErrorCode.EmailFormatInvalid]: 'emailError',
  [ErrorCode.EmailAlreadyExists]: 'emailError',
  [ErrorCode.PasswordFormatInvalid]: 'passwordError',
  [ErrorCode.PasswordNotMatch]: 'passwordError',
};

/** An account with an e-mail address and a password: a new one, or one's own. */
export class SignUpBloc extends Bloc<SignUpEvent, SignUpState> {
  readonly #authService = services.get(authServiceKey);

  constructor() {
    super({ isSubmitting: false });
  }

  protected override handle(event: SignUpEvent): void | Promise<void> {
    switch (event.type) {
      case 'emailChanged':
        return this.#change({ email: event.email, emailError: undefined });
      case 'passwordChanged':
        return this.#change({ password: event.password, passwordError: undefined });
      case 'repeatPasswordChanged':
        return this.#change({ repeatedPassword: event.password, repeatPasswordError: undefined });
      case 'signUpWithUserEmailAndPassword':
        return this.#signUp();
      case 'signInWithUserEmailAndPassword':
        return this.#submit((email, password) => this.#authService.signIn(email, password));
    }
  }

  #change(changed: Partial<SignUpState>): void {
    this.emit({ ...this.state, successOrFail: undefined, ...changed });
  }

  #signUp(): void | Promise<void> {
    const { password, repeatedPassword } = this.state;
    if (!password) return this.#change({ passwordError: t('signUp.emptyPasswordError') });
    if (!repeatedPassword) return this.#change({ repeatPasswordError: t('signUp.repeatPasswordEmptyError') });
    if (password !== repeatedPassword) {
      return this.#change({ repeatPasswordError: t('signUp.unmatchedPasswordError') });
    }
    return this.#submit((email, password) => this.#authService.signUp(email, email, password));
  }

  async #submit(
    send: (email: string, password: string) => Promise<CoreResult<UserProfilePB>>,
  ): Promise<void> {
    const { password = '', isSubmitting } = this.state;
    if (isSubmitting) return;
    const email = this.state.email?.trim() ?? '';
    if (!/^[^\s@]+@[^\s@]+$/.test(email)) return this.#change({ emailError: t('signUp.invalidEmailError') });
    this.#change({
      isSubmitting: true,
      emailError: undefined,
      passwordError: undefined,
      repeatPasswordError: undefined,
    });
    const answer = await endInWords(send(email, password));
    // Whoever has left the screen meanwhile is in all the same.
    if (answer.kind === 'success' && this.isClosed) return runApplication();
    const field = answer.kind === 'failure' && wrongFields[answer.failure.code];
    const outcome = field ? { [field]: answer.failure.msg } : { successOrFail: answer };
    this.#change({ isSubmitting: false, ...outcome });
  }
}
