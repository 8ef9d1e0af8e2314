/*
 * Holds the look and language of the app twice: as the message that the core stores, and as a
 * state made for the screens. A setter writes its field into the message, sends the whole message
 * without waiting for the answer, and emits the new state. A change of language differs in that it
 * emits only after the attempt to load the texts has ended. The constructor translates the stored
 * values into the state once; nothing is read from the core afterwards.
 */
import { create } from '@bufbuild/protobuf';
import { Bloc } from '~/base/bloc.ts';
import { ServiceKey } from '~/base/services.ts';
import { send } from '~/bridge/dispatch.ts';
import { logError, logWarning } from '~/bridge/log.ts';
import type { ThemeMode } from '~/ui_kit/theme/apply_theme.ts';
import type { AppTheme } from '~/ui_kit/theme/color_scheme.ts';
import { type Argb, readOptionalColor } from '~/ui_kit/theme/hex_color.ts';
import { type SupportedLocale, setLocale, supportedLocales } from '~/ui_kit/translations/index.ts';
import {
  type AppearanceSettingsPB,
  type DateTimeSettingsPB,
  LayoutDirectionPB,
  LocaleSettingsPBSchema,
  TextDirectionPB,
  ThemeModePB,
  type UserDateFormatPB,
  type UserTimeFormatPB,
} from '~proto/settings_pb.ts';
import { deviceLocale } from './device_locale.ts';

export type LayoutDirection = 'ltrLayout' | 'rtlLayout';
export type VelquistTextDirection = 'ltr' | 'rtl' | 'auto';

export interface AppearanceSettingsState {
  readonly appTheme: AppTheme;
  readonly themeMode: ThemeMode;
  readonly font: string;
  readonly monospaceFont: string;
  readonly layoutDirection: LayoutDirection;
  /** Undefined: each text decides for itself. */
  readonly textDirection?: VelquistTextDirection;
  readonly locale: SupportedLocale;
  readonly dateFormat: UserDateFormatPB;
  readonly timeFormat: UserTimeFormatPB;
  readonly timezoneId: string;
  readonly documentCursorColor?: Argb;
  readonly documentSelectionColor?: Argb;
}

const themeModes: Record<ThemeMode, ThemeModePB> = {
  light: ThemeModePB.Light,
  dark: ThemeModePB.Dark,
  system: ThemeModePB.System,
};

/**
 * Partial, because a stored direction without an entry here gives undefined, which leaves the
 * choice to each text.
 */
const textDirections: Partial<Record<TextDirectionPB, VelquistTextDirection>> = {
  [TextDirectionPB.LTR]: 'ltr',
  [TextDirectionPB.RTL]: 'rtl',
  [TextDirectionPB.AUTO]: 'auto',
};

/**
 * How the app looks and which language it speaks. It takes no events: each change shows at once, and
 * goes to the core with all other settings, also those that no screen offers.
 */
export class AppearanceSettingsBloc extends Bloc<never, AppearanceSettingsState> {
  /**
   * Only the reference is fixed. The setters change the fields of the very object that the
   * constructor was given, so its owner sees the changes too, and fields that no setter touches
   * are sent back as they came.
   */
  readonly #settings: AppearanceSettingsPB;

  constructor(settings: AppearanceSettingsPB, dateTimeSettings: DateTimeSettingsPB, appTheme: AppTheme) {
    // Stored values that don't fit get a fallback: a layout direction other than RTL counts as
    // left to right, and missing document settings are read as empty colour texts.
    super({
      appTheme,
      themeMode: themeModeOf(settings.themeMode),
      font: settings.font,
      monospaceFont: settings.monospaceFont,
      layoutDirection: settings.layoutDirection === LayoutDirectionPB.RTLLayout ? 'rtlLayout' : 'ltrLayout',
      textDirection: textDirections[settings.textDirection],
      locale: supported(localeOf(settings)),
      dateFormat: dateTimeSettings.dateFormat,
      timeFormat: dateTimeSettings.timeFormat,
      timezoneId: dateTimeSettings.timezoneId,
      documentCursorColor: readOptionalColor(settings.documentSetting?.cursorColor ?? ''),
      documentSelectionColor: readOptionalColor(settings.documentSetting?.selectionColor ?? ''),
    });
    this.#settings = settings;
  }

