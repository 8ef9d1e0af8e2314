/*
 * Turns the cached tree of pages into one flat list sorted by age, either once or as a hook that
 * reads again whenever the cache reports a change.
 */
import { useEffect, useState } from 'react';
import { equals } from '~/base/equals.ts';
import { services } from '~/base/services.ts';
import { send } from '~/bridge/dispatch.ts';
import { type View, type ViewCache, viewCacheKey } from './view_cache.ts';

/** Every page of the workspace, the newest first; none when they can't be read. */
export async function readAllViews(): Promise<readonly View[]> {
  const cache = services.get(viewCacheKey);
  const setting = await send('GetCurrentWorkspaceSetting');
  if (setting.kind === 'failure') return [];
  const { workspaceId } = setting.value;
  // The walk below reads only from the cache, so the workspace has to be loaded first.
  await cache.loadWorkspace(workspaceId);
  // Sorting in place is fine here, as `viewsBelow` builds a new array and no list of the cache is
  // touched.
  return viewsBelow(cache, workspaceId).sort((a, b) => Number(b.createTime - a.createTime));
}

/**
 * Puts each page before those inside it. A child without a record is left out together with all
 * that lies below it.
 */
function viewsBelow(cache: ViewCache, id: string): View[] {
  return (cache.childIds(id) ?? []).flatMap((childId) => {
    const child = cache.view(childId);
    return child ? [child, ...viewsBelow(cache, childId)] : [];
  });
}

/** The same while it changes. Undefined until it is read. */
export function useAllViews(): readonly View[] | undefined {
  const [views, setViews] = useState<readonly View[]>();
  useEffect(() => {
    let isOver = false;
    const follow = async () => {
      const latest = await readAllViews();
      // Keeps the known array when nothing differs, so that a report without effect on the pages
      // doesn't draw the element again. An answer that arrives after the element is gone is
      // dropped.
      if (!isOver) setViews((known) => (equals(known, latest) ? known : latest));
    };
    void follow();
    const stop = services.get(viewCacheKey).subscribe(() => void follow());
    return () => {
      isOver = true;
      stop();
    };
  }, []);
  return views;
}
