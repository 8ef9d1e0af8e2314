import { plainLetters } from '~/base/find_words.ts';
import { currentLocale, t } from '../translations/index.ts';
import { type EmojiName, loadEmojiNames } from './emoji_names.ts';

/** In this order, which is also that of an emoji's variants. */
export const skinTones = ['none', 'light', 'mediumLight', 'medium', 'mediumDark', 'dark'] as const;
export type EmojiSkinTone = (typeof skinTones)[number];

interface Emoji {
  readonly name: string;
  /** Lower-case words that find it. */
  readonly words: readonly string[];
  /** Its text in each skin tone, or the only one. */
  readonly variants: readonly string[];
}

/** In the order of their numbers in the list of emojis. Loose skin tones and hair are parts of emojis, none of their own. */
const categoryIds = [
  'smileys',
  'people',
  null,
  'nature',
  'food',
  'travel',
  'activities',
  'objects',
  'symbols',
  'flags',
] as const;

export interface EmojiCategory {
  readonly id: string;
  readonly name: string;
  readonly emojiIds: readonly string[];
}

export interface EmojiData {
  readonly categories: readonly EmojiCategory[];
  readonly emojis: ReadonlyMap<string, Emoji>;
}

interface SourceEmoji extends EmojiName {
  readonly unicode: string;
  readonly group?: number;
  readonly order?: number;
  readonly skins?: readonly { readonly unicode: string }[];
}

const firstTone = 0x1f3fb;

/** The variants whose people all have one tone; mixed couples have no place in a choice of one tone. */
function variantsOf({ unicode, skins = [] }: SourceEmoji): readonly string[] {
  const variants = [unicode];
  for (const skin of skins) {
    const tones = new Set([...skin.unicode].map((part) => part.codePointAt(0)! - firstTone));
    const [tone, ...others] = [...tones].filter((number) => number >= 0 && number < 5);
    if (tone !== undefined && others.length === 0) variants[tone + 1] = skin.unicode;
  }
  return variants.length === skinTones.length ? variants : [unicode];
}

const wordsIn = (text: string) =>
  plainLetters(text)
    .split(/[^\p{L}\p{M}\p{N}]+/u)
    .filter(Boolean);

/** English words find an emoji in every language. */
function arrangeEmojis(source: readonly SourceEmoji[], names: readonly EmojiName[]): EmojiData {
  const known = source
    .filter(({ group }) => group !== undefined)
    .sort((a, b) => (a.order ?? 0) - (b.order ?? 0));
  const ownNames = new Map(names.map((name) => [name.hexcode, name]));
  const emojis = known.map((emoji): [string, Emoji] => {
    const own = ownNames.get(emoji.hexcode) ?? emoji;
    const words = [own, emoji].flatMap(({ label, tags = [] }) => [label, ...tags]);
    return [emoji.hexcode, { name: own.label, words: wordsIn(words.join(' ')), variants: variantsOf(emoji) }];
  });
  const categories = categoryIds.flatMap((id, number) =>
    id === null
      ? []
      : {
          id,
          name: t(`emoji.categories.${id}`),
          emojiIds: known.filter(({ group }) => group === number).map(({ hexcode }) => hexcode),
        },
  );
  return { categories, emojis: new Map(emojis) };
}

let loading: Promise<EmojiData> | undefined;
let loadedLocale = '';

/** All emojis, read when they are first needed. Newer lists have some that many phones can't draw yet. */
export function loadEmojis(): Promise<EmojiData> {
  const locale = currentLocale();
  if (!loading || loadedLocale !== locale) {
    loadedLocale = locale;
    loading = readEmojis(locale);
  }
  return loading;
}

async function readEmojis(locale: string): Promise<EmojiData> {
  // Without a network a later try may find what is missing now.
  const tryAgainLater = () => {
    loading = undefined;
  };
  const names = loadEmojiNames(locale).catch(() => {
    tryAgainLater();
    return [];
  });
  try {
    const { default: emojis } = await import('emojibase-data/en/compact.json');
    return arrangeEmojis(emojis, await names);
  } catch (error) {
    tryAgainLater();
    throw error;
  }
}

/** The emoji's text in a skin tone; one without tones has only its own. */
export function emojiForId({ emojis }: EmojiData, id: string, tone: EmojiSkinTone = 'none'): string {
  const emoji = emojis.get(id);
  if (!emoji) throw new RangeError('Emoji not found');
  return emoji.variants[skinTones.indexOf(tone)] ?? emoji.variants[0]!;
}

/** Written without blanks: what begins a word can't be told. */
const isUnspaced = (text: string) => /[\p{sc=Han}\p{sc=Hira}\p{sc=Kana}\p{sc=Thai}]/u.test(text);

/** The emojis that have a word beginning with each of the given ones, in their categories. */
export function searchEmojis({ categories, emojis }: EmojiData, text: string): readonly EmojiCategory[] {
  const wanted = wordsIn(text);
  if (wanted.length === 0) return categories;
  const fits = (word: string, start: string) =>
    isUnspaced(start) ? word.includes(start) : word.startsWith(start);
  const isFound = (id: string) =>
    wanted.every((start) => emojis.get(id)!.words.some((word) => fits(word, start)));
  return categories
    .map((category) => ({ ...category, emojiIds: category.emojiIds.filter(isFound) }))
    .filter(({ emojiIds }) => emojiIds.length > 0);
}

export function randomEmoji({ categories }: EmojiData): string {
  const anyOf = <Thing>(things: readonly Thing[]) => things[Math.floor(Math.random() * things.length)]!;
  return anyOf(anyOf(categories).emojiIds);
}
