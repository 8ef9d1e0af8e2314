import { keptLinkCards } from './link_cards.ts';
import { forgetKeptPictures } from './pictures/kept_pictures.ts';

/** Removes what tells the next person which sites somebody's pages name. People's own pictures stay. */
export async function forgetCopies(): Promise<void> {
  await Promise.all([keptLinkCards.clear(), forgetKeptPictures()]);
}
