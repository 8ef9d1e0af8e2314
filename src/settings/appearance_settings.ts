import { create } from '@bufbuild/protobuf';
import { ServiceKey } from '~/base/services.ts';
import { Store } from '~/base/store.ts';
import { send } from '~/bridge/dispatch.ts';
import { logError, logWarning } from '~/bridge/log.ts';
import type { ThemeMode } from '~/ui_kit/theme/apply_theme.ts';
import type { AppTheme } from '~/ui_kit/theme/color_scheme.ts';
import { type SupportedLocale, setLocale, supportedLocales } from '~/ui_kit/translations/index.ts';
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

export interface AppearanceSettingsState {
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

/**
 * How the app looks and which language it speaks. Each change shows at once, and goes to the core with
 * all other settings, also those that no screen offers.
 */
export class AppearanceSettings extends Store<AppearanceSettingsState> {
  readonly #settings: AppearanceSettingsPB;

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
  }

  /** Speaks the stored language or, as long as nobody has chosen one, the device's. Call it once, before the first screen. */
  async applyStoredLocale(): Promise<void> {
    if (!this.#settings.resetToDefault) return this.updateLocale(this.state.locale);
    this.#settings.resetToDefault = false;
    this.saveAppearanceSettings();
    return this.updateLocale(deviceLocale());
  }

  /** Shows as soon as its texts are there. A locale that the app doesn't speak becomes English. */
  async updateLocale(wanted: string): Promise<void> {
    const locale = supported(wanted);
    if (locale !== this.state.locale) {
      const [languageCode, countryCode = ''] = locale.split('-');
      this.#settings.locale = create(LocaleSettingsPBSchema, { languageCode, countryCode });
      this.saveAppearanceSettings();
    }
    await setLocale(locale).catch((error) => logWarning(`Catch error in setLocale: ${error}`));
    this.emit({ ...this.state, locale });
  }

  setThemeMode(themeMode: ThemeMode): void {
    this.#change({ themeMode: themeModes[themeMode] }, { themeMode });
  }

  setLayoutDirection(layoutDirection: LayoutDirection): void {
    const stored =
      layoutDirection === 'rtlLayout' ? LayoutDirectionPB.RTLLayout : LayoutDirectionPB.LTRLayout;
    this.#change({ layoutDirection: stored }, { layoutDirection });
  }

  setFontFamily(font: string): void {
    this.#change({ font }, { font });
  }

  /** Nobody waits for it: requests reach the core in order, and each holds all settings. */
  async saveAppearanceSettings(): Promise<void> {
    const answer = await send('SetAppearanceSetting', this.#settings);
    if (answer.kind === 'failure') logError(answer.failure);
  }

  /** What the core stores, and what the app shows for it. */
  #change(stored: Partial<AppearanceSettingsPB>, shown: Partial<AppearanceSettingsState>): void {
    Object.assign(this.#settings, stored);
    void this.saveAppearanceSettings();
    this.emit({ ...this.state, ...shown });
  }
}

export const appearanceSettingsKey = new ServiceKey<AppearanceSettings>('AppearanceSettings');

function themeModeOf(stored: ThemeModePB): ThemeMode {
  if (stored === ThemeModePB.Light) return 'light';
  return stored === ThemeModePB.Dark ? 'dark' : 'system';
}

function localeOf({ locale }: AppearanceSettingsPB): string {
  return [locale?.languageCode, locale?.countryCode].filter(Boolean).join('-');
}

const supported = (locale: string): SupportedLocale => supportedLocales.find((one) => one === locale) ?? 'en';
