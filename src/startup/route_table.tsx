/*
 * Binds each path of the app to what is drawn there and to how it may be reached. Screens are made
 * once, as holders of programs that load on demand; small helpers then wrap them into routes that
 * add the sign-in check, the wide layout, the closing by Escape or the need for a cloud core. The
 * finished table goes to the page stack, while the two load functions fetch programs ahead of
 * their first drawing. An address that can't be shown isn't an error: an empty page stands there
 * and navigates on.
 */
import { type ReactNode, useEffect } from 'react';
import { MobileHomePage } from '~/mobile/home/mobile_home_page.tsx';
import { MobileHomeShell, tabPaths } from '~/mobile/shell/mobile_home_shell.tsx';
import { loadIcons } from '~/ui_kit/icons/svg_icon.tsx';
import type { Address, PagePath } from '~/ui_kit/stack/address.ts';
import { navigate } from '~/ui_kit/stack/navigation.ts';
import type { Route, RouteTable } from '~/ui_kit/stack/route_table.ts';
import { useCloseOnce, usePage } from '~/ui_kit/stack/use_page.ts';
import { isDeepLinkHeld } from '~/user/auth/deep_link/held_deep_link.ts';
import { pageKindOf, showsTable, type ViewPath, viewPaths } from '~/workspace/pages/page_kinds.ts';
import type { ViewPageParameters } from '~/workspace/pages/view_address.ts';
import { isInside } from './entrance/enter_workspace.ts';
import { SplashScreen } from './entrance/splash_screen.tsx';
import { pageContents, tableFrame } from './page_contents.ts';
import { inTwoLooks, type PageScreen, Screen, ScreenBoundary } from './screen.tsx';

/**
 * The function given to a `Screen` runs when the screen is loaded, so the import in it stays out
 * of the first program. The loaded program is kept in this module's constant, and so outlives a
 * restart of the app within the same page.
 */
const favorites = new Screen(
  async () => (await import('~/mobile/favorites/mobile_favorites_page.tsx')).MobileFavoritesPage,
);
const notifications = new Screen(
  async () => (await import('~/mobile/notifications/mobile_notifications_page.tsx')).MobileNotificationsPage,
);
/**
 * Loading ahead fetches the look that fits the window's width at that moment. If the window
 * changes its width later, the other look is loaded when it is drawn.
 */
const trash = inTwoLooks({
  narrow: new Screen(async () => (await import('~/mobile/trash/mobile_trash_page.tsx')).MobileTrashPage),
  wide: new Screen(async () => (await import('~/mobile/trash/wide/trash_page.tsx')).TrashPage),
});
const codeLanguagePicker = new Screen(
  async () => (await import('~/document/blocks/code/code_language_picker_page.tsx')).CodeLanguagePickerPage,
);
/**
 * One screen for every path in `viewPaths`, so its program is loaded once for all of them.
 */
const viewPage = new Screen(
  async () => (await import('~/mobile/view_page/mobile_view_page.tsx')).MobileViewPage,
);
const row = new Screen(
  async () => (await import('~/database/views/row/mobile_row_detail_page.tsx')).MobileRowDetailPage,
);
const day = new Screen(
  async () =>
    (await import('~/database/views/calendar/mobile_calendar_events_page.tsx')).MobileCalendarEventsPage,
);
const date = new Screen(
  async () =>
    (await import('~/database/cells/date/mobile_date_cell_edit_screen.tsx')).MobileDateCellEditScreen,
);
const emojiPicker = new Screen(
  async () => (await import('~/mobile/emoji_picker/mobile_emoji_picker_page.tsx')).MobileEmojiPickerPage,
);
const colorPicker = new Screen(
  async () => (await import('~/mobile/block_pages/mobile_color_picker_page.tsx')).MobileColorPickerPage,
);
const blockSettings = new Screen(
  async () => (await import('~/mobile/block_pages/mobile_block_settings_page.tsx')).MobileBlockSettingsPage,
);
const newProperty = new Screen(
  async () => (await import('~/database/views/fields/new_property_screen.tsx')).MobileNewPropertyScreen,
);
const editProperty = new Screen(
  async () => (await import('~/database/views/fields/edit_property_screen.tsx')).MobileEditPropertyScreen,
);
const settings = new Screen(
  async () => (await import('~/mobile/settings/mobile_settings_page.tsx')).MobileSettingsPage,
);
/**
 * In a build without a cloud core the import is never reached, and the loader yields the falsy
 * flag instead of a component. Such a screen has to stay behind a check of the same flag, as
 * `ofCloud` does for its route; drawn without it, it would wait forever.
 */
