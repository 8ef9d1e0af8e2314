import { type ComponentType, lazy, type ReactNode, Suspense, useEffect } from 'react';
import { MobileHomeShell, tabPaths } from '~/mobile/shell/mobile_home_shell.tsx';
import { navigate } from '~/ui_kit/stack/navigation.ts';
import type { RouteTable } from '~/ui_kit/stack/route_table.ts';
import { viewRoutePaths } from '~/workspace/pages/view_address.ts';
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

const home = screen(async () => (await import('~/mobile/home/mobile_home_page.tsx')).MobileHomePage);
const favorites = screen(
  async () => (await import('~/mobile/favorites/mobile_favorites_page.tsx')).MobileFavoritesPage,
);
const notifications = screen(
  async () => (await import('~/mobile/notifications/mobile_notifications_page.tsx')).MobileNotificationsPage,
);
const trash = screen(async () => (await import('~/mobile/trash/mobile_trash_page.tsx')).MobileTrashPage);
const viewPage = screen(async () => (await import('~/mobile/view_page/mobile_view_page.tsx')).MobileViewPage);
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
    { path: '/favorite', page: favorites },
    { path: '/notifications', page: notifications },
    { path: '/trash', page: trash },
    ...Object.values(viewRoutePaths).map((path) => ({ path, page: viewPage })),
    { path: '/settings', page: settings },
  ],
  tabs: { paths: tabPaths, shell: (tabs) => <MobileHomeShell {...tabs} /> },
  missing: () => <LeadHome />,
};

/** An old link, or a page of another version of the app. */
function LeadHome() {
  useEffect(() => void navigate('/home'), []);
  return null;
}
