import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { RoundedTextButton } from '~/ui_kit/elements/text_buttons.tsx';
import { HelpButtons } from '~/ui_kit/state_container/help_buttons.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import css from './workspace_failed_to_load_page.module.css';

/** Stands where the pages of the current workspace would be. */
export const WorkspaceFailedToLoadPage = ({ onRetry }: { onRetry: () => void }) => (
  <div className={css.page} role="alert">
    <StyledText as="p" textAlign="center" maxLines={10}>
      {t('workspace.failedToLoad')}
    </StyledText>
    <div className={css.buttons}>
      <RoundedTextButton title={t('button.tryAgain')} height={44} onPressed={onRetry} />
      <HelpButtons reportTitle="[Bug] Workspace failed to load" />
    </div>
  </div>
);
