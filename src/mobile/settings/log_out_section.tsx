/*
 * Draws the button that logs out and, where asked for, the ways to sign in above it. Logging out
 * offers the secret, then asks for confirmation, then runs the command. Signing in goes through a
 * bloc: the buttons add events to it, its outcome comes back through the store, and a success runs
 * the application again.
 */
import { useEffect, useState } from 'react';
import { useOwnBloc, useStore } from '~/base/react.ts';
import { runApplication } from '~/base/run_application.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { showMobileConfirmDialog } from '~/ui_kit/dialog/mobile_confirm_dialog.tsx';
import { ProgressRing } from '~/ui_kit/elements/progress_ring.tsx';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { push } from '~/ui_kit/stack/navigation.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { offerSecret } from '~/user/auth/encryption_secret.tsx';
import { GuestPagesNote, guestPagesStay } from '~/user/auth/guest_pages_note.tsx';
import { logOut } from '~/user/auth/log_out.ts';
import { SignInBloc } from '~/user/auth/sign_in_bloc.ts';
import { ThirdPartySignInButtons } from '~/user/auth/third_party_sign_in_buttons.tsx';
import { currentCloudType } from '~/user/cloud/cloud_env.ts';
import css from './log_out_section.module.css';

/** The foot of the settings. A guest who could have their pages synchronised is offered to sign in, too. */
export function LogOutSection({ showSignIn }: { showSignIn: boolean }) {
  const [isLeaving, setLeaving] = useState(false);
  const askAndLogOut = async () => {
    // Without VITE_CLOUD_CORE the secret isn't offered and the confirmation comes at once. With
    // it, a false answer ends the attempt before that question.
    if (import.meta.env.VITE_CLOUD_CORE && !(await offerSecret())) return;
    const isSure = await showMobileConfirmDialog({
      caption: t('settings.menu.logoutPrompt'),
      confirmLabel: t('button.yes'),
      confirmColor: 'var(--danger)',
    });
    if (!isSure) return;
    setLeaving(true);
    const answer = await runCommand(logOut());
    // Only a failure gives the button back, for another try. After a success it stays disabled
    // with its ring, so that logging out isn't started twice.
    if (answer.kind === 'failure') setLeaving(false);
  };
  return (
    <section className={css.section}>
      {import.meta.env.VITE_CLOUD_CORE && showSignIn && <SignInBlock />}
      <TapArea className={css.logOut} disabled={isLeaving} onTap={() => void askAndLogOut()}>
        {isLeaving ? (
          <ProgressRing size={20} stroke={2} />
        ) : (
          <StyledText fontWeight={500}>{t('settings.menu.logout')}</StyledText>
        )}
      </TapArea>
    </section>
  );
}

/**
 * Signing in by email is offered only when the cloud type is 'supabase'; for the others the
 * buttons get undefined in place of a handler.
 */
function SignInBlock() {
  const bloc = useOwnBloc(() => new SignInBloc(), []);
  const { isSubmitting, successOrFail: outcome } = useStore(bloc);
  // Bound to the outcome, so that a render in which only isSubmitting changes doesn't repeat the
  // message. While there is no outcome, neither branch runs.
  useEffect(() => {
    if (outcome?.kind === 'success') void runApplication();
    else if (outcome) showMessage(outcome.failure.msg, { lines: 6 });
  }, [outcome]);
  return (
    <>
      <GuestPagesNote text={guestPagesStay()} />
      <ThirdPartySignInButtons
        onChosen={(platform) => bloc.add({ type: 'signedInWithOAuth', platform })}
        isOnTheWay={isSubmitting}
        onEmailChosen={currentCloudType() === 'supabase' ? () => push('/SignUpScreen') : undefined}
      />
    </>
  );
}
