import { showMobileConfirmDialog } from '~/ui_kit/dialog/mobile_confirm_dialog.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { carryOverNext } from '../damaged_store.ts';
import { isSomebodyWriting, whenWordsAreWritten } from '../entrance/when_words_are_written.ts';

/** Says that pages are damaged while the app goes on, and begins anew with what is readable if the person wants it. */
export async function offerCarryOver(restart: () => Promise<void>): Promise<void> {
  if (isSomebodyWriting()) await whenWordsAreWritten();
  const isWanted = await showMobileConfirmDialog({
    title: t('start.damaged'),
    caption: t('start.damagedFound'),
    confirmLabel: t('start.carryOver'),
    cancelLabel: t('start.notNow'),
  });
  if (!isWanted) return;
  carryOverNext();
  await restart();
}
