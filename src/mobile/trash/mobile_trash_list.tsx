import { showMobileConfirmDialog } from '~/ui_kit/dialog/mobile_confirm_dialog.tsx';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { deletePageForGood, restorePage } from '~/workspace/lists/trash.ts';
import { viewName } from '~/workspace/views/view_icon.tsx';
import type { TrashPB } from '~proto/folder_pb.ts';
import css from './trash.module.css';

export const MobileTrashList = ({ objects }: { objects: readonly TrashPB[] }) => (
  <ul className={css.list}>
    {objects.map((item) => (
      <li key={item.id} className={css.item} aria-label={viewName(item)}>
        <SvgIcon icon="16x/document" size={24} color="var(--icon-2)" />
        <StyledText
          className={css.name}
          fontSize={16}
          lineHeight={24}
          overflow="ellipsis"
          color="var(--text-strong)"
        >
          {viewName(item)}
        </StyledText>
        <TapArea className={css.button} label={t('trash.restore')} onTap={() => restore(item)}>
          <SvgIcon icon="24x/m_restore" size={22} />
        </TapArea>
        <TapArea className={css.button} label={t('trash.delete')} onTap={() => deleteForGood(item)}>
          <SvgIcon icon="24x/m_delete" size={22} />
        </TapArea>
      </li>
    ))}
  </ul>
);

async function restore(item: TrashPB): Promise<void> {
  const restored = await restorePage(item.id);
  if (restored.kind === 'success') showMessage(t('trash.mobile.isRestored', { name: viewName(item) }));
}

async function deleteForGood(item: TrashPB): Promise<void> {
  const isSure = await showMobileConfirmDialog({
    title: t('trash.confirmDelete.title', { name: viewName(item) }),
    caption: t('trash.confirmDelete.caption'),
    confirmLabel: t('trash.delete'),
    confirmColor: 'var(--danger)',
  });
  if (!isSure) return;
  const deleted = await deletePageForGood(item.id);
  if (deleted.kind === 'success') showMessage(t('trash.mobile.isDeleted', { name: viewName(item) }));
}
