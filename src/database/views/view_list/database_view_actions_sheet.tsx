/*
 * Shows a sheet with the actions for one view and runs the one that is tapped. Editing is there
 * for each view, while copying and deleting depend on the view having no children. A tap closes
 * the sheet and then starts the action, which goes on by itself.
 */
import { services } from '~/base/services.ts';
import { ActionList, BottomSheetActionButton } from '~/ui_kit/action_sheet/action_list.tsx';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { openSheet } from '~/ui_kit/sheet/open_sheet.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { showsTable } from '~/workspace/pages/page_kinds.ts';
import { deletePage, duplicatePage } from '~/workspace/views/change_page.ts';
import { useChildIds } from '~/workspace/views/use_view.ts';
import { type View, viewCacheKey } from '~/workspace/views/view_cache.ts';
import { viewName } from '~/workspace/views/view_icon.tsx';
import { openEditDatabaseView } from '../view_settings/edit_database_view_screen.tsx';

/** What can be done with one view of a table. With others below it, it stays: they would go along. */
function DatabaseViewActionsSheet({ view, close }: { view: View; close: () => void }) {
  // Child ids that aren't known count as none, so both actions are then offered.
  const hasChildren = (useChildIds(view.id) ?? []).length > 0;
  // Close comes first, so that a sheet or message of the action follows the closing. A promise
  // from the action is dropped here.
  const closeAnd = (act: () => unknown) => () => {
    close();
    act();
  };
  return (
    <ActionList>
      <BottomSheetActionButton
        icon="16x/edit"
        label={t('grid.settings.editView')}
        onTap={closeAnd(() => openEditDatabaseView(view))}
      />
      {!hasChildren && (
        <BottomSheetActionButton
          icon="16x/copy"
          label={t('button.duplicate')}
          onTap={closeAnd(() => duplicate(view))}
        />
      )}
      {!hasChildren && (
        <BottomSheetActionButton
          icon="16x/delete"
          label={t('button.delete')}
          isDangerous
          onTap={closeAnd(() => deletePage(view.id))}
        />
      )}
    </ActionList>
  );
}

/**
 * A view whose parent shows a table is copied without a message. One with another parent, or with
 * a parent that the cache doesn't have, gets the message once the copy succeeds.
 */
async function duplicate({ id, parentViewId }: View): Promise<void> {
  const parent = services.get(viewCacheKey).view(parentViewId);
  const duplicated = await duplicatePage(id);
  // Of the table's own view a whole table is made, and the list of views shows nothing of it.
  if (!(parent && showsTable(parent)) && duplicated.kind === 'success')
    showMessage(t('grid.isCopied'), { lines: 3 });
}

export const openDatabaseViewActions = (view: View): Promise<void> =>
  openSheet((close) => <DatabaseViewActionsSheet view={view} close={close} />, {
    title: viewName(view),
    withDragHandle: true,
    backgroundColor: 'var(--raised)',
  });
