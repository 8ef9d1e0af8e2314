import { openLink } from '~/platform/links.ts';
import { SvgIcon } from '../icons/svg_icon.tsx';
import { t } from '../translations/index.ts';
import { reportIssueUrl } from './report_issue_url.ts';
import { RowButton } from './row_button.tsx';
import { StyledText } from './styled_text.tsx';

/**
 * Opens an empty bug report; not there when the build knows no place for them. As wide as its content: a
 * place that wants another size sets it from outside.
 */
export function ReportIssueButton() {
  const url = reportIssueUrl();
  return (
    url && (
      <RowButton
        useIntrinsicWidth
        onTap={() => openLink(url)}
        leftIcon={<SvgIcon icon="login/github-mark" size={24} />}
        leftIconSize={32}
      >
        <StyledText fontWeight={500}>{t('workspace.errorActions.reportIssue')}</StyledText>
      </RowButton>
    )
  );
}
