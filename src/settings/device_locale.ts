import { completeLocale, isLocale, isSameLanguage } from '~/base/writing/writing_locale.ts';
import { type SupportedLocale, supportedLocales } from '~/ui_kit/translations/index.ts';

/**
 * The first of the person's languages that the app speaks; English when it speaks none. Browsers
 * name a language with any country or without one ("de", "de-AT"), so its form in another country
 * will do, as long as it's written in the same script.
 */
export function deviceLocale(wanted: readonly string[] = navigator.languages): SupportedLocale {
  for (const language of wanted.filter(isLocale)) {
    const spoken = supportedLocales.filter((locale) => isSameLanguage(locale, language));
    const { region } = completeLocale(language);
    const match = spoken.find((locale) => completeLocale(locale).region === region) ?? spoken[0];
    if (match) return match;
  }
  return 'en';
}
