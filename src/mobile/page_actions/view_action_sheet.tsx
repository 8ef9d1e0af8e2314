import { useState } from 'react';
import { services } from '~/base/services.ts';
import { shareMarkdown } from '~/document/export/share_markdown.ts';
import { ActionList, BottomSheetActionButton } from '~/ui_kit/action_sheet/action_list.tsx';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { openSheet } from '~/ui_kit/sheet/open_sheet.tsx';
import { useShownAboveSheet } from '~/ui_kit/sheet/show_above_sheet.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { isMovable, topLevelOf } from '~/workspace/tree/view_drop.ts';
import { deletePage, duplicatePage, toggleFavorite } from '~/workspace/views/change_page.ts';
import { readAllViews } from '~/workspace/views/use_all_views.ts';
import { useView } from '~/workspace/views/use_view.ts';
import { type View, viewCacheKey } from '~/workspace/views/view_cache.ts';
import { viewName } from '~/workspace/views/view_icon.tsx';
import { ViewLayoutPB } from '~proto/folder_pb.ts';
import { RenameView } from './rename_view.tsx';
import { showChosenRow } from './show_chosen_row.ts';

interface Place {
  /** Called when the page is on its way to the trash. */
  readonly onDeleted?: () => void;
  /** Whether people see it in a list that has another order than the page tree, such as the favourites. */
  readonly isListed?: boolean;
}

interface ViewActionSheetProps extends Place {
  view: View;
  /** `next` opens a further sheet about the same page. */
  close: (next?: () => Promise<void>) => void;
}

/** What can be done with a page: a new name, the favourites, a copy, a file, the trash. */
function ViewActionSheet({ view: opened, close, onDeleted, isListed = false }: ViewActionSheetProps) {
  const view = useView(opened.id) ?? opened;
  const [isRenaming, setIsRenaming] = useState(false);
  useShownAboveSheet(showChosenRow);
  if (isRenaming) return <RenameView view={view} close={close} />;
  const closeAnd = (act: () => void) => () => {
    close();
    act();
  };
  return (
    <ActionList>
      <BottomSheetActionButton
        icon="16x/m_rename"
        label={t('button.rename')}
        onTap={() => setIsRenaming(true)}
      />
      <BottomSheetActionButton
        icon={view.isFavorite ? '32x/m_favorite_selected' : '32x/m_favorite_unselected'}
        iconColor={view.isFavorite ? 'var(--star)' : undefined}
        iconOutline={view.isFavorite ? 'var(--star-line)' : undefined}
        label={t(view.isFavorite ? 'button.removeFromFavorites' : 'button.addToFavorites')}
        onTap={closeAnd(() => void toggleFavorite(view.id))}
      />
      <BottomSheetActionButton
        icon="16x/m_duplicate"
        label={t('button.duplicate')}
        onTap={closeAnd(async () => {
          const duplicated = await duplicatePage(view.id);
          // The copy stands in the tree, which the open page covers.
          if (duplicated.kind === 'success') showMessage(t('board.cardDuplicated'));
        })}
      />
      {view.layout === ViewLayoutPB.Document && (
        <BottomSheetActionButton
          icon="16x/m_export"
          label={t('button.exportAsMarkdown')}
          onTap={closeAnd(() => void shareMarkdown(view))}
        />
      )}
      {!isListed && isMovable(view, services.get(viewCacheKey)) && (
        <BottomSheetActionButton
          icon="16x/drag_element"
          label={t('button.move')}
          onTap={() => close(async () => (await import('./move_page_sheet.tsx')).openMovePage(view))}
        />
      )}
      <BottomSheetActionButton
        icon="16x/m_delete"
        label={t('button.delete')}
        isDangerous
        onTap={closeAnd(() => {
          void deletePage(view.id);
          onDeleted?.();
        })}
      />
    </ActionList>
  );
}

/** Opens the actions of a page. Resolves when all sheets about it are closed. */
export async function openViewActions(view: View, place: Place = {}): Promise<void> {
  const cache = services.get(viewCacheKey);
  // After a reload nobody has read yet where the page can go.
  if (!cache.childIds(topLevelOf(view, cache.view))) await readAllViews();
  const next = await openSheet<() => Promise<void>>(
    (close) => <ViewActionSheet {...place} view={view} close={close} />,
    { title: viewName(view), withDragHandle: true, backgroundColor: 'var(--raised)' },
  );
  await next?.();
}
