/*
 * Shows the error that kept the workspace from being read, with one button to log out and one to
 * reset. Both first pass `mayLeave`, and the reset also asks for confirmation; only then does an
 * event reach the bloc. The bloc does the work and reports through `loadingState`, from which the
 * screen draws its progress ring and tells of a failure.
 */
import { useEffect } from 'react';
import { useOwnBloc, useStore } from '~/base/react.ts';
import { showMobileConfirmDialog } from '~/ui_kit/dialog/mobile_confirm_dialog.tsx';
import { ProgressRing } from '~/ui_kit/elements/progress_ring.tsx';
import { RowButton } from '~/ui_kit/elements/row_button.tsx';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { offerSecret } from '~/user/auth/encryption_secret.tsx';
import type { NuvexError } from '~proto/envelope_pb.ts';
import type { UserFolderPB } from '~proto/folder_pb.ts';
import { WorkspaceErrorBloc } from './workspace_error_bloc.ts';
import css from './workspace_error_screen.module.css';

interface WorkspaceErrorScreenProps {
  /**
   * Gives the reset its `uid` and `workspaceId`; logging out does not need it.
   */
  userFolder: UserFolderPB;
  error: NuvexError;
}

/** Shown when the stored workspace can't be read: the person can leave it or have it emptied. */
export function WorkspaceErrorScreen({ userFolder, error }: WorkspaceErrorScreenProps) {
  const bloc = useOwnBloc(() => new WorkspaceErrorBloc(userFolder, error), []);
  // `initialError` stays the same through all attempts, so the heading keeps naming the first
  // problem while later failures appear in the message bar.
  const { initialError, loadingState } = useStore(bloc);
  // Each attempt ends in a fresh `loadingState` object, so the same failure is told again after a
  // second try.
  useEffect(() => {
    if (loadingState?.type === 'finish' && loadingState.successOrFail.kind === 'failure') {
      showMessage(loadingState.successOrFail.failure.msg, { duration: 8000, lines: 6 });
    }
  }, [loadingState]);
  // Without `VITE_CLOUD_CORE` the answer is yes at once. With it, the result of `offerSecret`
  // decides, and a no stops both ways out.
  const mayLeave = async () => !import.meta.env.VITE_CLOUD_CORE || (await offerSecret());
  const logOut = async () => {
    if (await mayLeave()) bloc.add({ type: 'logout' });
  };
  const reset = async () => {
    if (!(await mayLeave())) return;
    const isSure = await showMobileConfirmDialog({
      caption: t('workspace.resetWorkspacePrompt'),
      confirmLabel: t('workspace.reset'),
      confirmColor: 'var(--danger)',
    });
    // The bloc logs out only after the reset has succeeded.
    if (isSure) bloc.add({ type: 'resetWorkspace' });
  };
  return (
    <main className={css.screen}>
      <div role="alert">
        <StyledText as="h1" fontWeight={500} textAlign="center" maxLines={10}>
          {initialError.msg}
        </StyledText>
        <StyledText as="p" fontSize={12} fontWeight={500} textAlign="center" color="var(--text-2)">
          {t('workspace.errorCode', { code: initialError.code })}
        </StyledText>
      </div>
      <div className={css.buttons}>
        <RowButton showDefaultBorder onTap={() => void logOut()}>
          <StyledText fontWeight={500} textAlign="center" maxLines={2}>
            {t('settings.menu.logout')}
          </StyledText>
        </RowButton>
        <RowButton
          showDefaultBorder
          onTap={reset}
          rightIcon={loadingState?.type === 'loading' && <ProgressRing size={16} stroke={2} />}
        >
          <StyledText fontWeight={500} textAlign="center" maxLines={2}>
            {t('workspace.reset')}
          </StyledText>
        </RowButton>
      </div>
    </main>
  );
}
