import { services } from '~/base/services.ts';
import { appInfoKey } from '~/platform/app_info.ts';
import { openLink } from '~/platform/links.ts';
import { reportIssueUrl } from '../elements/report_issue_url.ts';
import { StyledText } from '../elements/styled_text.tsx';
import { RoundedTextButton } from '../elements/text_buttons.tsx';
import { t } from '../translations/index.ts';
import css from './mobile_state_container.module.css';

/** Where people reach the makers, a setting of the build. */
const communityChat: string = import.meta.env.VITE_COMMUNITY_CHAT ?? '';

interface InfoProps {
  emoji: string;
  title: string;
  description?: string;
}

/** Fills a page that has nothing to show yet. */
const InfoStateContainer = ({ emoji, title, description }: InfoProps) => (
  <div className={css.container}>
    <Words emoji={emoji} title={title} description={description} />
  </div>
);

/** Fills a page that couldn't be shown. Each way to get help is there only if the build knows it. */
function ErrorStateContainer({
  errorMessage,
  ...words
}: InfoProps & {
  /** The error's own words, for a bug report. Never what the person wrote. */
  errorMessage: string;
}) {
  const report = reportIssueUrl({
    title: '[Bug] Mobile: ',
    version: services.get(appInfoKey).version,
    os: 'android',
    context: `Error log: ${errorMessage}`,
  });
  return (
    <div className={css.container} role="alert">
      <Words {...words} />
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
    </div>
  );
}

const Words = ({ emoji, title, description }: InfoProps) => (
  <>
    <span className={css.emoji} aria-hidden>
      {emoji}
    </span>
    <StyledText
      as="h2"
      fontSize={16}
      lineHeight={24}
      fontWeight={600}
      textAlign="center"
      color="var(--text-strong)"
      maxLines={5}
    >
      {title}
    </StyledText>
    {description && (
      <StyledText as="p" lineHeight={20} textAlign="center" color="var(--text-2)" maxLines={10}>
        {description}
      </StyledText>
    )}
  </>
);

/** What stands in a page's place: `<MobileStateContainer.Info emoji="☕" title description />`. */
export const MobileStateContainer = { Info: InfoStateContainer, Error: ErrorStateContainer };
