import type { Handlers } from '../engine/handlers.ts';
import { copies } from './copies.ts';
import { favorites } from './favorites.ts';
import { pages } from './pages.ts';
import { recents } from './recents.ts';
import { trash } from './trash.ts';
import { workspaces } from './workspace.ts';

/** The tree of pages, and the lists of pages beside it. */
export const folder: Handlers = {
  ...workspaces,
  ...pages,
  ...copies,
  ...trash,
  ...favorites,
  ...recents,
};
