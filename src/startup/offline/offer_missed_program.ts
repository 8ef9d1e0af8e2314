import { reopeningHelps } from '~/platform/reopening_helps.ts';
import { showMobileConfirmDialog } from '~/ui_kit/dialog/mobile_confirm_dialog.tsx';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { t } from '~/ui_kit/translations/index.ts';

let isOffered = false;

/** Says that what a tap asked for isn't there, and looks for it as often as the person wants. */
export async function offerMissedProgram(): Promise<void> {
  // One tap may miss several programs.
  if (isOffered) return;
  isOffered = true;
  const question = {
    caption: t('start.partNotLoaded'),
    confirmLabel: t('button.tryAgain'),
    cancelLabel: t('start.notNow'),
  };
  while (await showMobileConfirmDialog(question)) {
    const takeBack = showMessage(t('start.looking'), { duration: 600_000 });
    const helps = await reopeningHelps();
    takeBack();
    if (helps) return location.reload();
  }
  isOffered = false;
}
