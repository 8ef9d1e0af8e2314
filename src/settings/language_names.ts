import type { SupportedLocale } from '~/ui_kit/translations/index.ts';

/** What each language calls itself, and its form where there are several. */
const names: Readonly<Record<SupportedLocale, string>> = {
  'am-ET': 'አማርኛ',
  'ar-SA': 'العربية',
  'ca-ES': 'Català',
  'de-DE': 'Deutsch',
  en: 'English',
  'es-VE': 'Español',
  'eu-ES': 'Euskara',
  fa: 'فارسی',
  'fr-CA': 'Français (CA)',
  'fr-FR': 'Français (FR)',
  hin: 'हिन्दी',
  'hu-HU': 'Magyar',
  'id-ID': 'Bahasa Indonesia',
  'it-IT': 'Italiano',
  'ja-JP': '日本語',
  'ko-KR': '한국어',
  'pl-PL': 'Polski',
  'pt-BR': 'Português',
  'ru-RU': 'Русский',
  'sv-SE': 'Svenska',
  'th-TH': 'ไทย',
  'tr-TR': 'Türkçe',
  'uk-UA': 'Українська',
  ur: 'اردو',
  'vi-VN': 'Tiếng Việt',
  'zh-CN': '简体中文',
  'zh-TW': '繁體中文',
};

/** The name under which people find their language in a list; its code when there is none. */
export const languageFromLocale = (locale: string): string =>
  names[locale as SupportedLocale] ?? locale.replace(/-.*/, '');
