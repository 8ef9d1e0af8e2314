import { completeLocale } from '~/base/writing/writing_locale.ts';

export interface EmojiName {
  readonly hexcode: string;
  readonly label: string;
  readonly tags?: readonly string[];
}

/** By language; Chinese has them for each script. The build names their files so that each is kept with its language. */
const files: Readonly<Record<string, () => Promise<{ readonly default: readonly EmojiName[] }>>> = {
  de: () => import('emojibase-data/de/compact.json'),
  es: () => import('emojibase-data/es/compact.json'),
  fr: () => import('emojibase-data/fr/compact.json'),
  hi: () => import('emojibase-data/hi/compact.json'),
  hu: () => import('emojibase-data/hu/compact.json'),
  it: () => import('emojibase-data/it/compact.json'),
  ja: () => import('emojibase-data/ja/compact.json'),
  ko: () => import('emojibase-data/ko/compact.json'),
  pl: () => import('emojibase-data/pl/compact.json'),
  pt: () => import('emojibase-data/pt/compact.json'),
  ru: () => import('emojibase-data/ru/compact.json'),
  sv: () => import('emojibase-data/sv/compact.json'),
  th: () => import('emojibase-data/th/compact.json'),
  uk: () => import('emojibase-data/uk/compact.json'),
  'zh-Hans': () => import('emojibase-data/zh/compact.json'),
  'zh-Hant': () => import('emojibase-data/zh-hant/compact.json'),
};

/** What emojis are called in another language than English; nothing where nobody has named them yet. */
export async function loadEmojiNames(locale: string): Promise<readonly EmojiName[]> {
  const { language, script } = completeLocale(locale);
  const load = files[language] ?? files[`${language}-${script}`];
  return (await load?.())?.default ?? [];
}
