import type { Context } from '../engine/context.ts';
import { announceUnmarked } from './favorites.ts';
import { announceRecents } from './recents.ts';
import type { View } from './views.ts';

/** Tells the lists beside the tree which views have left them. `views` are as they were. */
export function announceLeaving(context: Context, views: readonly View[]): void {
  announceUnmarked(
    context,
    views.filter(({ favorite }) => favorite !== null),
  );
  if (views.some(({ recent }) => recent !== null)) announceRecents(context);
}
