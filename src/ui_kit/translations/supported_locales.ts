/** The languages that people can choose, by their locale; texts that one lacks are shown in English. */
export const supportedLocales = [
  ...['am-ET', 'ar-SA', 'ca-ES', 'de-DE', 'en', 'es-VE', 'eu-ES', 'fr-FR', 'fr-CA', 'hu-HU', 'id-ID'],
  ...['it-IT', 'ja-JP', 'ko-KR', 'pl-PL', 'pt-BR', 'ru-RU', 'sv-SE', 'th-TH', 'tr-TR', 'uk-UA', 'ur'],
  ...['vi-VN', 'zh-CN', 'zh-TW', 'fa', 'hin'],
] as const;

export type SupportedLocale = (typeof supportedLocales)[number];

const rightToLeft: readonly SupportedLocale[] = ['ar-SA', 'fa', 'ur'];

export const isRightToLeft = (locale: SupportedLocale): boolean => rightToLeft.includes(locale);
