import { useCallback, useSyncExternalStore } from 'react';
import { useLoading } from '~/base/react.ts';
import { services } from '~/base/services.ts';
import type { CoreResult } from '~/bridge/dispatch.ts';
import type { NuvexError } from '~proto/envelope_pb.ts';
import { showsTable } from '../pages/page_kinds.ts';
import { useView } from './use_view.ts';
import { type View, viewCacheKey } from './view_cache.ts';

export type OpenView =
  | { readonly type: 'loading' }
  /** A document opens also in the trash, and says so itself. */
  | { readonly type: 'open'; readonly view: View; readonly isInTrash: boolean }
  | { readonly type: 'inTrash'; readonly view: View }
  | { readonly type: 'failed'; readonly failure: NuvexError };

/** The page that is open, and what has become of it: it may have gone to the trash since it was linked. */
export function useOpenView(viewId: string): [OpenView, loadAgain: () => void] {
  const cache = services.get(viewCacheKey);
  const view = useView(viewId);
  const inTrash = useSyncExternalStore(cache.subscribe, () => cache.viewInTrash(viewId));
  const [loaded, loadAgain] = useLoading(useCallback(() => cache.load(viewId), [cache, viewId]));
  return [stateOf(view, inTrash, loaded), loadAgain];
}

function stateOf(
  view: View | undefined,
  inTrash: View | undefined,
  loaded: CoreResult<View> | undefined,
): OpenView {
  if (view) return { type: 'open', view, isInTrash: false };
  if (inTrash && !showsTable(inTrash)) return { type: 'open', view: inTrash, isInTrash: true };
  if (inTrash) return { type: 'inTrash', view: inTrash };
  return loaded?.kind === 'failure' ? { type: 'failed', failure: loaded.failure } : { type: 'loading' };
}
