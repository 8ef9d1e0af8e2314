import type { ReactNode } from 'react';
import { flushSync } from 'react-dom';
import { createRoot, type Root } from 'react-dom/client';
import { connectedCore, disconnect, keepLogIn } from '~/bridge/connection.ts';
import { CoreStartError } from '~/bridge/core_initialisation.ts';
import { describeMishapsBy } from '~/bridge/dispatch.ts';
import { logError, readLogFilesBy } from '~/bridge/log.ts';
import { leaveUnsaved } from '~/bridge/unsaved/unsaved.ts';
import { offerFilesBy } from '~/platform/files.ts';
import { isPackaged } from '~/platform/packaged.ts';
import { reopen } from '~/platform/reopening_helps.ts';
import { deviceLocale } from '~/settings/device_locale.ts';
import { dismissMessages } from '~/ui_kit/message_bar/messages.ts';
import { applyTheme } from '~/ui_kit/theme/apply_theme.ts';
import { defaultTheme } from '~/ui_kit/theme/built_in_themes.ts';
import { loadBoldFont, loadFonts } from '~/ui_kit/theme/load_fonts.ts';
import { setLocale, t } from '~/ui_kit/translations/index.ts';
import { dropCore, hasLostStore, runningCore, whenCoreDies } from './core_worker.ts';
import { LogoPage } from './entrance/logo_page.tsx';
import { whenAtRest } from './entrance/when_at_rest.ts';
import { launchApp } from './launch/launch_app.ts';
import { oneAtATime } from './launch/one_at_a_time.ts';
import { followPageLife } from './launch/page_life.ts';
import { storeTurn } from './launch/store_turn.ts';
import { ErrorBoundary } from './problem/error_boundary.tsx';
import { CoreLostError, LaunchProblem } from './problem/launch_problem.tsx';
import { StorageCheck } from './problem/storage_check.tsx';
import { loadFirstScreen, loadPages } from './route_table.tsx';
import { launchTasks } from './tasks/launch_tasks.ts';

/** Undefined until the first call; the page then still shows what index.html holds. */
let root: Root | undefined;
let timesShown = 0;
const show = (content: ReactNode) => {
  root ??= createRoot(document.getElementById('root')!);
  root.render(
    <ErrorBoundary key={++timesShown} fallback={drawProblem}>
      {content}
    </ErrorBoundary>,
  );
};
const drawProblem = (error: unknown) => (
  <StorageCheck>
    <LaunchProblem error={error} launchAgain={runApplication} />
  </StorageCheck>
);
const showProblem = (error: unknown) => show(drawProblem(error));

/**
 * Starts the app, and starts it afresh after a sign-in, a sign-out or a change of the cloud. Two
 * launches never interleave: one that is asked for meanwhile follows. A failure is shown, not thrown.
 */
export const runApplication: () => Promise<void> = oneAtATime(async () => {
  // Whoever asks while a screen is being drawn lets that end first.
  await null;
  // Nothing of the last launch may be on screen when its services go.
  if (root) flushSync(() => show(<LogoPage />));
  // What failed because the last core had gone is put aside for this one, and no longer worth a word.
  if (!connectedCore()) dismissMessages();
  try {
    keepLogIn(runningCore());
    await launchApp(runApplication, launchTasks(show));
    // What people open next.
    whenAtRest()
      .then(() =>
        Promise.all([
          loadPages(),
          loadBoldFont(),
          import('./refuse_drops.ts'),
          import('./missed_press.ts'),
          import('./undo_in_fields.ts'),
          import('./paste_cells.ts'),
          import('./old_link_cards.ts'),
          isPackaged() && import('./back_button.ts'),
        ]),
      )
      .catch(() => {});
  } catch (error) {
    logError(error);
    if (error instanceof CoreStartError) dropCore();
    await deviceLanguage;
    showProblem(error);
  }
});

// The theme of the last run is worn already.
const isFirstRun = !document.getElementById('theme');
if (isFirstRun) applyTheme(defaultTheme, 'system');
void loadFonts();
// What keeps the app from reading which language was chosen is told in the device's, or else in English.
const deviceLanguage = setLocale(deviceLocale()).catch(() => {});
// If it fails now, the screen says so when it is drawn.
loadFirstScreen(isFirstRun).catch(() => {});
describeMishapsBy((mishap) => t(`message.${mishap}`));
readLogFilesBy(() => runningCore().readLogFiles());
offerFilesBy(async (name) => (await import('./offer_file.tsx')).offerFile(name));

/** Ends a run without its core. Nobody goes on typing, and what was typed is put aside before its saving fails. */
function breakOff(next: ReactNode): void {
  storeTurn.end();
  flushSync(() => show(next));
  leaveUnsaved();
  disconnect();
}

whenCoreDies((reason) => {
  breakOff(drawProblem(new CoreLostError()));
  logError(reason);
});
followPageLife({
  letGo: () => {
    breakOff(<LogoPage />);
    dropCore();
  },
  hasLostStore,
  // A reload, and no restart in the same page: in WebKit, React's scheduler would wait forever for a message of its own
  // that was under way when the page was left.
  beginAnew: reopen,
});
