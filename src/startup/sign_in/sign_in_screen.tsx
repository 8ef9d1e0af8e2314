/*
 * Draws the sign-in screen and adds a progress view while a sign-in runs or has succeeded. The
 * sign-in buttons only send events to one SignInBloc, whose state comes back through useStore.
 * What follows an outcome is up to useSignIn, so nothing here leads on to the workspace. The build
 * and the cloud settings decide which ways to sign in are offered.
 */
import { type RefObject, useLayoutEffect, useRef } from 'react';
import { useStore } from '~/base/react.ts';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { PlainTextButton } from '~/ui_kit/elements/text_buttons.tsx';
import { push } from '~/ui_kit/stack/navigation.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { GuestPagesNote } from '~/user/auth/guest_pages_note.tsx';
import type { SignInBloc } from '~/user/auth/sign_in_bloc.ts';
import { ThirdPartySignInButtons } from '~/user/auth/third_party_sign_in_buttons.tsx';
import { currentCloudType, isCloudSyncEnabled } from '~/user/cloud/cloud_env.ts';
import { StartLogo } from '../entrance/start_logo.tsx';
import { AnonymousSignInButton } from './anonymous_sign_in_button.tsx';
import { Hills } from './hills.tsx';
import css from './sign_in_screen.module.css';
import { SigningInView } from './signing_in_view.tsx';
import { useSignIn } from './use_sign_in.ts';

/** Lets people in: with one tap and no account, or with the account that they have elsewhere. */
export function SignInScreen() {
  const bloc = useSignIn();
  // Whoever is in sees the same until their pages have taken its place.
  const isOnTheWay = useStore(
    bloc,
    ({ isSubmitting, successOrFail }) => isSubmitting || successOrFail?.kind === 'success',
  );
  // SignInView stays mounted while the progress view is shown. When isOnTheWay turns false again,
  // the same screen is still there, and its logo isn't measured and sent on its way a second time.
  return (
    <>
      <SignInView bloc={bloc} />
      {isOnTheWay && <SigningInView onCancel={() => bloc.add({ type: 'cancel' })} />}
    </>
  );
}

function SignInView({ bloc }: { bloc: SignInBloc }) {
  // What only accounts need is in no other build.
  const canSync = import.meta.env.VITE_CLOUD_CORE && isCloudSyncEnabled();
  const logo = useRef<HTMLDivElement>(null);
  useWayFromTheMiddle(logo);
  // The spacers share the free height by flexGrow: 4 above the logo and 2 below the welcome.
  // Without sync a third one of 2 takes the place of the account buttons, so 4 of 8 parts lie
  // above the logo instead of 4 of 6. The settings button depends on the build alone and is there
  // even while sync is off.
  return (
    <main className={css.screen}>
      <div className={css.sky} />
      <div className={css.column}>
        <Hills />
        <div className={css.air} style={{ flexGrow: 4 }} />
        <div ref={logo} className={css.logo}>
          <StartLogo />
        </div>
        <h1 className={css.welcome}>
          <Welcome />
        </h1>
        <div className={css.air} style={{ flexGrow: 2 }} />
        <AnonymousSignInButton
          newGuestLabel={t('signIn.loginStartWithAnonymous')}
          onNewGuest={() => bloc.add({ type: 'signedInAsGuest' })}
          earlierGuestNote={
            canSync && (
              <div className={css.note}>
                <GuestPagesNote />
              </div>
            )
          }
        />
        {canSync ? (
          <>
            <div className={css.or}>
              <StyledText color="var(--text-2)">{t('signIn.or')}</StyledText>
            </div>
            <ThirdPartySignInButtons
              onChosen={(platform) => bloc.add({ type: 'signedInWithOAuth', platform })}
              onEmailChosen={currentCloudType() === 'supabase' ? () => push('/SignUpScreen') : undefined}
            />
          </>
        ) : (
          <div className={css.air} style={{ flexGrow: 2 }} />
        )}
        {import.meta.env.VITE_CLOUD_CORE && (
          <div className={css.aboveHills}>
            <PlainTextButton
              text={t('settings.title')}
              fontColor="var(--text-2)"
              onPressed={() => push('/launch_settings')}
            />
          </div>
        )}
      </div>
    </main>
  );
}

/** The name stands where the language wants it. */
function Welcome() {
  // The translation has to contain the name exactly once. With the name N, "Welcome to N!" splits
  // into "Welcome to " and "!". If the name is missing, it is put after the whole text; if it
  // comes twice, everything from the second one on is dropped.
  const name = t('appName');
  const [before, after] = t('welcomeText').split(name);
  return (
    <>
      {before}
      <span className={css.name}>{name}</span>
      {after}
    </>
  );
}

/** The start has shown the logo in the middle of the screen. From there it glides to its place. */
function useWayFromTheMiddle(logo: RefObject<HTMLElement | null>): void {
  // A layout effect runs before the browser paints, so the distance is set before the logo can be
  // seen in its final place.
  useLayoutEffect(() => {
    // The way is the distance from the logo's place to the middle of the window. In a window 800
    // high, a logo 100 high with an offset of 200 gets (800 - 100) / 2 - 200 = 150px; below the
    // middle the value is negative. offsetTop ignores transforms, so a glide that moves the logo
    // by one doesn't change the measure.
    const { style, offsetTop, offsetHeight } = logo.current!;
    style.setProperty('--way', `${(window.innerHeight - offsetHeight) / 2 - offsetTop}px`);
  }, [logo]);
}
