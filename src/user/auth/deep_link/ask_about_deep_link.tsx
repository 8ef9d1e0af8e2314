import { MobileConfirmDialog } from '~/ui_kit/dialog/mobile_confirm_dialog.tsx';
import { openDialog } from '~/ui_kit/dialog/open_dialog.tsx';
import { t } from '~/ui_kit/translations/index.ts';

/** Asks before a link signs somebody in that nobody here has asked for. Whoever sent it can read what is written then. */
export async function askAboutDeepLink(): Promise<boolean> {
  const title = t('signIn.unexpectedLink');
  const caption = t('signIn.unexpectedLinkHint');
  const answer = await openDialog<boolean>(
    (close) => (
      // To leave things as they are is the usual answer here, and stands out as one.
      <MobileConfirmDialog
        title={title}
        caption={caption}
        confirmLabel={t('button.cancel')}
        cancelLabel={t('signIn.buttonText')}
        onAnswer={(isCancelled) => close(!isCancelled)}
      />
    ),
    { label: `${title} ${caption}` },
  );
  return answer === true;
}
