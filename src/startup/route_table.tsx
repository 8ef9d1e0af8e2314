import { useEffect } from 'react';
import { MobileHomeShell, tabPaths } from '~/mobile/shell/mobile_home_shell.tsx';
import { navigate } from '~/ui_kit/stack/navigation.ts';
import type { Route, RouteTable } from '~/ui_kit/stack/route_table.ts';
import { viewRoutePaths } from '~/workspace/pages/view_address.ts';
import { isInside } from './entrance/enter_workspace.ts';
import { SplashScreen } from './entrance/splash_screen.tsx';
import { pageContents } from './page_contents.ts';
import { Screen } from './screen.tsx';

const home = new Screen(async () => (await import('~/mobile/home/mobile_home_page.tsx')).MobileHomePage);
const favorites = new Screen(
  async () => (await import('~/mobile/favorites/mobile_favorites_page.tsx')).MobileFavoritesPage,
);
const notifications = new Screen(
  async () => (await import('~/mobile/notifications/mobile_notifications_page.tsx')).MobileNotificationsPage,
);
const trash = new Screen(async () => (await import('~/mobile/trash/mobile_trash_page.tsx')).MobileTrashPage);
const viewPage = new Screen(
  async () => (await import('~/mobile/view_page/mobile_view_page.tsx')).MobileViewPage,
);
const emojiPicker = new Screen(
  async () => (await import('~/mobile/emoji_picker/mobile_emoji_picker_page.tsx')).MobileEmojiPickerPage,
);
const settings = new Screen(
  async () => (await import('~/mobile/settings/mobile_settings_page.tsx')).MobileSettingsPage,
);
const signIn = new Screen(async () => (await import('./sign_in/sign_in_screen.tsx')).SignInScreen);
const skipLogIn = new Screen(async () => (await import('./sign_in/skip_log_in_screen.tsx')).SkipLogInScreen);
const workspaceStart = new Screen(
  async () => (await import('./workspace_start/workspace_start_screen.tsx')).WorkspaceStartScreen,
);

/** The pages of somebody who is signed in. */
const insideRoutes: readonly Route[] = [
  { path: '/home', page: home.draw, motion: 'fade' },
  { path: '/favorite', page: favorites.draw },
  { path: '/notifications', page: notifications.draw },
  { path: '/trash', page: trash.draw },
  ...Object.values(viewRoutePaths).map((path) => ({ path, page: viewPage.draw })),
  { path: '/emoji_picker', page: emojiPicker.draw },
  { path: '/settings', page: settings.draw },
];

/** The browser's way forward may still lead to pages from before a log-out. */
const keepInside = (route: Route): Route => ({
  ...route,
  page: (address) => (isInside() ? route.page(address) : <Lead to="/SignInScreen" />),
});

/** All addresses of the app. */
export const routeTable: RouteTable = {
  entrance: '/',
  routes: [
    { path: '/', page: () => <SplashScreen />, motion: 'none' },
    { path: '/SignInScreen', page: signIn.draw, motion: 'fade' },
    { path: '/SkipLogInScreen', page: skipLogIn.draw, motion: 'fade' },
    { path: '/WorkspaceStartScreen', page: workspaceStart.draw, motion: 'fade' },
    ...insideRoutes.map(keepInside),
  ],
  tabs: { paths: tabPaths, shell: (tabs) => <MobileHomeShell {...tabs} /> },
  missing: () => <Lead to={isInside() ? '/home' : '/SignInScreen'} />,
};

/** Loads what will come first, while the core still starts: the page that the address names, or the home. */
export const loadFirstScreen = (): Promise<unknown> => {
  const { pathname } = location;
  if (!Object.values(viewRoutePaths).includes(pathname)) return home.load();
  const contents = [...pageContents].filter(([layout]) => viewRoutePaths[layout] === pathname);
  return Promise.all([viewPage.load(), ...contents.map(([, content]) => content.load())]);
};

/** Loads what people open from the home, so that it is there before the first tap. */
export const loadPages = (): Promise<unknown> =>
  Promise.all([viewPage, ...pageContents.values()].map((screen) => screen.load()));

/** Stands where there is nothing to see, and leads on. */
function Lead({ to }: { to: string }) {
  useEffect(() => void navigate(to), [to]);
  return null;
}
