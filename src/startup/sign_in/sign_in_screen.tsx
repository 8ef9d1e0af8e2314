import { useStore } from '~/base/react.ts';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import type { SignInBloc } from '~/user/auth/sign_in_bloc.ts';
import { ThirdPartySignInButtons } from '~/user/auth/third_party_sign_in_buttons.tsx';
import { isCloudSyncEnabled } from '~/user/cloud/cloud_env.ts';
import { AnonymousSignInButton } from './anonymous_sign_in_button.tsx';
import { Hills } from './hills.tsx';
import css from './sign_in_screen.module.css';
import { SigningInView } from './signing_in_view.tsx';
import { useSignIn } from './use_sign_in.ts';

/** Lets people in: with one tap and no account, or with the account that they have elsewhere. */
export function SignInScreen() {
  const bloc = useSignIn();
  const isSubmitting = useStore(bloc, (state) => state.isSubmitting);
  return (
    <>
      <SignInView bloc={bloc} />
      {isSubmitting && <SigningInView onCancel={() => bloc.add({ type: 'cancel' })} />}
    </>
  );
}

function SignInView({ bloc }: { bloc: SignInBloc }) {
  const canSync = isCloudSyncEnabled();
  return (
    <main className={css.screen}>
      <Hills />
      <div className={css.column}>
        <div className={css.air} style={{ flexGrow: 4 }} />
        <SvgIcon icon="40x/nuvex_logo" size={64} keepColors className={css.logo} />
        <h1 className={css.welcome}>
          {t('welcomeTo')} <span className={css.name}>{t('appName')}</span>
        </h1>
        <div className={css.air} style={{ flexGrow: 2 }} />
        <AnonymousSignInButton
          newGuestLabel={t('signIn.loginStartWithAnonymous')}
          onNewGuest={() => bloc.add({ type: 'signedInAsGuest' })}
        />
        {canSync ? (
          <>
            <div className={css.or}>
              <StyledText color="var(--text-2)">{t('signIn.or')}</StyledText>
            </div>
            <ThirdPartySignInButtons
              onChosen={(platform) => bloc.add({ type: 'signedInWithOAuth', platform })}
            />
            <div className={css.aboveHills} />
          </>
        ) : (
          <div className={css.air} style={{ flexGrow: 2 }} />
        )}
      </div>
    </main>
  );
}
