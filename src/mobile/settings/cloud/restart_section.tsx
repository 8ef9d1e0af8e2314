/*
 * Takes the chosen server from the form above through check and hands it to changeServer once the
 * questions are answered. The check, the offer of the secret and the confirmation come in this
 * order, and each of them can end the run before anything is changed.
 */
import { useState } from 'react';
import { changeServer, endsSession } from '~/settings/cloud/change_server.ts';
import { showMobileConfirmDialog } from '~/ui_kit/dialog/mobile_confirm_dialog.tsx';
import { ProgressRing } from '~/ui_kit/elements/progress_ring.tsx';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { offerSecret } from '~/user/auth/encryption_secret.tsx';
import type { Server } from '~/user/cloud/cloud_settings.ts';
import css from './cloud_sections.module.css';

interface RestartSectionProps {
  /** Whether there is something to restart for. */
  showRestartHint: boolean;
  /** The server that was chosen; undefined when something is wrong with it, which then shows. */
  check: () => Server | undefined;
}

/** Stores what was chosen above and starts the app with it, once that is confirmed. */
export function RestartSection({ showRestartHint, check }: RestartSectionProps) {
  const [isRestarting, setRestarting] = useState(false);
  const restart = async () => {
    const server = check();
    if (!server) return;
    const isSignedOut = await endsSession(server);
    // Asked only if the change ends the session. A false answer stops here, and the present server
    // stays.
    if (isSignedOut && !(await offerSecret())) return;
    // The caption depends on the session: it speaks of being signed out if that is what the change
    // brings, and otherwise of the restart alone.
    const isSure = await showMobileConfirmDialog({
      caption: t(isSignedOut ? 'settings.menu.signedOutTip' : 'settings.menu.restartAppTip'),
      confirmLabel: t('settings.menu.restartApp'),
    });
    if (!isSure) return;
    // Set after the confirmation, so that a cancelled dialog leaves the button as it was.
    setRestarting(true);
    await changeServer(server);
    setRestarting(false);
  };
  return (
    <div className={css.restart}>
      <TapArea className={css.restartButton} disabled={isRestarting} onTap={() => void restart()}>
        {isRestarting ? (
          <ProgressRing size={20} stroke={2} />
        ) : (
          <StyledText fontWeight={500}>{t('settings.menu.restartApp')}</StyledText>
        )}
      </TapArea>
      {showRestartHint && (
        <StyledText as="p" fontSize={12} lineHeight={16} color="var(--text-2)" maxLines={Infinity}>
          {t('settings.menu.restartAppTip')}
        </StyledText>
      )}
    </div>
  );
}