const cloudSettings = new Screen(
  async () =>
    import.meta.env.VITE_CLOUD_CORE &&
    (await import('~/mobile/settings/cloud/mobile_cloud_settings_page.tsx')).MobileCloudSettingsPage,
);
const launchSettings = new Screen(
  async () =>
    import.meta.env.VITE_CLOUD_CORE &&
    (await import('~/mobile/settings/cloud/mobile_launch_settings_page.tsx')).MobileLaunchSettingsPage,
);
const encryptSecret = new Screen(
  async () =>
    import.meta.env.VITE_CLOUD_CORE &&
    (await import('./encrypt_secret/encrypt_secret_screen.tsx')).EncryptSecretScreen,
);
const languagePicker = new Screen(
  async () => (await import('~/mobile/settings/language_picker_page.tsx')).LanguagePickerPage,
);
const fontPicker = new Screen(
  async () => (await import('~/mobile/settings/font_picker_page.tsx')).FontPickerPage,
);
const signIn = new Screen(async () => (await import('./sign_in/sign_in_screen.tsx')).SignInScreen);
const skipLogIn = new Screen(async () => (await import('./sign_in/skip_log_in_screen.tsx')).SkipLogInScreen);
/**
 * Has no path of its own: the entrance draws it while a deep link is held, after checking the flag
 * itself.
 */
const signInReturn = new Screen(
  async () => import.meta.env.VITE_CLOUD_CORE && (await import('./sign_in/sign_in_return.tsx')).SignInReturn,
);
const signUp = new Screen(
  async () => import.meta.env.VITE_CLOUD_CORE && (await import('./sign_in/sign_up_screen.tsx')).SignUpScreen,
);
const workspaceStart = new Screen(
  async () => (await import('./workspace_start/workspace_start_screen.tsx')).WorkspaceStartScreen,
);

/** Nearly every start leads to the home, so it is part of the app's first program: fewer files to wait for. */
const drawHome = () => (
  <ScreenBoundary>
    <MobileHomePage />
  </ScreenBoundary>
);

/**
 * Merges the app's paths into the interface of the address module. `never` marks a path without
 * parameters; a union names those that its page may read. A new path needs a line here and an
 * entry in `routes`.
 */
declare module '~/ui_kit/stack/address.ts' {
  /** All paths of the app, each with the parameters that its page reads. */
  interface PagePaths extends Record<ViewPath, keyof ViewPageParameters> {
    '/': never;
    '/SignInScreen': never;
    '/SignUpScreen': never;
    '/SkipLogInScreen': never;
    '/WorkspaceStartScreen': never;
    '/home': never;
    '/favorite': never;
    '/notifications': never;
    '/trash': never;
    '/MobileRowDetailPage': 'viewId' | 'rowId';
    '/calendar_events': 'viewId' | 'date';
    '/edit_date_cell': 'viewId' | 'rowId' | 'fieldId';
    '/code_language_picker': 'language';
    '/emoji_picker': 'title' | 'removable';
    '/image_picker': never;
    '/color_picker': 'title' | 'color';
    '/block_settings': 'actions';
    '/new_property': 'view_id' | 'field_type_id' | 'before' | 'after';
    '/edit_property': 'view_id' | 'field_id';
    '/settings': never;
    '/launch_settings': never;
    '/VelquistCloudPage': never;
    '/EncryptSecretScreen': never;
    '/language_picker': never;
    '/font_picker': 'font';
  }
}

/** What only somebody who is signed in sees. The browser's history may still lead to it after a log-out. */
const ifInside = (draw: () => ReactNode): ReactNode => (isInside() ? draw() : <Lead to="/SignInScreen" />);
/**
 * The check runs whenever the page is drawn, not when the table is built, so a log-out counts at
 * the next drawing. `draw` isn't called for somebody outside, and so the page's program isn't
 * loaded for them by this route.
 */
const inside = ({ draw }: Pick<PageScreen, 'draw'>): Route => ({ page: () => ifInside(draw) });
/** A page that gives an answer. Where nobody waits for one, an address from outside has led here, or a reload. */
const answering = (screen: PageScreen): Route =>
  inside({ ...screen, draw: () => <Answer screen={screen} /> });
/**
 * Builds on the route from `inside`, so the sign-in check stays in force.
 */
const wide = (screen: PageScreen): Route => ({ ...inside(screen), isWide: true });
/** A page for something in a text or a table, which stays open beneath it. */
const passing = (route: Route): Route => ({ ...route, closesByEscape: true });

/**
 * Decides when it is drawn: whoever is inside goes home, anybody else to the sign-in.
 */
const missing = () => <Lead to={isInside() ? '/home' : '/SignInScreen'} />;

/** A page about accounts and servers. Only a core with a cloud has something to say there. */
const ofCloud = (route: Route): Route => (import.meta.env.VITE_CLOUD_CORE ? route : { page: missing });

