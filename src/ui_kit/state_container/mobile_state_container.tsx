import { StyledText } from '../elements/styled_text.tsx';
import { RoundedTextButton } from '../elements/text_buttons.tsx';
import { t } from '../translations/index.ts';
import { HelpButtons } from './help_buttons.tsx';
import css from './mobile_state_container.module.css';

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

interface ErrorProps extends InfoProps {
  /** The error's own words, for a bug report. Never what the person wrote. */
  errorMessage: string;
  /** The title of that report. */
  reportTitle?: string;
  /** Left out where another try would end the same. */
  onRetry?: (() => void) | undefined;
}

/** Fills a page that couldn't be shown. */
const ErrorStateContainer = ({
  errorMessage,
  reportTitle = '[Bug] Mobile: ',
  onRetry,
  ...words
}: ErrorProps) => (
  <div className={css.container} role="alert">
    <Words {...words} />
    <div className={css.buttons}>
      {onRetry && (
        <RoundedTextButton title={t('button.tryAgain')} height={44} radius={12} onPressed={onRetry} />
      )}
      <HelpButtons reportTitle={reportTitle} errorMessage={errorMessage} />
    </div>
  </div>
);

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
