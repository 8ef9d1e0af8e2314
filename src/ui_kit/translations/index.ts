import i18next, { type TOptions } from 'i18next';
import { useSyncExternalStore } from 'react';
import english from '../../../assets/translations/en.json';
import type { TextKey } from './text_keys.ts';

export { type SupportedLocale, supportedLocales } from './supported_locales.ts';
export type { TextKey } from './text_keys.ts';

const texts = i18next.createInstance();
void texts.init({
  lng: 'en',
  fallbackLng: 'en',
  resources: { en: { translation: english } },
  initAsync: false,
  interpolation: { escapeValue: false },
});

const localeFiles = import.meta.glob<Record<string, unknown>>(
  ['/assets/translations/*.json', '!/assets/translations/en.json'],
  { import: 'default' },
);

/**
 * The text of a key in the current language.
 * Values fill the text's {{names}}; `count` also chooses between its _one and _other form.
 */
export function t(key: TextKey, values?: TOptions): string {
  return texts.t(key, values ?? {});
}

/** Shows the app in another language. Resolves once its texts are there; what it lacks stays English. */
export async function setLocale(locale: string): Promise<void> {
  const load = localeFiles[`/assets/translations/${locale}.json`];
  if (load && !texts.hasResourceBundle(locale, 'translation')) {
    texts.addResourceBundle(locale, 'translation', await load());
  }
  await texts.changeLanguage(locale);
  // A screen reader reads the texts aloud in the language that this names.
  if (typeof document !== 'undefined') document.documentElement.lang = load ? locale : 'en';
}

export const currentLocale = (): string => texts.language;

/** The current locale, for elements that must be drawn anew when it changes. */
export function useLocale(): string {
  return useSyncExternalStore((changed) => {
    texts.on('languageChanged', changed);
    return () => texts.off('languageChanged', changed);
  }, currentLocale);
}
