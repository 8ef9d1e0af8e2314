/** What each language calls itself, by its code or, where a language has several forms, by its locale. */
const names: Readonly<Record<string, string>> = {
  am: 'አማርኛ',
  ar: 'العربية',
  ca: 'Català',
  de: 'Deutsch',
  en: 'English',
  es: 'Español',
  eu: 'Euskara',
  fa: 'فارسی',
  'fr-CA': 'Français (CA)',
  'fr-FR': 'Français (FR)',
  hin: 'हिन्दी',
  hu: 'Magyar',
  id: 'Bahasa Indonesia',
  it: 'Italiano',
  ja: '日本語',
  ko: '한국어',
  pl: 'Polski',
  pt: 'Português',
  ru: 'Русский',
  sv: 'Svenska',
  th: 'ไทย',
  tr: 'Türkçe',
  uk: 'Українська',
  ur: 'اردو',
  vi: 'Tiếng Việt',
  'zh-CN': '简体中文',
  'zh-TW': '繁體中文',
};

/** The name under which people find their language in a list; its code when there is none. */
export function languageFromLocale(locale: string): string {
  const language = locale.split('-', 1)[0] ?? '';
  return names[locale] ?? names[language] ?? language;
}
