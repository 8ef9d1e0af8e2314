import { useCallback, useSyncExternalStore } from 'react';
import { useLoading } from '~/base/react.ts';
import { services } from '~/base/services.ts';
import { ErrorCode, type NuvexError } from '~proto/envelope_pb.ts';
import type { TrashPB } from '~proto/folder_pb.ts';
import { trashKey } from '../lists/trash.ts';
import { showsTable } from '../pages/page_kinds.ts';
import { useView } from './use_view.ts';
import { type View, viewCacheKey } from './view_cache.ts';

export type OpenView =
  | { readonly type: 'loading' }
  /** A document that goes to the trash while it is open stays open, and says so itself. */
  | { readonly type: 'open'; readonly view: View; readonly isInTrash: boolean }
  | { readonly type: 'inTrash'; readonly trash: Pick<TrashPB, 'name'> }
  | { readonly type: 'failed'; readonly failure: NuvexError };

/** The page that is open, and what has become of it: it may have gone to the trash since it was linked. */
export function useOpenView(viewId: string): [OpenView, loadAgain: () => void] {
  const cache = services.get(viewCacheKey);
  const view = useView(viewId);
  const inTrash = useSyncExternalStore(cache.subscribe, () => cache.viewInTrash(viewId));
  const [found, loadAgain] = useLoading(useCallback(() => findView(viewId), [viewId]));
  return [stateOf(view, inTrash, found), loadAgain];
}

function stateOf(view: View | undefined, inTrash: View | undefined, found: Found | undefined): OpenView {
  if (view) return { type: 'open', view, isInTrash: false };
  if (inTrash && !showsTable(inTrash)) return { type: 'open', view: inTrash, isInTrash: true };
  if (inTrash) return { type: 'inTrash', trash: inTrash };
  if (found?.trash) return { type: 'inTrash', trash: found.trash };
  return found?.failure ? { type: 'failed', failure: found.failure } : { type: 'loading' };
}

/** Why the page isn't among the others. */
interface Found {
  readonly failure?: NuvexError;
  readonly trash?: TrashPB | undefined;
}

async function findView(viewId: string): Promise<Found> {
  const answer = await services.get(viewCacheKey).load(viewId);
  if (answer.kind === 'success') return {};
  const { failure } = answer;
  if (failure.code !== ErrorCode.RecordNotFound) return { failure };
  const trash = services.get(trashKey);
  await trash.load();
  return { failure, trash: trash.state.find(({ id }) => id === viewId) };
}
