import { useLoading, useStore } from '~/base/react.ts';
import { services } from '~/base/services.ts';
import { ActionRow, IconLabelActionButton } from '~/ui_kit/action_sheet/action_list.tsx';
import { AppBarMoreButton } from '~/ui_kit/app_bar/app_bar_buttons.tsx';
import { NuvexAppBar } from '~/ui_kit/app_bar/nuvex_app_bar.tsx';
import { showMobileConfirmDialog } from '~/ui_kit/dialog/mobile_confirm_dialog.tsx';
import { Waiting } from '~/ui_kit/elements/waiting.tsx';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { openSheet } from '~/ui_kit/sheet/open_sheet.tsx';
import { LoadFailure } from '~/ui_kit/state_container/load_failure.tsx';
import { MobileStateContainer } from '~/ui_kit/state_container/mobile_state_container.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { emptyTrash, restoreAllPages, trashKey } from '~/workspace/lists/trash.ts';
import { MobileTrashList } from './mobile_trash_list.tsx';
import css from './trash.module.css';

type TrashActionType = 'deleteAll' | 'restoreAll';

/** The pages that were deleted, to be put back or deleted for good. */
export function MobileTrashPage() {
  const trash = services.get(trashKey);
  const objects = useStore(trash);
  const [loaded, loadAgain] = useLoading(trash.load);
  const isEmpty = objects.length === 0;

  const chooseAction = async () => {
    const action = await openSheet<TrashActionType>(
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
    if (!action) return;
    if (trash.state.length === 0) showMessage(t('trash.mobile.empty'), { place: 'center' });
    else if (await confirm(action)) await (action === 'deleteAll' ? emptyTrash() : restoreAllPages());
  };

  return (
    <main className={css.page}>
      <NuvexAppBar
        titleText={t('trash.text')}
        actions={!isEmpty && <AppBarMoreButton onTap={chooseAction} />}
      />
      {!isEmpty && <MobileTrashList objects={objects} />}
      {isEmpty && !loaded && <Waiting />}
      {isEmpty && loaded?.kind === 'failure' && <LoadFailure failure={loaded.failure} onRetry={loadAgain} />}
      {isEmpty && loaded?.kind === 'success' && (
        <MobileStateContainer.Info
          emoji="🗑️"
          title={t('trash.mobile.empty')}
          description={t('trash.mobile.emptyDescription')}
        />
      )}
    </main>
  );
}

const confirm = (action: TrashActionType): Promise<boolean> =>
  action === 'deleteAll'
    ? showMobileConfirmDialog({
        title: t('trash.confirmDeleteAll.title'),
        caption: t('trash.confirmDeleteAll.caption'),
        confirmLabel: t('trash.deleteAll'),
        confirmColor: 'var(--danger)',
      })
    : showMobileConfirmDialog({
        title: t('trash.restoreAll'),
        caption: t('trash.confirmRestoreAll.caption'),
        confirmLabel: t('trash.restoreAll'),
      });
