/*
 * Follows the save state of a page's bloc, shows a notice for two of its values, and sends
 * 'retrySaving' back to the bloc when the button is tapped.
 */
import { useStore } from '~/base/react.ts';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import type { DocumentBloc } from '../session/document_bloc.ts';
import css from './save_notice.module.css';

/** Tells people that their latest words aren't stored yet, and why. It goes by itself when they are. */
export function SaveNotice({ bloc }: { bloc: DocumentBloc }) {
  // The value also ends the translation key: 'noRoom' reads document.noRoom. The outer element
  // stays even without a notice, because screen readers announce a status reliably only if its
  // region was there before the text.
  const saveState = useStore(bloc, (state) => state.saveState);
  return (
    <div className={css.place} role="status" data-text-tools>
      {(saveState === 'notSaved' || saveState === 'noRoom') && (
        <div data-surface className={css.notice}>
          <StyledText fontWeight={500}>{t(`document.${saveState}`)}</StyledText>
          <TapArea className={css.button} onTap={() => bloc.add({ type: 'retrySaving' })}>
            <StyledText fontWeight={600} color="var(--accent-text)">
              {t('button.tryAgain')}
            </StyledText>
          </TapArea>
        </div>
      )}
    </div>
  );
}
