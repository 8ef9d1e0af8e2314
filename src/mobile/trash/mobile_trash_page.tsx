/*
 * Shows the trash as a list with a button for acting on all of it at once. `useTrash` gives either
 * pages or something to show in their place, and the button is there only with pages. The sheet
 * behind the button just reports which action was chosen; the question and the request follow
 * after it has closed.
 */
import { services } from '~/base/services.ts';
import { ActionRow, IconLabelActionButton } from '~/ui_kit/action_sheet/action_list.tsx';
import { AppBarMoreButton } from '~/ui_kit/app_bar/app_bar_buttons.tsx';
import { NuvexAppBar } from '~/ui_kit/app_bar/nuvex_app_bar.tsx';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { openSheet } from '~/ui_kit/sheet/open_sheet.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { trashKey } from '~/workspace/lists/trash.ts';
import { MobileTrashList } from './mobile_trash_list.tsx';
import css from './trash.module.css';
import { askAndDeleteAll, askAndRestoreAll } from './trash_actions.ts';
import { useTrash } from './use_trash.tsx';

/** The pages that were deleted, to be put back or deleted for good. */
export function MobileTrashPage() {
  // `whenEmpty` is null exactly while there are pages, so this one value decides both whether the
  // button is shown and whether the list is.
  const { objects, whenEmpty } = useTrash();
  return (
    <main className={css.page}>
      <NuvexAppBar
        titleText={t('trash.text')}
        actions={!whenEmpty && <AppBarMoreButton onTap={() => void chooseAction()} />}
      />
      {whenEmpty ?? <MobileTrashList objects={objects} />}
    </main>
  );
}

async function chooseAction(): Promise<void> {
  // The type argument names what `close` may be given, and each button closes the sheet with its
  // own action.
  const action = await openSheet<'deleteAll' | 'restoreAll'>(
    (close) => (
      <ActionRow>
        <IconLabelActionButton
          icon="24x/m_delete"
          label={t('trash.deleteAll')}
          onTap={() => close('deleteAll')}
        />
        <IconLabelActionButton
          icon="24x/m_restore"
          label={t('trash.restoreAll')}
          onTap={() => close('restoreAll')}
        />
      </ActionRow>
    ),
    {
      title: t('trash.mobile.actions'),
      withDragHandle: true,
      withHeader: true,
      withCloseButton: true,
      padding: '8px 16px 32px',
    },
  );
  // The sheet can also be closed without choosing, and then nothing happens.
  if (!action) return;
  // The store is read anew, because the trash may have been emptied while the sheet was open. Then
  // there is nothing to ask about, and a message says so.
  if (services.get(trashKey).state.length === 0) showMessage(t('trash.mobile.empty'), { place: 'center' });
  else await (action === 'deleteAll' ? askAndDeleteAll() : askAndRestoreAll(t('trash.restoreAll')));
}
