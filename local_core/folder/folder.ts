import type { Handlers } from '../engine/handlers.ts';
import { favorites } from './favorites.ts';
import { recents } from './recents.ts';
import { shownPages } from './shown_pages.ts';
import { workspaces } from './workspace.ts';

/** The tree of pages, and the lists of pages beside it. What makes and changes pages is in `furtherFeatures`. */
export const folder: Handlers = {
  ...workspaces,
  ...shownPages,
  ...favorites,
  ...recents,
};
