import { t } from '~/ui_kit/translations/index.ts';
import { AnonymousSignInButton } from './anonymous_sign_in_button.tsx';
import { LogoTitle } from './logo_title.tsx';
import css from './skip_log_in_screen.module.css';
import { SkipLoginFooter } from './skip_login_footer.tsx';
import { useSignIn } from './use_sign_in.ts';

/** For links that lead people straight into trying the app: a start without an account, and the language. */
export function SkipLogInScreen() {
  const bloc = useSignIn();
  return (
    <main className={css.screen}>
      <div className={css.title}>
        <LogoTitle title={t('welcomeText')} logoSize={80} />
      </div>
      <AnonymousSignInButton
        newGuestLabel={t('letsGoButtonText')}
        earlierGuestLabel={t('signIn.continueAnonymousUser')}
        onNewGuest={() => bloc.add({ type: 'signedInAsGuest' })}
      />
      <SkipLoginFooter />
    </main>
  );
}
