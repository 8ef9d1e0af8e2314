import { create } from '@bufbuild/protobuf';
import { ServiceKey } from '~/base/services.ts';
import { Store } from '~/base/store.ts';
import { type CoreResult, send } from '~/bridge/dispatch.ts';
import { logWarning } from '~/bridge/log.ts';
import { reopen, reopeningHelps } from '~/platform/reopening_helps.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import type { ThemeMode } from '~/ui_kit/theme/apply_theme.ts';
import type { AppTheme } from '~/ui_kit/theme/color_scheme.ts';
import {
  isRightToLeft,
  type SupportedLocale,
  setLocale,
  supportedLocales,
  t,
} from '~/ui_kit/translations/index.ts';
import {
  type AppearanceSettingsPB,
  type DateTimeSettingsPB,
  LayoutDirectionPB,
  LocaleSettingsPBSchema,
  ThemeModePB,
  type UserDateFormatPB,
  type UserTimeFormatPB,
} from '~proto/settings_pb.ts';
import { deviceLocale } from './device_locale.ts';

export type LayoutDirection = 'ltrLayout' | 'rtlLayout';

interface AppearanceSettingsState {
  readonly appTheme: AppTheme;
  readonly themeMode: ThemeMode;
  readonly font: string;
  readonly monospaceFont: string;
  readonly layoutDirection: LayoutDirection;
  readonly locale: SupportedLocale;
  readonly dateFormat: UserDateFormatPB;
  readonly timeFormat: UserTimeFormatPB;
  readonly timezoneId: string;
}

const themeModes: Record<ThemeMode, ThemeModePB> = {
  light: ThemeModePB.Light,
  dark: ThemeModePB.Dark,
  system: ThemeModePB.System,
};

const layoutDirections: Record<LayoutDirection, LayoutDirectionPB> = {
  ltrLayout: LayoutDirectionPB.LTRLayout,
  rtlLayout: LayoutDirectionPB.RTLLayout,
};

/**
 * How the app looks and which language it speaks. Each change shows at once, and goes to the core with
 * all other settings, also those that no screen offers. One that the core refuses goes back.
 */
export class AppearanceSettings extends Store<AppearanceSettingsState> {
  #settings: AppearanceSettingsPB;
  /** What the core has, and how the app looks with it. */
  #kept: { readonly settings: AppearanceSettingsPB; readonly state: AppearanceSettingsState };

  constructor(settings: AppearanceSettingsPB, dateTimeSettings: DateTimeSettingsPB, appTheme: AppTheme) {
    super({
      appTheme,
      themeMode: themeModeOf(settings.themeMode),
      font: settings.font,
      monospaceFont: settings.monospaceFont,
      layoutDirection: settings.layoutDirection === LayoutDirectionPB.RTLLayout ? 'rtlLayout' : 'ltrLayout',
      locale: supported(localeOf(settings)),
      dateFormat: dateTimeSettings.dateFormat,
      timeFormat: dateTimeSettings.timeFormat,
      timezoneId: dateTimeSettings.timezoneId,
    });
    this.#settings = settings;
    this.#kept = { settings, state: this.state };
  }

  /** Speaks the stored language or, as long as nobody has chosen one, the device's. Call it once, before the first screen. */
  async applyStoredLocale(): Promise<void> {
    if (this.#settings.resetToDefault) void this.#changeLocale(deviceLocale(), { resetToDefault: false });
    await speak(this.state.locale);
  }

  /**
   * Shows as soon as its texts are there, and has the layout run the way that the language is written. A locale that
   * the app doesn't speak becomes English.
   */
  async updateLocale(wanted: string): Promise<void> {
    const locale = supported(wanted);
    const isThere = await speak(locale);
    if (!isThere && !(await reopeningHelps())) showMessage(t('settings.menu.languageNotLoaded'));
    else if (locale !== this.state.locale) {
      const change = this.#changeLocale(locale);
      if (!isThere && (await change).kind === 'success') reopen();
    }
  }

  async #changeLocale(
    locale: SupportedLocale,
    more: Partial<AppearanceSettingsPB> = {},
  ): Promise<CoreResult<void>> {
    const [languageCode, countryCode = ''] = locale.split('-');
    const layoutDirection = isRightToLeft(locale) ? 'rtlLayout' : 'ltrLayout';
    const answer = await this.#change(
      {
        ...more,
        locale: create(LocaleSettingsPBSchema, { languageCode, countryCode }),
        layoutDirection: layoutDirections[layoutDirection],
      },
      { locale, layoutDirection },
    );
    // Languages differ in whether they write 12 or 24 hours.
    const formats = answer.kind === 'success' ? await send('GetDateTimeSettings') : answer;
    if (formats.kind === 'failure') return answer;
    const { dateFormat, timeFormat, timezoneId } = formats.value;
    const { settings, state } = this.#kept;
    this.#kept = { settings, state: { ...state, dateFormat, timeFormat, timezoneId } };
    this.emit({ ...this.state, dateFormat, timeFormat, timezoneId });
    return answer;
  }

  setThemeMode(themeMode: ThemeMode): void {
    void this.#change({ themeMode: themeModes[themeMode] }, { themeMode });
  }

  setLayoutDirection(layoutDirection: LayoutDirection): void {
    void this.#change({ layoutDirection: layoutDirections[layoutDirection] }, { layoutDirection });
  }

  setFontFamily(font: string): Promise<CoreResult<void>> {
    return this.#change({ font }, { font });
  }

  /**
   * What the core stores, and what the app shows for it. Requests reach the core in order, and each holds all
   * settings: the last one decides.
   */
  async #change(
    stored: Partial<AppearanceSettingsPB>,
    shown: Partial<AppearanceSettingsState>,
  ): Promise<CoreResult<void>> {
    const settings = { ...this.#settings, ...stored };
    const state = { ...this.state, ...shown };
    this.#settings = settings;
    this.emit(state);
    const answer = await runCommand(send('SetAppearanceSetting', settings));
    if (answer.kind === 'success') this.#kept = { settings, state };
    else if (this.#settings === settings) await this.#goBack();
    return answer;
  }

  async #goBack(): Promise<void> {
    const { settings, state } = this.#kept;
    this.#settings = settings;
    if (state.locale !== this.state.locale) await speak(state.locale);
    this.emit(state);
  }
}

export const appearanceSettingsKey = new ServiceKey<AppearanceSettings>('AppearanceSettings');

/** Whether the texts are there. */
async function speak(locale: SupportedLocale): Promise<boolean> {
  try {
    await setLocale(locale);
    return true;
  } catch (error) {
    logWarning(error);
    return false;
  }
}

function themeModeOf(stored: ThemeModePB): ThemeMode {
  if (stored === ThemeModePB.Light) return 'light';
  return stored === ThemeModePB.Dark ? 'dark' : 'system';
}

function localeOf({ locale }: AppearanceSettingsPB): string {
  return [locale?.languageCode, locale?.countryCode].filter(Boolean).join('-');
}

const supported = (locale: string): SupportedLocale => supportedLocales.find((one) => one === locale) ?? 'en';
