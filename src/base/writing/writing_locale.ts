/**
 * The locale by which a person writes days and numbers, and reads them: the device's where it speaks the app's
 * language, as "en-GB" or "de-CH" do, else that language's own.
 */
export function writingLocale(language: string | undefined): string {
  const device = globalThis.navigator?.languages;
  // Called for each cell, so the result is kept. The person can change the languages meanwhile; they are compared as
  // text, since some browsers return a new array each time.
  const list = device?.join();
  if (list !== knownList) known.clear();
  knownList = list;
  let locale = known.get(language);
  if (!locale) {
    locale = findLocale(language, device ?? [new Intl.DateTimeFormat().resolvedOptions().locale]);
    known.set(language, locale);
  }
  return locale;
}

const known = new Map<string | undefined, string>();
let knownList: string | undefined;

/** `device` has the person's languages, the first one first. */
export function findLocale(language: string | undefined, device: readonly string[]): string {
  const locales = device.filter(isLocale);
  const spoken = language ? locales.find((locale) => isSameLanguage(locale, language)) : locales[0];
  return spoken ?? language ?? 'en';
}

/** Some systems call their language "C". */
export function isLocale(name: string): boolean {
  try {
    return Intl.getCanonicalLocales(name).length > 0;
  } catch {
    return false;
  }
}

/** Also in another country, as long as it's written in the same script. */
export function isSameLanguage(locale: string, other: string): boolean {
  const [one, two] = [completeLocale(locale), completeLocale(other)];
  return one.language === two.language && one.script === two.script;
}

/** With the script and country that are most likely meant where the text names none. */
export const completeLocale = (locale: string): Intl.Locale => new Intl.Locale(locale).maximize();
