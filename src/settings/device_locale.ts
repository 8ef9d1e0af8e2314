import { type SupportedLocale, supportedLocales } from '~/ui_kit/translations/index.ts';

/**
 * The first of the person's languages that the app speaks; English when it speaks none. Browsers
 * name a language with any country or without one ("de", "de-AT"), so its form in another country
 * will do, as long as it's written in the same script.
 */
export function deviceLocale(wanted: readonly string[] = navigator.languages): SupportedLocale {
  const forms = supportedLocales.map((locale) => ({ locale, full: complete(locale) }));
  for (const language of wanted.filter(isReadable)) {
    const full = complete(language);
    const spoken = forms.filter(
      (form) => form.full.language === full.language && form.full.script === full.script,
    );
    const match = spoken.find((form) => form.full.region === full.region) ?? spoken[0];
    if (match) return match.locale;
  }
  return 'en';
}

/** With the script and country that are most likely meant where the text names none. */
const complete = (locale: string) => new Intl.Locale(locale).maximize();

/** Some systems call their language "C". */
function isReadable(language: string): boolean {
  try {
    return Intl.getCanonicalLocales(language).length > 0;
  } catch {
    return false;
  }
}
