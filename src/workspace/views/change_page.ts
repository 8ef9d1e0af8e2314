import { services } from '~/base/services.ts';
import { type CoreResult, send } from '~/bridge/dispatch.ts';
import { holdWhile } from '~/bridge/unsaved/unsaved_text.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { ViewIconTypePB, type ViewPB } from '~proto/folder_pb.ts';
import type { ViewDrop } from '../tree/view_drop.ts';
import { viewCacheKey } from './view_cache.ts';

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
export const deletePage = (viewId: string): Promise<CoreResult<void>> =>
  runCommand(send('DeleteView', { items: [viewId] }));

export const duplicatePage = (id: string): Promise<CoreResult<void>> =>
  runCommand(send('DuplicateView', { id }));

export const toggleFavorite = (viewId: string): Promise<CoreResult<void>> =>
  runCommand(send('ToggleFavorite', { items: [viewId] }));

export const movePage = (viewId: string, { newParentId, prevId }: ViewDrop): Promise<CoreResult<void>> =>
  runCommand(send('MoveNestedView', { viewId, newParentId, prevViewId: prevId }));
