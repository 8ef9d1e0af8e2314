/*
 * Offers a chat and a sheet for reporting a problem, where people can open a prepared issue or
 * export the log files. A way that needs an address is left out when there is none.
 */
import { services } from '~/base/services.ts';
import { appInfoKey } from '~/platform/app_info.ts';
import { openLink } from '~/platform/links.ts';
import { communityChat } from '~/platform/maker_addresses.ts';
import { exportLogFiles } from '~/settings/export_log_files.ts';
import { reportIssueUrl } from '~/ui_kit/elements/report_issue_url.ts';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { NuvexOptionTile } from '~/ui_kit/option_tile/nuvex_option_tile.tsx';
import { openSheet } from '~/ui_kit/sheet/open_sheet.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { MobileSettingGroup, MobileSettingItem } from './setting_group.tsx';

export const SupportGroup = () => (
  <MobileSettingGroup title={t('settings.mobile.support')}>
    {communityChat && (
      <MobileSettingItem name={t('settings.mobile.joinDiscord')} onTap={() => void openLink(communityChat)} />
    )}
    <MobileSettingItem name={t('workspace.errorActions.reportIssue')} onTap={() => void reportIssue()} />
  </MobileSettingGroup>
);

/**
 * The choices don't get the function that closes the sheet, so they don't close it themselves.
 */
const reportIssue = (): Promise<void> =>
  openSheet(() => <ReportIssueChoices />, {
    title: t('workspace.errorActions.reportIssue'),
    withDragHandle: true,
    withHeader: true,
    withCloseButton: true,
    withDivider: false,
    padding: '0 0 32px',
  });

function ReportIssueChoices() {
  const { version } = services.get(appInfoKey);
  // The title is a beginning for people to complete, and the version of the app goes along with
  // it. When no address comes back, the issue tile is left out, and the export tile, now the
  // first, gets the top border.
  const newIssue = reportIssueUrl({ title: '[Bug] Mobile: ', version, os: 'android' });
  const exportLog = async () => {
    const outcome = await exportLogFiles();
    // The outcome is the text to show; when it is empty or undefined, no message appears.
    if (outcome) showMessage(outcome, { lines: 6 });
  };
  return (
    <>
      {newIssue && (
        <NuvexOptionTile.Text
          title={t('workspace.errorActions.reportIssueOnGithub')}
          onTap={() => void openLink(newIssue)}
        />
      )}
      <NuvexOptionTile.Text
        title={t('workspace.errorActions.exportLogFiles')}
        showTopBorder={!newIssue}
        onTap={() => void exportLog()}
      />
    </>
  );
}
