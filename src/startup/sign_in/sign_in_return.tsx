/*
 * Finishes a sign-in with the link that was held for this launch, and shows how far it has come:
 * the logo at first, a page with a way to cancel once followDeepLink reports that a sign-in runs,
 * and the splash screen at the end. One effect does all the work on mounting. The stage decides
 * what is drawn, while a ref tells the running effect that the person has given up.
 */
import { useEffect, useRef, useState } from 'react';
import { followDeepLink } from '~/user/auth/deep_link/follow_deep_link.ts';
import { takeDeepLink } from '~/user/auth/deep_link/held_deep_link.ts';
import { leaveSignInPages } from '~/user/auth/deep_link/sign_in_pages.ts';
import { receiveLateSignIn } from '~/user/auth/late_sign_in.ts';
import { waitOutside } from '../entrance/enter_workspace.ts';
import { LogoPage } from '../entrance/logo_page.tsx';
import { SplashScreen } from '../entrance/splash_screen.tsx';
import { sayWhyNotSignedIn } from './say_why_not_signed_in.ts';
import { SigningInView } from './signing_in_view.tsx';

/** The entrance of a launch that a sign-in page has led back to: it ends the sign-in before anybody's pages open. */
export function SignInReturn() {
  const [stage, setStage] = useState<'asking' | 'signingIn' | 'done'>('asking');
  const isGivenUp = useRef(false);
  useEffect(() => {
    waitOutside();
    const end = async () => {
      const link = takeDeepLink();
      const outcome = link ? await followDeepLink(link, () => setStage('signingIn')) : undefined;
      const isIn = outcome?.kind === 'success';
      // The ref is read because this closure still holds the stage of the first render. A success
      // that comes after giving up goes to receiveLateSignIn, and a late failure is dropped
      // without a message.
      if (isGivenUp.current) return isIn ? receiveLateSignIn() : undefined;
      if (isIn) await leaveSignInPages();
      else if (outcome) sayWhyNotSignedIn(outcome.failure);
      setStage('done');
    };
    void end();
  }, []);
  if (stage === 'done') return <SplashScreen />;
  if (stage === 'asking') return <LogoPage />;
  const giveUp = () => {
    isGivenUp.current = true;
    setStage('done');
  };
  return <SigningInView onCancel={giveUp} />;
}
