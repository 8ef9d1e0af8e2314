import { isPackaged } from '~/platform/packaged.ts';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { signInOnPage } from '~/user/auth/deep_link/sign_in_attempt.ts';

/**
 * Called when somebody is back at their pages. If they had left these for a sign-in page and come back without its
 * link, tells them that they aren't signed in, and stops waiting for the link. The sign-in screen does this by itself.
 */
export async function noticeReturn(): Promise<void> {
  if (!isPackaged() && (await signInOnPage.end())) showMessage(t('signIn.notFinished'), { lines: 6 });
}