/**
 * The sign-in pages, the launch settings and the language picker do without `inside`, since they
 * have to be drawn for somebody who isn't signed in. The view paths are spread in from
 * `viewPaths`; `Object.fromEntries` forgets which keys it was given, hence the cast.
 */
const routes: Readonly<Record<PagePath, Route>> = {
  '/': {
    // Looks for a held link at each drawing. Without a cloud core the flag alone decides, and the
    // splash screen is drawn.
    page: () =>
      import.meta.env.VITE_CLOUD_CORE && isDeepLinkHeld() ? signInReturn.draw() : <SplashScreen />,
    motion: 'fade',
    isWide: true,
  },
  '/SignInScreen': { page: () => signIn.draw(), motion: 'own', load: () => signIn.load() },
  '/SignUpScreen': ofCloud({ page: () => signUp.draw() }),
  '/SkipLogInScreen': { page: () => skipLogIn.draw(), motion: 'fade', load: () => skipLogIn.load() },
  '/WorkspaceStartScreen': { page: () => workspaceStart.draw(), motion: 'fade' },
  '/home': inside({ draw: drawHome }),
  '/favorite': inside(favorites),
  '/notifications': inside(notifications),
  ...(Object.fromEntries(viewPaths.map((path) => [path, wide(viewPage)])) as Record<ViewPath, Route>),
  '/trash': wide(trash),
  '/MobileRowDetailPage': wide(row),
  '/calendar_events': passing(inside(day)),
  '/edit_date_cell': passing(inside(date)),
  '/code_language_picker': passing(answering(codeLanguagePicker)),
  '/emoji_picker': passing(answering(emojiPicker)),
  // A sheet asks for pictures.
  '/image_picker': { page: missing },
  '/color_picker': passing(answering(colorPicker)),
  '/block_settings': passing(answering(blockSettings)),
  '/new_property': passing(inside(newProperty)),
  '/edit_property': passing(inside(editProperty)),
  '/settings': inside(settings),
  '/launch_settings': ofCloud({ page: () => launchSettings.draw() }),
  '/VelquistCloudPage': ofCloud(inside(cloudSettings)),
  '/EncryptSecretScreen': ofCloud({ page: () => encryptSecret.draw(), motion: 'fade' }),
  '/language_picker': { page: () => languagePicker.draw() },
  '/font_picker': passing(inside(fontPicker)),
};

/**
 * The shell around the tabs has a sign-in check of its own, besides that of the pages in it.
 */
export const routeTable: RouteTable = {
  entrance: '/',
  routes,
  tabs: { paths: tabPaths, shell: (tabs) => ifInside(() => <MobileHomeShell {...tabs} />) },
  missing,
};

/**
 * Loads the first screen while the core still starts: the sign-in on a first run, else the page that the address names.
 * The home is already there.
 */
export const loadFirstScreen = async (isFirstRun: boolean): Promise<unknown> => {
  const { pathname } = location;
  // On a first run the address doesn't matter: only the sign-in is loaded.
  if (isFirstRun) return signIn.load();
  // For other paths, such as `/home`, nothing is loaded here and the promise resolves to
  // undefined.
  if (!viewPaths.some((path) => path === pathname)) return;
  // Several layouts may share a path, and the path alone doesn't tell which one is meant, so the
  // contents of all that match are loaded.
  const contents = [...pageContents].filter(([layout]) => pageKindOf({ layout }).path === pathname);
  // A layout that shows a table needs the frame as well. With one table layout and one other on
  // the path, the list becomes frame, content, content.
  const screens = contents.flatMap(([layout, content]) =>
    showsTable({ layout }) ? [tableFrame, content] : [content],
  );
  // Rejects as soon as one load fails. A failed load leaves no program behind, so a screen asks
  // again when it is drawn.
  return Promise.all([loadIcons(), ...[viewPage, ...screens].map((screen) => screen.load())]);
};

/** Loads what people open from the home, so that it is there before the first tap. */
export const loadPages = (): Promise<unknown> =>
  Promise.all([
    loadIcons(),
    ...[viewPage, ...pageContents.values(), tableFrame, row, favorites, notifications, trash, settings].map(
      (screen) => screen.load(),
    ),
  ]);

function Answer({ screen }: { screen: PageScreen }) {
  const { isAwaited } = usePage();
  // A hook has to be called at every drawing, so the condition is passed to it instead of standing
  // around it.
  useCloseOnce(!isAwaited);
  // Draws nothing while the unawaited page closes, so its screen doesn't flash up.
  return isAwaited ? screen.draw() : null;
}

/** Stands where there is nothing to see, and leads on. */
function Lead({ to }: { to: Address }) {
  // Navigates after the drawing, as an effect. `void` drops the result, since React would take a
  // returned value for a clean-up function.
  useEffect(() => void navigate(to), [to]);
  return null;
}
