import { Bloc } from '~/base/bloc.ts';
import { services } from '~/base/services.ts';
import type { CoreResult } from '~/bridge/dispatch.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import type { UserProfilePB } from '~proto/user_pb.ts';
import { authServiceKey } from './auth_service.ts';
import { endInWords } from './end_in_words.ts';
import { receiveLateSignIn } from './late_sign_in.ts';

type SignUpEvent =
  | { readonly type: 'emailChanged'; readonly email: string }
  | { readonly type: 'passwordChanged'; readonly password: string }
  | { readonly type: 'repeatPasswordChanged'; readonly password: string }
  | { readonly type: 'signUpWithUserEmailAndPassword' }
  | { readonly type: 'adviceTaken' }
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
  /** Why no account was made, or why it can't be used yet. A button beside it leads to the sign-in. */
  readonly advice?: string;
  /** How it ended last. The screen acts on each new state that has it. */
  readonly successOrFail?: CoreResult<UserProfilePB>;
}

/** Where a refusal is shown that one field is to blame for. */
const wrongFields: { readonly [Code in ErrorCode]?: 'emailError' | 'passwordError' } = {
  [ErrorCode.EmailFormatInvalid]: 'emailError',
  [ErrorCode.AwaitingEmailConfirmation]: 'emailError',
  [ErrorCode.PasswordFormatInvalid]: 'passwordError',
  [ErrorCode.PasswordNotMatch]: 'passwordError',
};

/** What keeps somebody from a new account, but not from signing in. */
const leadsToSignIn: readonly ErrorCode[] = [
  ErrorCode.EmailAlreadyExists,
  ErrorCode.AwaitingEmailConfirmation,
];

function outcomeOf(answer: CoreResult<UserProfilePB>, isNew: boolean): Partial<SignUpState> {
  if (answer.kind === 'success') return { successOrFail: answer };
  const { code, msg } = answer.failure;
  if (isNew && leadsToSignIn.includes(code)) return { advice: msg };
  const field = wrongFields[code];
  return field ? { [field]: msg } : { successOrFail: answer };
}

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
      case 'adviceTaken':
        return this.#change({});
      case 'signUpWithUserEmailAndPassword':
        return this.#submit(true);
      case 'signInWithUserEmailAndPassword':
        return this.#submit(false);
    }
  }

  #change(changed: Partial<SignUpState>): void {
    this.emit({ ...this.state, advice: undefined, successOrFail: undefined, ...changed });
  }

  /** What can be seen to be wrong before anything is sent: the first of it, from the top of the form down. */
  #findMistake(isNew: boolean): Partial<SignUpState> | undefined {
    const { password, repeatedPassword } = this.state;
    const email = this.#email;
    if (!email) return { emailError: t('signUp.emptyEmailError') };
    if (!/^[^\s@]+@[^\s@]+$/.test(email)) return { emailError: t('signUp.invalidEmailError') };
    if (!password) return { passwordError: t('signUp.emptyPasswordError') };
    if (!isNew) return undefined;
    if (!repeatedPassword) return { repeatPasswordError: t('signUp.repeatPasswordEmptyError') };
    if (password !== repeatedPassword) return { repeatPasswordError: t('signUp.unmatchedPasswordError') };
  }

  get #email(): string {
    return this.state.email?.trim() ?? '';
  }

  async #submit(isNew: boolean): Promise<void> {
    if (this.state.isSubmitting) return;
    const mistake = this.#findMistake(isNew);
    this.#change({
      isSubmitting: !mistake,
      emailError: undefined,
      passwordError: undefined,
      repeatPasswordError: undefined,
      ...mistake,
    });
    if (mistake) return;
    const email = this.#email;
    const { password = '' } = this.state;
    const answer = await endInWords(
      isNew ? this.#authService.signUp(email, email, password) : this.#authService.signIn(email, password),
    );
    if (answer.kind === 'success' && this.isClosed) return receiveLateSignIn();
    this.#change({ isSubmitting: false, ...outcomeOf(answer, isNew) });
  }
}
