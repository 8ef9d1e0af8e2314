import { runApplication } from '~/base/run_application.ts';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { askAboutDeepLink } from '~/user/auth/deep_link/ask_about_deep_link.tsx';
import { readOwnDeepLink } from '~/user/auth/deep_link/follow_deep_link.ts';
import { holdDeepLink } from '~/user/auth/deep_link/held_deep_link.ts';
import { signInOnPage } from '~/user/auth/deep_link/sign_in_attempt.ts';
import { isInside } from '../entrance/enter_workspace.ts';

let isListening = false;

/** Takes in the links that the phone hands to a packaged app, also the one with which it was opened. */
export async function receiveDeepLinks(): Promise<void> {
  if (isListening) return;
  isListening = true;
  const { App } = await import('@capacitor/app');
  await App.addListener('appUrlOpen', ({ url }) => void receiveDeepLink(url));
}

/**
 * The next launch follows the link, before anybody's pages open: what was written until then is stored or put aside
 * for whoever wrote it. Whoever is at their pages isn't disturbed by one that they don't want.
 */
export async function receiveDeepLink(link: string): Promise<void> {
  if (isInside() && !(await signInOnPage.isUnderWay())) {
    if (readOwnDeepLink(link)?.type !== 'signIn')
      return void showMessage(t('signIn.linkRefused'), { lines: 6 });
    if (!(await askAboutDeepLink())) return;
    await signInOnPage.begin();
  }
  holdDeepLink(link);
  await runApplication();
}
