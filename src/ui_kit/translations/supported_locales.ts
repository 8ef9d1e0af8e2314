/** The languages that people can choose, by their locale. */
export const supportedLocales = [
  'am-ET',
  'ar-SA',
  'ca-ES',
  'de-DE',
  'en',
  'es-VE',
  'eu-ES',
  'fr-FR',
  'fr-CA',
  'hu-HU',
  'id-ID',
  'it-IT',
  'ja-JP',
  'ko-KR',
  'pl-PL',
  'pt-BR',
  'ru-RU',
  'sv-SE',
  'th-TH',
  'tr-TR',
  'uk-UA',
  'ur',
  'vi-VN',
  'zh-CN',
  'zh-TW',
  'fa',
  'hin',
] as const;

export type SupportedLocale = (typeof supportedLocales)[number];

/** Arabic letters, which Persian and Urdu have, too, and Hebrew ones. */
export const isRightToLeft = (locale: SupportedLocale): boolean =>
  /^(Arab|Hebr)$/.test(new Intl.Locale(locale).maximize().script ?? '');
