/*
 * Asks, in a dialog whose words depend on the kind of damage, whether to begin anew. A yes notes
 * the carry-over in the damaged store and then restarts; a no changes nothing.
 */
import { showMobileConfirmDialog } from '~/ui_kit/dialog/mobile_confirm_dialog.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { carryOverNext } from '../damaged_store.ts';
import { isSomebodyWriting, whenWordsAreWritten } from '../entrance/when_words_are_written.ts';

/**
 * Functions, so that `t` is called when the question is asked, in the language of that moment.
 */
const questionFor = {
  damaged: () => ({
    title: t('start.damaged'),
    caption: t('start.damagedFound'),
    confirmLabel: t('start.carryOver'),
    told: undefined,
  }),
  removed: () => ({
    title: t('start.removed'),
    caption: t('start.removedHint'),
    confirmLabel: t('start.saveAgain'),
    told: t('start.savedAgain'),
  }),
};

/** Says what has become of the open store, and begins anew with what is readable if the person wants it. */
export async function offerCarryOver(
  damage: keyof typeof questionFor,
  restart: () => Promise<void>,
): Promise<void> {
  if (isSomebodyWriting()) await whenWordsAreWritten();
  // `told` isn't for the dialog: it goes to `carryOverNext`, undefined for `damaged`.
  const { told, ...question } = questionFor[damage]();
  const isWanted = await showMobileConfirmDialog({ ...question, cancelLabel: t('start.notNow') });
  if (!isWanted) return;
  carryOverNext(told);
  await restart();
}
