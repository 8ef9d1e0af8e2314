import type { Handlers } from '../engine/handlers.ts';
import { favorites } from './favorites.ts';
import { pages } from './pages.ts';
import { recents } from './recents.ts';
import { workspaces } from './workspace.ts';

/** The tree of pages, and the lists of pages beside it. What copies and deletes them comes later. */
export const folder: Handlers = {
  ...workspaces,
  ...pages,
  ...favorites,
  ...recents,
};
