/*
 * Loads the emojis after mounting and shows a wait, an error or the picker, by what has come.
 * Typed text goes into `wanted`; a deferred copy of it drives the search, whose categories are
 * drawn one by one in the chosen skin tone. A tap on an emoji and the random button both report
 * through `onSelected`.
 */
import { memo, useDeferredValue, useEffect, useMemo, useState } from 'react';
import { ErrorView } from '../elements/error_view.tsx';
import { StyledText } from '../elements/styled_text.tsx';
import { Told } from '../elements/told.tsx';
import { Waiting } from '../elements/waiting.tsx';
import { MobileSearchField } from '../pickers/mobile_search_field.tsx';
import { t } from '../translations/index.ts';
import css from './emoji.module.css';
import {
  type EmojiCategory,
  type EmojiData,
  type EmojiSkinTone,
  emojiForId,
  loadEmojis,
  searchEmojis,
} from './emoji_data.ts';
import { RandomEmojiButton } from './random_emoji_button.tsx';
import { lastChosenSkinTone, SkinToneSelector } from './skin_tone_selector.tsx';

interface EmojiPickerViewProps {
  onSelected: (id: string, emoji: string) => void;
  emojisPerLine: number;
}

interface PickerProps extends EmojiPickerViewProps {
  /** Puts the caret into the search, for people with a real keyboard. */
  autoFocus?: boolean;
}

/** All emojis in their categories, with a search, a skin tone and a choice by chance. Fills its place. */
export function EmojiPickerView({ onSelected, emojisPerLine, autoFocus = false }: PickerProps) {
  // Undefined while loading, 'missing' after a failure, otherwise the emojis themselves.
  const [data, setData] = useState<EmojiData | 'missing'>();
  const [wanted, setWanted] = useState('');
  // The function itself is handed over, so React calls it once at mounting and the picker begins
  // with the tone that was chosen last.
  const [skinTone, setSkinTone] = useState(lastChosenSkinTone);
  // May lag behind `wanted`, so the search field keeps up with the typing while a long list is
  // still being drawn.
  const text = useDeferredValue(wanted);
  // Kept between draws, so that a new tone or a keystroke not yet searched for hands the same
  // category objects to the memoized Category. Before the emojis are there the result is empty.
  const found = useMemo(() => (typeof data === 'object' ? searchEmojis(data, text) : []), [data, text]);

  useEffect(() => {
    loadEmojis().then(setData, () => setData('missing'));
  }, []);

  // These early returns stay below the hooks, which must run in the same order at every draw.
  if (data === 'missing')
    return <ErrorView message={t('emoji.notLoaded')} howToFix={t('emoji.notLoadedHint')} />;
  if (!data) return <Waiting />;
  return (
    <div className={css.picker}>
      <div className={css.bar}>
        <MobileSearchField hintText={t('emoji.search')} autoFocus={autoFocus} onChanged={setWanted} />
        <RandomEmojiButton data={data} onSelected={onSelected} />
        <SkinToneSelector skinTone={skinTone} onSkinToneChanged={setSkinTone} />
      </div>
      <div className={css.list}>
        {found.map((category) => (
          <Category
            key={category.id}
            data={data}
            category={category}
            skinTone={skinTone}
            emojisPerLine={emojisPerLine}
            onSelected={onSelected}
          />
        ))}
        {found.length === 0 && (
          <StyledText as="p" className={css.none} textAlign="center" maxLines={4} color="var(--text-2)">
            {t('emoji.notFound')}
          </StyledText>
        )}
      </div>
      <Told>{text.trim() && resultOf(found)}</Told>
    </div>
  );
}

/** What a search has found, in words. */
function resultOf(found: readonly EmojiCategory[]): string {
  // Adds up emojis, not categories: two categories with 3 and 4 of them give 7.
  const count = found.reduce((sum, { emojiIds }) => sum + emojiIds.length, 0);
  return count > 0 ? t('emoji.found', { count }) : t('emoji.notFound');
}

interface CategoryProps extends EmojiPickerViewProps {
  data: EmojiData;
  category: EmojiCategory;
  skinTone: EmojiSkinTone;
}

/** One category. The browser lays it out only once it comes near the screen. */
const Category = memo(({ data, category, skinTone, emojisPerLine, onSelected }: CategoryProps) => {
  // A last line that is only partly filled counts in full: 20 emojis at 8 per line make 3 lines,
  // and 3 * 42 + 36 reserves 162 pixels. This is a guess for the scrollbar until the browser has
  // laid the category out; with `auto` it then remembers the real size.
  const lines = Math.ceil(category.emojiIds.length / emojisPerLine);
  return (
    <section
      className={css.category}
      aria-label={category.name}
      style={{ containIntrinsicBlockSize: `auto ${lines * 42 + 36}px` }}
    >
      <StyledText as="h3" fontSize={13} fontWeight={500} color="var(--text-2)" className={css.name}>
        {category.name}
      </StyledText>
      <div className={css.grid} style={{ gridTemplateColumns: `repeat(${emojisPerLine}, minmax(0, 1fr))` }}>
        {category.emojiIds.map((id) => {
          // The same text is drawn and reported, so what was tapped is what is chosen.
          const emoji = emojiForId(data, id, skinTone);
          return (
            <button
              key={id}
              type="button"
              className={css.emoji}
              aria-label={data.emojis.get(id)!.name}
              onClick={() => onSelected(id, emoji)}
            >
              {emoji}
            </button>
          );
        })}
      </div>
    </section>
  );
});
