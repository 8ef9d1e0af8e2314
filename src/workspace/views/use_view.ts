import { useSyncExternalStore } from 'react';
import { services } from '~/base/services.ts';
import { type View, viewCacheKey } from './view_cache.ts';

/** A page's record. The element is drawn again only when that page's name, icon or mark changes. */
export function useView(viewId: string): View | undefined {
  const cache = services.get(viewCacheKey);
  return useSyncExternalStore(cache.subscribe, () => cache.view(viewId));
}

/** The pages inside a page, in order. The element is drawn again only when one comes, goes or moves. */
export function useChildIds(viewId: string): readonly string[] | undefined {
  const cache = services.get(viewCacheKey);
  return useSyncExternalStore(cache.subscribe, () => cache.childIds(viewId));
}
