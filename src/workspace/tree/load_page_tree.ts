import { services } from '~/base/services.ts';
import type { CoreResult } from '~/bridge/dispatch.ts';
import { viewCacheKey } from '../views/view_cache.ts';
import { expandedViewsKey } from './expanded_views.ts';

/** Makes known which pages the workspace has, and which of them stand open. */
export async function loadPageTree(workspaceId: string): Promise<CoreResult<void>> {
  const [pages] = await Promise.all([
    services.get(viewCacheKey).loadWorkspace(workspaceId),
    services.get(expandedViewsKey).load(),
  ]);
  return pages;
}
