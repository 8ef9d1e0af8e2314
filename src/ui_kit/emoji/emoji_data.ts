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

export interface EmojiCategory {
  readonly id: string;
  readonly name: string;
  readonly emojiIds: readonly string[];
}

export interface EmojiData {
  readonly categories: readonly EmojiCategory[];
  readonly emojis: ReadonlyMap<string, Emoji>;
}

interface SourceEmoji {
  readonly hexcode: string;
  readonly label: string;
  readonly unicode: string;
  readonly group?: number;
  readonly order?: number;
  readonly tags?: readonly string[];
  readonly skins?: readonly { readonly unicode: string }[];
}

interface SourceNames {
  readonly groups: readonly { readonly key: string; readonly message: string; readonly order: number }[];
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
  text
    .toLowerCase()
    .split(/[^\p{L}\p{N}]+/u)
    .filter(Boolean);

function arrangeEmojis(source: readonly SourceEmoji[], names: SourceNames): EmojiData {
  const known = source
    .filter(({ group }) => group !== undefined)
    .sort((a, b) => (a.order ?? 0) - (b.order ?? 0));
  const emojis = known.map((emoji): [string, Emoji] => [
    emoji.hexcode,
    {
      name: emoji.label,
      words: wordsIn([emoji.label, ...(emoji.tags ?? [])].join(' ')),
      variants: variantsOf(emoji),
    },
  ]);
  const categories = names.groups
    // Loose skin tones and hair are parts of emojis, none of their own.
    .filter(({ key }) => key !== 'component')
    .map(({ key, message, order }) => ({
      id: key,
      name: message.charAt(0).toUpperCase() + message.slice(1),
      emojiIds: known.filter(({ group }) => group === order).map(({ hexcode }) => hexcode),
    }));
  return { categories, emojis: new Map(emojis) };
}

let loading: Promise<EmojiData> | undefined;

/** All emojis, read when they are first needed. Newer lists have some that many phones can't draw yet. */
export function loadEmojis(): Promise<EmojiData> {
  loading ??= Promise.all([
    import('emojibase-data/en/compact.json'),
    import('emojibase-data/en/messages.json'),
  ]).then(([emojis, names]) => arrangeEmojis(emojis.default, names.default));
  // Without a network a later try may find them.
  loading.catch(() => {
    loading = undefined;
  });
  return loading;
}

/** The emoji's text in a skin tone; one without tones has only its own. */
export function emojiForId({ emojis }: EmojiData, id: string, tone: EmojiSkinTone = 'none'): string {
  const emoji = emojis.get(id);
  if (!emoji) throw new RangeError('Emoji not found');
  return emoji.variants[skinTones.indexOf(tone)] ?? emoji.variants[0]!;
}

/** The emojis that have a word beginning with each of the given ones, in their categories. */
export function searchEmojis({ categories, emojis }: EmojiData, text: string): readonly EmojiCategory[] {
  const wanted = wordsIn(text);
  if (wanted.length === 0) return categories;
  const isFound = (id: string) =>
    wanted.every((start) => emojis.get(id)!.words.some((word) => word.startsWith(start)));
  return categories
    .map((category) => ({ ...category, emojiIds: category.emojiIds.filter(isFound) }))
    .filter(({ emojiIds }) => emojiIds.length > 0);
}

export function randomEmoji({ categories }: EmojiData): string {
  const anyOf = <Thing>(things: readonly Thing[]) => things[Math.floor(Math.random() * things.length)]!;
  return anyOf(anyOf(categories).emojiIds);
}
