import { useEffect, useState } from 'react';
import { equals } from '~/base/equals.ts';
import { services } from '~/base/services.ts';
import { send } from '~/bridge/dispatch.ts';
import { type View, type ViewCache, viewCacheKey } from './view_cache.ts';

/** Every page of the workspace, the newest first. Undefined until they are read; empty when they can't be. */
export function useAllViews(): readonly View[] | undefined {
  const [views, setViews] = useState<readonly View[]>();
  useEffect(() => {
    const cache = services.get(viewCacheKey);
    let stop = () => {};
    let isOver = false;
    void readWorkspaceId(cache).then((workspaceId) => {
      if (isOver) return;
      const follow = () => {
        const latest = viewsBelow(cache, workspaceId);
        setViews((known) => (equals(known, latest) ? known : latest));
      };
      follow();
      stop = cache.subscribe(follow);
    });
    return () => {
      isOver = true;
      stop();
    };
  }, []);
  return views;
}

async function readWorkspaceId(cache: ViewCache): Promise<string> {
  const setting = await send('GetCurrentWorkspaceSetting');
  if (setting.kind === 'failure') return '';
  const { workspaceId } = setting.value;
  await cache.loadWorkspace(workspaceId);
  return workspaceId;
}

function viewsBelow({ view, childIds }: ViewCache, workspaceId: string): readonly View[] {
  const below = (id: string): View[] =>
    (childIds(id) ?? []).flatMap((childId) => {
      const child = view(childId);
      return child ? [child, ...below(childId)] : [];
    });
  return below(workspaceId).sort((a, b) => Number(b.createTime - a.createTime));
}
