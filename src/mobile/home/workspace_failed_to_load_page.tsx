import { services } from '~/base/services.ts';
import { appInfoKey } from '~/platform/app_info.ts';
import { openLink } from '~/platform/links.ts';
import { reportIssueUrl } from '~/ui_kit/elements/report_issue_url.ts';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { RoundedTextButton } from '~/ui_kit/elements/text_buttons.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import css from './workspace_failed_to_load_page.module.css';

/** Where people reach the makers, a setting of the build. */
const communityChat: string = import.meta.env.VITE_COMMUNITY_CHAT ?? '';

/** Stands where the pages of the current workspace would be. Each way to get help shows only if the build knows it. */
export function WorkspaceFailedToLoadPage() {
  const report = reportIssueUrl({
    title: '[Bug] Workspace failed to load',
    version: services.get(appInfoKey).version,
    os: 'android',
  });
  return (
    <main className={css.page}>
      <StyledText as="p" textAlign="center" maxLines={10}>
        {t('workspace.failedToLoad')}
      </StyledText>
      <div className={css.buttons}>
        {report && (
          <RoundedTextButton
            title={t('workspace.errorActions.reportIssue')}
            height={44}
            onPressed={() => openLink(report)}
          />
        )}
        {communityChat && (
          <RoundedTextButton
            title={t('workspace.errorActions.reachOut')}
            height={44}
            onPressed={() => openLink(communityChat)}
          />
        )}
      </div>
    </main>
  );
}
