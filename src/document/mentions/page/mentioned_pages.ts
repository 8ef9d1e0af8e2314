import { services } from '~/base/services.ts';
import type { Document } from '~/editor/core/document.ts';
import { viewCacheKey } from '~/workspace/views/view_cache.ts';
import { viewName } from '~/workspace/views/view_icon.tsx';
import { mentionsIn } from '../mentions_in.ts';

/** The name as it is copied; empty for a page that is gone, or that nobody has read yet. */
export function nameOfMentionedPage(pageId: string): string {
  const cache = services.get(viewCacheKey);
  if (cache.isGone(pageId)) return '';
  const view = cache.view(pageId) ?? cache.viewInTrash(pageId);
  return view ? viewName(view) : '';
}

/** Reads the names of all pages that a document mentions, for one that no screen shows. */
export async function loadMentionedPages({ root }: Document): Promise<void> {
  const pageIds = mentionsIn(root).flatMap(({ mention }) =>
    mention.type === 'page' ? [mention.pageId] : [],
  );
  const cache = services.get(viewCacheKey);
  await Promise.all([...new Set(pageIds)].map(cache.load, cache));
}
