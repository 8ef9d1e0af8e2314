import { findWords, plainLetters } from '~/base/find_words.ts';
import { t } from '~/ui_kit/translations/index.ts';
import type { Finder } from './menu_search.ts';

/** All that can be added, by the beginnings of the words that name it. */
export const findBlocks: Finder = async (query, found) => {
  const { offeredTiles } = await import('../../toolbar/block_tiles.ts');
  const wanted = plainLetters(query);
  const fits = findWords(query, { atBeginnings: true });
  const isMeant = (label: string, keywords: readonly string[]) =>
    plainLetters(label).startsWith(wanted) ||
    keywords.some((word) => word.startsWith(wanted) && !word.includes(' ', wanted.length));
  const items = offeredTiles().map((tile) => {
    const label = t(tile.label);
    const isNamed = [label, ...(tile.keywords ?? [])].some((word) => plainLetters(word) === wanted);
    return { label, isNamed, tile };
  });
  const fitting = items.filter(({ label, tile: { keywords = [] } }) => [label, ...keywords].some(fits));
  // A table comes before the table of contents, also while its name is half typed.
  const [first, others] = [true, false].map((wantsFirst) =>
    fitting.filter(({ label, tile: { keywords = [] } }) => isMeant(label, keywords) === wantsFirst),
  );
  const results = [...first!, ...others!];
  found(results.length > 0 ? [{ title: t('button.add'), results }] : []);
};
