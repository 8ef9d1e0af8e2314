/*
 * Reads the two settings through `send`, builds the theme and one `AppearanceSettings` from them,
 * registers that object for the rest of the app, and hands the root element to the callback given
 * at construction. The order counts: the locale and the fonts are awaited before anything is
 * drawn, and a refused setting ends the task before anything is registered.
 */
import type { ReactNode } from 'react';
import { setBlocErrorObserver } from '~/base/bloc.ts';
import { send } from '~/bridge/dispatch.ts';
import { logLevel1 } from '~/bridge/log.ts';
import { AppearanceSettings, appearanceSettingsKey } from '~/settings/appearance_settings.ts';
import { loadAppTheme } from '~/ui_kit/theme/load_app_theme.ts';
import { loadFonts } from '~/ui_kit/theme/load_fonts.ts';
import type { ThemeFiles } from '~/ui_kit/theme/theme_plugins.ts';
import { ApplicationRoot } from '../application_root.tsx';
import type { LaunchContext, LaunchTask } from '../launch/launch_task.ts';

/** A browser gives the app no folder into which people could put themes. */
const noThemeFiles: ThemeFiles = {
  applicationDocumentsFolder: async () => '',
  list: async () => [],
  readText: async () => '',
};

/** Reads how the app shall look and which language it speaks, and puts it on the screen. */
export class RootUiTask implements LaunchTask {
  readonly #show: (content: ReactNode) => void;

  constructor(show: (content: ReactNode) => void) {
    this.#show = show;
  }

  async initialize({ registry }: LaunchContext): Promise<void> {
    setBlocErrorObserver(logLevel1);
    const [appearance, dateTime] = await Promise.all([
      send('GetAppearanceSetting'),
      send('GetDateTimeSettings'),
    ]);
    // `send` answers with a failure as a value, so it is thrown here to make `initialize` reject.
    if (appearance.kind === 'failure') throw new Error(appearance.failure.msg);
    if (dateTime.kind === 'failure') throw new Error(dateTime.failure.msg);
    const theme = await loadAppTheme(appearance.value.theme, noThemeFiles);
    const settings = new AppearanceSettings(appearance.value, dateTime.value, theme);
    registry.register(appearanceSettingsKey, () => settings);
    // If either rejects, the root is not shown, though the settings are already registered.
    await Promise.all([settings.applyStoredLocale(), loadFonts(settings.state.font)]);
    this.#show(<ApplicationRoot appearance={settings} />);
  }
}