  /** Speaks the stored language or, as long as nobody has chosen one, the device's. Call it once, before the first screen. */
  async applyStoredLocale(): Promise<void> {
    // The locale equals the one in the state, so updateLocale saves nothing and just loads the
    // texts.
    if (!this.#settings.resetToDefault) return this.updateLocale(this.state.locale);
    this.#settings.resetToDefault = false;
    // Needed even though updateLocale can save as well: when the device's locale is already the
    // one in the state, it doesn't, and the cleared flag would not be stored.
    this.saveAppearanceSettings();
    return this.updateLocale(deviceLocale());
  }

  /** Shows as soon as its texts are there. A locale that the app doesn't speak becomes English. */
  async updateLocale(wanted: string): Promise<void> {
    const locale = supported(wanted);
    if (locale !== this.state.locale) {
      // "de-DE" gives "de" and "DE"; "en" has no second part and gets an empty country.
      const [languageCode, countryCode = ''] = locale.split('-');
      this.#settings.locale = create(LocaleSettingsPBSchema, { languageCode, countryCode });
      this.saveAppearanceSettings();
    }
    // A failed load is logged and doesn't reject, so the state below takes the locale in either
    // case.
    await setLocale(locale).catch((error) => logWarning(`Catch error in setLocale: ${error}`));
    this.emit({ ...this.state, locale });
  }

  setThemeMode(themeMode: ThemeMode): void {
    this.#settings.themeMode = themeModes[themeMode];
    this.saveAppearanceSettings();
    this.emit({ ...this.state, themeMode });
  }

  setLayoutDirection(layoutDirection: LayoutDirection): void {
    this.#settings.layoutDirection =
      layoutDirection === 'rtlLayout' ? LayoutDirectionPB.RTLLayout : LayoutDirectionPB.LTRLayout;
    this.saveAppearanceSettings();
    this.emit({ ...this.state, layoutDirection });
  }

  setFontFamily(font: string): void {
    this.#settings.font = font;
    this.saveAppearanceSettings();
    this.emit({ ...this.state, font });
  }

  /** Nobody waits for it: requests reach the core in order, and each holds all settings. */
  async saveAppearanceSettings(): Promise<void> {
    const answer = await send('SetAppearanceSetting', this.#settings);
    // A refusal is only logged; the state stays as the setter has shown it.
    if (answer.kind === 'failure') logError(answer.failure);
  }

  /**
   * The base class asks for a handler, but with never as the event type there is nothing to
   * handle.
   */
  protected override handle(_event: never): void {}
}

export const appearanceSettingsKey = new ServiceKey<AppearanceSettingsBloc>('AppearanceSettingsBloc');

function themeModeOf(stored: ThemeModePB): ThemeMode {
  if (stored === ThemeModePB.Light) return 'light';
  // Whatever is neither light nor dark follows the system.
  return stored === ThemeModePB.Dark ? 'dark' : 'system';
}

function localeOf({ locale }: AppearanceSettingsPB): string {
  // Dropping empty parts makes "en" of a language without a country, not "en-", which would match
  // no supported locale. With no locale stored the result is empty, and supported() turns it into
  // "en".
  return [locale?.languageCode, locale?.countryCode].filter(Boolean).join('-');
}

/**
 * Compares whole names: "de-AT" becomes "en" here, whereas deviceLocale would find "de-DE" for it.
 */
const supported = (locale: string): SupportedLocale => supportedLocales.find((one) => one === locale) ?? 'en';
