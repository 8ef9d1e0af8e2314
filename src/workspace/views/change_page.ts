/*
 * Sends the commands that change one page to the core and hands back its result, so that callers
 * can react to a refusal. Each goes through `runCommand`. Nothing here writes to the view cache;
 * it is only read, for the names that messages and the held rename need.
 */
import { services } from '~/base/services.ts';
import { type CoreResult, send } from '~/bridge/dispatch.ts';
import { holdWhile } from '~/bridge/unsaved/unsaved_text.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { ViewIconTypePB, type ViewPB } from '~proto/folder_pb.ts';
import { sayIsTrashed } from '../lists/trash.ts';
import type { ViewDrop } from '../tree/view_drop.ts';
import { viewCacheKey } from './view_cache.ts';
import { viewNameInSentence } from './view_icon.tsx';

// What can be done with a page. It shows when the core has done it; if the core refuses, the person is
// told why and nothing has changed.

export const renamePage = (viewId: string, name: string): Promise<CoreResult<ViewPB>> =>
  runCommand(
    holdWhile(
      send('UpdateView', { viewId, name }),
      { kind: 'pageName', viewId },
      services.get(viewCacheKey).view(viewId)?.name ?? '',
      name,
    ),
  );

/** An empty text takes the icon away. */
export const setPageIcon = (viewId: string, emoji: string): Promise<CoreResult<void>> =>
  runCommand(send('UpdateViewIcon', { viewId, icon: { ty: ViewIconTypePB.Emoji, value: emoji } }));

/** Puts the page into the trash. */
export async function deletePage(viewId: string): Promise<CoreResult<void>> {
  // Read before the request: once the page is deleted the cache may no longer have it, and the
  // message would then show the default name.
  const name = nameInSentence(viewId);
  const deleted = await runCommand(send('DeleteView', { items: [viewId] }));
  // The message appears only after success, so it never speaks of a page that is still in its
  // place.
  if (deleted.kind === 'success') sayIsTrashed(viewId, name);
  return deleted;
}

export const duplicatePage = (id: string): Promise<CoreResult<void>> =>
  runCommand(send('DuplicateView', { id }));

export async function toggleFavorite(viewId: string): Promise<CoreResult<void>> {
  // Also read before the request, since the mark may have changed in the cache by the time the
  // answer is there. The message tells the opposite of this value: a page that was marked is now
  // reported as removed. A page that the cache doesn't know counts as unmarked.
  const wasFavorite = services.get(viewCacheKey).view(viewId)?.isFavorite;
  const toggled = await runCommand(send('ToggleFavorite', { items: [viewId] }));
  if (toggled.kind === 'success') {
    showMessage(t(wasFavorite ? 'favorite.isRemoved' : 'favorite.isAdded', { name: nameInSentence(viewId) }));
  }
  return toggled;
}

/**
 * Falls back to the default name for a new page when the cache has no record of this one.
 */
function nameInSentence(viewId: string): string {
  const view = services.get(viewCacheKey).view(viewId);
  return view ? viewNameInSentence(view) : t('menuAppHeader.defaultNewPageName');
}

/**
 * Takes what `findDrop` returns as it is. An undefined `prevId` puts the page first: a drop after
 * an open page `plans` gives `plans` as the parent and nothing to stand behind.
 */
export const movePage = (viewId: string, { newParentId, prevId }: ViewDrop): Promise<CoreResult<void>> =>
  runCommand(send('MoveNestedView', { viewId, newParentId, prevViewId: prevId }));
