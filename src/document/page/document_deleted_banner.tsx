/*
 * Shows a notice with two buttons for a page in the trash. Restoring happens at once, while
 * deleting for good first reads which pages lie inside and then asks.
 */
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { PlainTextButton } from '~/ui_kit/elements/text_buttons.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { askToDeleteForGood, readPagesInside } from '~/workspace/lists/ask_to_delete.ts';
import { deletePageForGood, restorePage } from '~/workspace/lists/trash.ts';
import type { View } from '~/workspace/views/view_cache.ts';
import css from './document_deleted_banner.module.css';

/** Says that the page is in the trash, and offers both ways out of it. */
export function DocumentDeletedBanner({ view }: { view: View }) {
  // Each step waits for the one before it. Nothing is deleted unless the answer is yes.
  const deleteForGood = async () => {
    // Read anew at each tap, so the question goes by what is inside at that moment.
    const inside = await readPagesInside(view.id);
    if (await askToDeleteForGood(view, inside)) await deletePageForGood(view.id);
  };
  return (
    <section className={css.banner}>
      <StyledText fontWeight={500} maxLines={2} textAlign="center" color="var(--text-strong)">
        {t('deletePagePrompt.text')}
      </StyledText>
      <div className={css.buttons}>
        <PlainTextButton
          text={t('deletePagePrompt.restore')}
          className={css.button}
          fontWeight={500}
          onPressed={() => void restorePage(view.id)}
        />
        <PlainTextButton
          text={t('deletePagePrompt.deletePermanent')}
          className={css.button}
          fontWeight={500}
          fontColor="var(--danger)"
          onPressed={() => void deleteForGood()}
        />
      </div>
    </section>
  );
}
