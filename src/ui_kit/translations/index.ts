import { dateFormatIn, loadDates } from '~/base/writing/date_format.ts';
import { writingLocale } from '~/base/writing/writing_locale.ts';
import englishTexts from '../../../assets/translations/en.json';
import { runsToTheLeft, setApart } from './set_apart.ts';
import type { TextKey } from './text_keys.ts';

export { isRightToLeft, type SupportedLocale, supportedLocales } from './supported_locales.ts';
export type { TextKey } from './text_keys.ts';

/** As a file of assets/translations/ holds them: texts in groups. */
interface Texts {
  readonly [name: string]: string | Texts;
}

interface Language {
  readonly locale: string;
  readonly texts: Texts;
  /** Which form of a counted text fits a number. */
  readonly plural: Intl.PluralRules;
}

const languageOf = (locale: string, texts: Texts): Language => ({
  locale,
  texts,
  plural: new Intl.PluralRules(locale),
});

const english = languageOf('en', englishTexts);
let current = english;

const localeFiles = import.meta.glob<Texts>(
  ['/assets/translations/*.json', '!/assets/translations/en.json'],
  { import: 'default' },
);

/**
 * The text of a key in the current language; what that lacks is English.
 * Values fill the text's {{names}}; `count` also chooses between its _one and _other form.
 */
export function t(key: TextKey, values: Readonly<Record<string, string | number>> = {}): string {
  const text = find(current, key, values.count) ?? find(english, key, values.count) ?? key;
  return text.replace(/{{(\w+)}}/g, (_, name: string) => {
    const value = values[name] ?? '';
    return typeof value === 'string' && runsToTheLeft(text + value) ? setApart(value) : String(value);
  });
}

function find({ texts, plural }: Language, key: string, count?: string | number): string | undefined {
  const read = (path: string) => {
    const found = path
      .split('.')
      .reduce<string | Texts | undefined>((part, name) => (part as Texts | undefined)?.[name], texts);
    return typeof found === 'string' ? found : undefined;
  };
  return (typeof count === 'number' ? read(`${key}_${plural.select(count)}`) : undefined) ?? read(key);
}

let wanted = current.locale;

/**
 * Puts the app into another language. Resolves once its texts are there: what is drawn from then on has them.
 * Throws when they can't be loaded, and the app goes on in the former one.
 */
export async function setLocale(locale: string): Promise<void> {
  wanted = locale;
  const load = localeFiles[`/assets/translations/${locale}.json`];
  const [texts] = await Promise.all([load?.() ?? {}, loadDates(locale)]);
  // The last wish counts, however fast each file comes.
  if (wanted !== locale) return;
  current = languageOf(locale, texts);
  // A screen reader reads the texts aloud in the language that this names: it knows Hindi as "hi", not as "hin".
  if (typeof document !== 'undefined') {
    document.documentElement.lang = load ? (Intl.getCanonicalLocales(locale)[0] ?? locale) : 'en';
  }
}

export const currentLocale = (): string => current.locale;

/** The locale by which the person writes days and numbers: "en-GB" on a British device, in an English app. */
export const currentWriting = (): string => writingLocale(current.locale);

/** Writes dates in the current language. */
export const dateFormat = (options: Intl.DateTimeFormatOptions): Intl.DateTimeFormat =>
  dateFormatIn(currentWriting(), options);
