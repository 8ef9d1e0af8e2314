import { services } from '~/base/services.ts';
import { type View, viewCacheKey } from './view_cache.ts';
import { type NamedView, viewName } from './view_icon.tsx';

type ListedView = NamedView & Pick<View, 'id' | 'parentViewId'>;

/**
 * Tells the pages of a list apart that have the same name, as after one with pages inside was duplicated: for each of them,
 * by its id, the pages in which it lies, from the outermost one on. Those that lie in none have no entry.
 */
export function placesOfNamesakes(views: readonly ListedView[]): ReadonlyMap<string, string> {
  const [names, shared] = [new Set<string>(), new Set<string>()];
  for (const name of views.map(viewName)) (names.has(name) ? shared : names).add(name);
  const namesakes = views.filter((view) => shared.has(viewName(view)));
  return new Map(namesakes.map((view) => [view.id, placeOf(view)] as const).filter(([, place]) => place));
}

function placeOf({ parentViewId }: ListedView): string {
  const { view } = services.get(viewCacheKey);
  const names: string[] = [];
  for (let above = view(parentViewId); above; above = view(above.parentViewId))
    names.unshift(viewName(above));
  return names.join(' / ');
}
