import { isPackaged } from '~/platform/packaged.ts';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { signInOnPage } from '~/user/auth/deep_link/sign_in_attempt.ts';

/**
 * Whoever left their pages for a sign-in page and is back without its link has turned round there: that is said, and
 * no link is expected any more. The sign-in screen does so by itself.
 */
export async function noticeReturn(): Promise<void> {
  if (!isPackaged() && (await signInOnPage.end())) showMessage(t('signIn.notFinished'), { lines: 6 });
}
