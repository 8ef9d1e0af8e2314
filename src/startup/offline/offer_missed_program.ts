import { reopen, reopeningHelps } from '~/platform/reopening_helps.ts';
import { showMobileConfirmDialog } from '~/ui_kit/dialog/mobile_confirm_dialog.tsx';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { t } from '~/ui_kit/translations/index.ts';

let offered: Promise<void> | undefined;

/** Says that a part of the app couldn't be loaded. One tap may need several scripts: the question comes once. */
export function offerMissedProgram(): Promise<void> {
  offered ??= offer().finally(() => {
    offered = undefined;
  });
  return offered;
}

/** Looks for it as often as the person wants. */
async function offer(): Promise<void> {
  const question = {
    caption: t('start.partNotLoaded'),
    confirmLabel: t('button.tryAgain'),
    cancelLabel: t('start.notNow'),
  };
  while (await showMobileConfirmDialog(question)) {
    const takeBack = showMessage(t('start.looking'), { duration: 600_000 });
    const helps = await reopeningHelps();
    takeBack();
    if (helps) return reopen();
  }
}
