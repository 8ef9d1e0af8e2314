/*
 * Takes an e-mail address and a password and leaves the rest to a SignUpBloc, which the screen and
 * its form share. What is typed goes to the bloc as events; errors, advice and the outcome come
 * back in its state, and useOutcome acts on the outcome. The local isNew switches between making
 * an account and signing in. While the bloc has advice, that stands in place of the form.
 */
import { type KeyboardEvent, useRef, useState } from 'react';
import { useOwnBloc, useStore } from '~/base/react.ts';
import { belongsToWord } from '~/platform/belongs_to_word.ts';
import { NuvexAppBar } from '~/ui_kit/app_bar/nuvex_app_bar.tsx';
import { ObscurableTextField } from '~/ui_kit/elements/obscurable_text_field.tsx';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { PlainTextButton, RoundedTextButton } from '~/ui_kit/elements/text_buttons.tsx';
import { usePageAboveKeyboard } from '~/ui_kit/sheet/keyboard_inset.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { SignUpBloc } from '~/user/auth/sign_up_bloc.ts';
import { LogoTitle } from './logo_title.tsx';
import css from './sign_up_screen.module.css';
import { useOutcome } from './use_sign_in.ts';

/** Makes an account with an e-mail address, or signs in to one. */
export function SignUpScreen() {
  // The bloc belongs to the screen and not to the form, because the form is unmounted while advice
  // is shown. When it returns, its fields start from the values in the bloc's state.
  const bloc = useOwnBloc(() => new SignUpBloc(), []);
  const { advice, successOrFail } = useStore(bloc);
  // This asks for messages at the bottom, where sayWhyNotSignedIn would otherwise put them at the
  // top.
  useOutcome(successOrFail, 'bottom');
  const [isNew, setNew] = useState(true);
  const page = useRef<HTMLElement>(null);
  const title = t(isNew ? 'signUp.title' : 'signUp.signInTitle');
  // Both steps are needed: the event tells the bloc that the advice was taken, and isNew makes the
  // form that returns the one for signing in, without the field for repeating the password.
  const signIn = () => {
    setNew(false);
    bloc.add({ type: 'adviceTaken' });
  };
  return (
    <main ref={page} className={css.screen} style={{ insetBlockEnd: usePageAboveKeyboard(page) }}>
      <NuvexAppBar title="" titleText={title} showDivider={false} />
      {advice ? (
        <div className={css.form}>
          <div>
            <LogoTitle title={title} logoSize={60} />
          </div>
          <div role="alert">
            <StyledText as="p" lineHeight={20} textAlign="center" maxLines={Infinity}>
              {advice}
            </StyledText>
          </div>
          <div className={css.submit}>
            <RoundedTextButton title={t('signIn.buttonText')} height={48} radius={8} onPressed={signIn} />
          </div>
        </div>
      ) : (
        <AccountForm bloc={bloc} title={title} isNew={isNew} onNewChanged={setNew} />
      )}
    </main>
  );
}

/**
 * isNew is kept by the parent, since the button under the advice changes it too. The form only
 * asks for a change through onNewChanged.
 */
interface AccountFormProps {
  bloc: SignUpBloc;
  title: string;
  isNew: boolean;
  onNewChanged: (isNew: boolean) => void;
}

function AccountForm({ bloc, title, isNew, onNewChanged }: AccountFormProps) {
  const state = useStore(bloc);
  const { isSubmitting, emailError, passwordError, repeatPasswordError } = state;
  // The event carries no values: the fields have already sent theirs to the bloc with each change.
  const submit = () =>
    bloc.add({ type: isNew ? 'signUpWithUserEmailAndPassword' : 'signInWithUserEmailAndPassword' });
  /** Enter leads from field to field, and in the last one it submits. */
  const handleKey = ({ key, nativeEvent, target, currentTarget }: KeyboardEvent<HTMLFormElement>) => {
    // The handler sits on the form, so it also hears Enter on the buttons. The check for an input
    // leaves those to react in their own way.
    if (key !== 'Enter' || belongsToWord(nativeEvent) || !(target instanceof HTMLInputElement)) return;
    // The fields are looked up at each Enter, in document order, because their number changes with
    // isNew. With one input per field, Enter in the second leads to the third for a new account;
    // when signing in, the second is the last, so next is undefined and the form is submitted.
    const fields = [...currentTarget.querySelectorAll('input')];
    const next = fields[fields.indexOf(target) + 1];
    if (next) next.focus();
    else submit();
  };
  // The browser's own submit is prevented, as it would load the page anew and lose what is in
  // memory. Requests go out through submit alone, from the button or from Enter in the last field.
  return (
    // Browsers offer to fill in and to keep what stands in a form.
    <form className={css.form} onSubmit={(event) => event.preventDefault()} onKeyDown={handleKey}>
      <div>
        <LogoTitle title={title} logoSize={60} />
      </div>
      <div className={css.fields}>
        <ObscurableTextField
          hintText={t('signUp.emailHint')}
          keyboardType="email"
          autoComplete="username"
          initialText={state.email}
          errorText={emailError}
          onChanged={(email) => bloc.add({ type: 'emailChanged', email })}
        />
        <ObscurableTextField
          hintText={t('signUp.passwordHint')}
          obscureToggle
          autoComplete={isNew ? 'new-password' : 'current-password'}
          initialText={state.password}
          errorText={passwordError}
          onChanged={(password) => bloc.add({ type: 'passwordChanged', password })}
        />
        {isNew && (
          <ObscurableTextField
            hintText={t('signUp.repeatPasswordHint')}
            obscureToggle
            autoComplete="new-password"
            initialText={state.repeatedPassword}
            errorText={repeatPasswordError}
            onChanged={(password) => bloc.add({ type: 'repeatPasswordChanged', password })}
          />
        )}
      </div>
      <div className={css.submit}>
        <RoundedTextButton
          title={t(isNew ? 'signUp.getStartedText' : 'signIn.buttonText')}
          height={48}
          radius={8}
          onPressed={submit}
        />
      </div>
      <div className={css.other}>
        <StyledText color="var(--text-2)" textAlign="center" maxLines={2}>
          {t(isNew ? 'signUp.alreadyHaveAnAccount' : 'signUp.noAccountYet')}
        </StyledText>
        <PlainTextButton
          className={css.change}
          text={t(isNew ? 'signIn.buttonText' : 'signUp.title')}
          fontColor="var(--accent-text)"
          fontWeight={500}
          onPressed={() => onNewChanged(!isNew)}
        />
      </div>
      {isSubmitting && <progress className={css.progress} aria-label={t('signIn.signingInText')} />}
    </form>
  );
}
