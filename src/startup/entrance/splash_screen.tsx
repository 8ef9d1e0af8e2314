import { useEffect } from 'react';
import { useOwnBloc, useStore } from '~/base/react.ts';
import { services } from '~/base/services.ts';
import { logError } from '~/bridge/log.ts';
import { isPackaged } from '~/platform/packaged.ts';
import { navigate } from '~/ui_kit/stack/navigation.ts';
import { authServiceKey } from '~/user/auth/auth_service.ts';
import { handleOpenWorkspaceError } from '../workspace_error/handle_open_workspace_error.tsx';
import { enterWorkspace, waitOutside } from './enter_workspace.ts';
import { LogoPage } from './logo_page.tsx';
import { SplashBloc } from './splash_bloc.ts';

/** The one page for people who aren't signed in that an outside link can name. */
const quickStart = '/SkipLogInScreen';

/** What every launch begins with: shows the logo until it is known who is here, and leads them on. */
export function SplashScreen() {
  const bloc = useOwnBloc(() => new SplashBloc(services.get(authServiceKey)), []);
  const { auth } = useStore(bloc);
  useEffect(() => {
    waitOutside();
    bloc.add({ type: 'getUser' });
  }, [bloc]);
  useEffect(() => {
    const tryAgain = () => bloc.add({ type: 'getUser' });
    switch (auth.type) {
      case 'authenticated':
        void enterWorkspace(auth.userProfile, tryAgain);
        break;
      case 'unauthenticated':
        if (isPackaged()) void takeBackReminders();
        void navigate(location.pathname === quickStart ? quickStart : '/SignInScreen');
        break;
      case 'failed':
        void handleOpenWorkspaceError(auth.error, tryAgain);
    }
  }, [auth, bloc]);
  return <LogoPage />;
}

/** What the phone was to show isn't for others: it is for whoever was signed in. */
const takeBackReminders = async () =>
  (await import('~/notifications/phone_alarms.ts')).takeBackAlarms().catch(logError);
