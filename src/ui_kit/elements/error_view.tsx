import { t } from '../translations/index.ts';
import css from './error_view.module.css';
import { ReportIssueButton } from './report_issue_button.tsx';
import { StyledText } from './styled_text.tsx';

interface ErrorViewProps {
  /** What happened, in a sentence. */
  message: string;
  howToFix?: string;
}

/** Stands where a page, a table or a workspace could not be shown. */
export function ErrorView({ message, howToFix = t('errorDialog.howToFixFallback') }: ErrorViewProps) {
  return (
    <section className={css.view} role="alert">
      <StyledText as="h2" fontSize={24} fontWeight={500}>
        Velquist Error
      </StyledText>
      <StyledText as="p" fontWeight={600} maxLines={10}>
        {message}
      </StyledText>
      <StyledText as="p" fontWeight={400} maxLines={10} color="var(--text-2)">
        {howToFix}
      </StyledText>
      <ReportIssueButton />
    </section>
  );
}
