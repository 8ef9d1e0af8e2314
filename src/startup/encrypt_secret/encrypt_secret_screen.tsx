/*
 * Asks for the secret of an encrypted account and runs the application again once it is accepted.
 * The screen first gets the profile, whose email stands in the prompt. The form then sends what is
 * typed to a bloc of its own and draws that bloc's state: a failure under the field, or a ring
 * while it is busy.
 */
import { useEffect, useRef, useState } from 'react';
import { useLoading, useOwnBloc, useStore } from '~/base/react.ts';
import { runApplication } from '~/base/run_application.ts';
import { services } from '~/base/services.ts';
import { OkCancelButtonRow } from '~/ui_kit/elements/dialog_buttons.tsx';
import { ObscurableTextField } from '~/ui_kit/elements/obscurable_text_field.tsx';
import { ProgressRing } from '~/ui_kit/elements/progress_ring.tsx';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { Waiting } from '~/ui_kit/elements/waiting.tsx';
import { usePageAboveKeyboard } from '~/ui_kit/sheet/keyboard_inset.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { EncryptSecretBloc } from '~/user/auth/encrypt_secret_bloc.ts';
import { userProfileKey } from '~/user/user_profile.ts';
import { ErrorCode } from '~proto/envelope_pb.ts';
import { handleOpenWorkspaceError } from '../workspace_error/handle_open_workspace_error.tsx';
import css from './encrypt_secret_screen.module.css';

/** Stands before the pages of an encrypted account on a device that doesn't know its secret yet. */
export function EncryptSecretScreen() {
  const profile = services.get(userProfileKey);
  const [loaded] = useLoading(profile.load);
  const user = useStore(profile);
  // A load that ends without a user still brings up the form, with an empty email in its prompt,
  // instead of waiting on.
  return user || loaded ? <SecretForm email={user?.email ?? ''} /> : <Waiting />;
}

function SecretForm({ email }: { email: string }) {
  const bloc = useOwnBloc(() => new EncryptSecretBloc(), []);
  // The ring shows in each state but 'asking'. That includes 'done', so it stays while the
  // application starts again.
  const state = useStore(bloc);
  // The typed text lives here and reaches the bloc only on submit.
  const [secret, setSecret] = useState('');
  // Depends on the state alone. If it ran on each drawing, every letter typed after a
  // `WorkspaceDataNotSync` failure would open the error page again. Other failures only show their
  // message under the field. The error page gets a retry that does nothing.
  useEffect(() => {
    if (state.type === 'done') void runApplication();
    else if (state.type === 'asking' && state.failure?.code === ErrorCode.WorkspaceDataNotSync) {
      void handleOpenWorkspaceError(state.failure, () => {});
    }
  }, [state]);
  const page = useRef<HTMLElement>(null);
  // Shared by the keyboard's submit and the OK button, so both send the same event.
  const submit = () => bloc.add({ type: 'setEncryptSecret', secret });
  return (
    <main ref={page} className={css.screen} style={{ insetBlockEnd: usePageAboveKeyboard(page) }}>
      <div className={css.form}>
        <StyledText as="h1" lineHeight={20} fontWeight={500} color="var(--text-2)" maxLines={10}>
          {t('settings.menu.inputEncryptPrompt', { email })}
        </StyledText>
        <ObscurableTextField
          hintText={t('settings.menu.inputTextFieldHint')}
          obscureToggle
          autoFocus
          errorText={state.type === 'asking' ? state.failure?.msg : ''}
          onChanged={setSecret}
          onSubmitted={submit}
        />
        <OkCancelButtonRow
          onOkPressed={submit}
          onCancelPressed={() => bloc.add({ type: 'cancelInputSecret' })}
        />
        <div className={css.progress}>{state.type !== 'asking' && <ProgressRing />}</div>
      </div>
    </main>
  );
}
