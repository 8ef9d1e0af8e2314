import { services } from '~/base/services.ts';
import { appInfoKey } from '~/platform/app_info.ts';
import { openLink } from '~/platform/links.ts';
import { communityChat } from '~/platform/maker_addresses.ts';
import { reportIssueUrl } from '../elements/report_issue_url.ts';
import { RoundedTextButton } from '../elements/text_buttons.tsx';
import { t } from '../translations/index.ts';

interface HelpButtonsProps {
  /** The title of the bug report that people can send. */
  reportTitle: string;
  /** The error's own words, for the report. Never what the person wrote. */
  errorMessage?: string;
}

/** The ways to get help after a failure. Each is there only if the build knows it. */
export function HelpButtons({ reportTitle, errorMessage }: HelpButtonsProps) {
  const report = reportIssueUrl({
    title: reportTitle,
    version: services.get(appInfoKey).version,
    os: 'android',
    ...(errorMessage && { context: `Error log: ${errorMessage}` }),
  });
  return (
    <>
      {report && (
        <RoundedTextButton
          title={t('workspace.errorActions.reportIssue')}
          height={44}
          radius={12}
          isQuiet
          onPressed={() => openLink(report)}
        />
      )}
      {communityChat && (
        <RoundedTextButton
          title={t('workspace.errorActions.reachOut')}
          height={44}
          radius={12}
          isQuiet
          onPressed={() => openLink(communityChat)}
        />
      )}
    </>
  );
}
