/*
 * Joins each change of the trash to the question before it and the message after it. The functions
 * that ask wait for the dialog and send nothing unless the person agrees. `restore` is the step
 * without a question: the narrow list calls it directly, `askAndRestore` after a yes. Success with
 * a single page is told in a message that names it, while the actions on all pages say nothing
 * here.
 */
import { showMobileConfirmDialog } from '~/ui_kit/dialog/mobile_confirm_dialog.tsx';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { askToDeleteForGood } from '~/workspace/lists/ask_to_delete.ts';
import { deletePageForGood, emptyTrash, restoreAllPages, restorePage } from '~/workspace/lists/trash.ts';
import { viewName, viewNameInSentence } from '~/workspace/views/view_icon.tsx';
import type { TrashPB } from '~proto/folder_pb.ts';

// What people do in the trash: what they are asked before it, and told after it.

export async function restore(item: TrashPB): Promise<void> {
  // The message takes the name from `item`, which the caller still holds, so it doesn't matter
  // that the page has left the trash by then.
  const restored = await restorePage(item.id);
  if (restored.kind === 'success')
    showMessage(t('trash.mobile.isRestored', { name: viewNameInSentence(item) }));
}

export async function askAndRestore(item: TrashPB): Promise<void> {
  const isSure = await showMobileConfirmDialog({
    title: t('deletePagePrompt.restore'),
    caption: viewName(item),
    confirmLabel: t('trash.restore'),
  });
  if (isSure) await restore(item);
}

export async function askAndDelete(item: TrashPB): Promise<void> {
  if (!(await askToDeleteForGood(item, item))) return;
  const deleted = await deletePageForGood(item.id);
  if (deleted.kind === 'success')
    showMessage(t('trash.mobile.isDeleted', { name: viewNameInSentence(item) }));
}

/**
 * The title is left to the caller: the sheet passes the words of its own button, the table a title
 * made for the question.
 */
export async function askAndRestoreAll(title: string): Promise<void> {
  const isSure = await showMobileConfirmDialog({
    title,
    caption: t('trash.confirmRestoreAll.caption'),
    confirmLabel: t('trash.restoreAll'),
  });
  if (isSure) await restoreAllPages();
}

export async function askAndDeleteAll(): Promise<void> {
  const isSure = await showMobileConfirmDialog({
    title: t('trash.confirmDeleteAll.title'),
    caption: t('trash.confirmDeleteAll.caption'),
    confirmLabel: t('trash.deleteAll'),
    confirmColor: 'var(--danger)',
  });
  if (isSure) await emptyTrash();
}
