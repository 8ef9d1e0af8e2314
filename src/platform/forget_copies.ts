import { forgetKeptCovers } from './kept_covers.ts';
import { keptLinkCards } from './link_cards.ts';
import { forgetKeptPictures } from './pictures/kept_pictures.ts';

/** Removes what tells the next person how somebody's pages look, and which sites they name. People's own pictures stay. */
export async function forgetCopies(): Promise<void> {
  forgetKeptCovers();
  await Promise.all([keptLinkCards.clear(), forgetKeptPictures()]);
}
