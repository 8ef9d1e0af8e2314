import { t } from '~/ui_kit/translations/index.ts';
import type { Finder } from './menu_search.ts';

/** All that can be added, by the beginnings of the words that name it. */
export const findBlocks: Finder = async (query, found) => {
  const { offeredTiles } = await import('../../toolbar/block_tiles.ts');
  const wanted = query.toLowerCase();
  const fits = (name: string) => ` ${name.toLowerCase()}`.includes(` ${wanted}`);
  const results = offeredTiles()
    .map((tile) => ({ label: t(tile.label), tile }))
    .filter(({ label, tile: { keywords = [] } }) => [label, ...keywords].some(fits));
  found(results.length > 0 ? [{ title: t('button.add'), results }] : []);
};
