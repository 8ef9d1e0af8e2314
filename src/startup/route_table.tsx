import { type ComponentType, lazy, type ReactNode, Suspense, useEffect } from 'react';
import { navigate } from '~/ui_kit/stack/navigation.ts';
import type { RouteTable } from '~/ui_kit/stack/route_table.ts';
import { SplashScreen } from './entrance/splash_screen.tsx';

/** A screen whose program is loaded when the screen is first opened. */
function screen(load: () => Promise<ComponentType>): () => ReactNode {
  const Screen = lazy(async () => ({ default: await load() }));
  return () => (
    <Suspense>
      <Screen />
    </Suspense>
  );
}

const home = screen(async () => (await import('~/mobile/home/mobile_home_screen.tsx')).MobileHomeScreen);
const settings = screen(
  async () => (await import('~/mobile/settings/mobile_settings_page.tsx')).MobileSettingsPage,
);
const signIn = screen(async () => (await import('./sign_in/sign_in_screen.tsx')).SignInScreen);
const workspaceStart = screen(
  async () => (await import('./workspace_start/workspace_start_screen.tsx')).WorkspaceStartScreen,
);

/** All addresses of the app. */
export const routeTable: RouteTable = {
  entrance: '/',
  routes: [
    { path: '/', page: () => <SplashScreen />, motion: 'none' },
    { path: '/SignInScreen', page: signIn, motion: 'fade' },
    { path: '/WorkspaceStartScreen', page: workspaceStart, motion: 'fade' },
    { path: '/home', page: home, motion: 'fade' },
    { path: '/settings', page: settings },
  ],
  missing: () => <LeadHome />,
};

/** An old link, or a page of another version of the app. */
function LeadHome() {
  useEffect(() => void navigate('/home'), []);
  return null;
}
